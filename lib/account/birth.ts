/** Month and year of birth, exactly as typed: the backend judges them, the form only checks their shape. */
export interface BirthEntry {
  month: string;
  year: string;
}

export const BIRTH_NOT_ENTERED: BirthEntry = { month: '', year: '' };
export const BIRTH_MONTH_MAX_LENGTH = 2;
export const BIRTH_YEAR_MAX_LENGTH = 4;

/** What a field holds after typing: text with anything but digits, or too much of it, changes nothing. */
export const nextBirthInput = (previous: string, typed: string, longest: number): string =>
  /^[0-9]*$/.test(typed) && typed.length <= longest ? typed : previous;

export const isBirthEntered = ({ month, year }: BirthEntry): boolean =>
  /^(?:0?[1-9]|1[0-2])$/.test(month) && /^[0-9]{4}$/.test(year);
