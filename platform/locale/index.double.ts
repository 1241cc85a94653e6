export const phone: { languages: string[]; region: string | null } = { languages: ['en-GB'], region: 'GB' };

export const preferredLanguages = (): string[] => phone.languages;
export const region = (): string | null => phone.region;
