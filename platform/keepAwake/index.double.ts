export const awakeFor = new Set<string>();

export const keepAwake = {
  on: async (tag: string): Promise<void> => void awakeFor.add(tag),
  off: async (tag: string): Promise<void> => void awakeFor.delete(tag),
};
