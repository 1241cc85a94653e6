import { authedRequest } from './requests';

/** One sentence, read aloud by the backend's voice. */
export interface VoicePiece {
  /** The audio to play. */
  url: string;
  /** Its length. */
  seconds: number;
  /** It had been made before. */
  cached: boolean;
}

/** Reads a sentence of an answer. The language is a code such as "it". */
export const readVoicePiece = (messageId: number, text: string, language: string) =>
  authedRequest<VoicePiece>(`/messages/${messageId}/voice`, {
    method: 'POST',
    body: { text, lang: language },
  });

/** Reads a sentence of a map. */
export const readMapVoicePiece = (practiceId: number, text: string, language: string) =>
  authedRequest<VoicePiece>(`/practice/${practiceId}/voice`, {
    method: 'POST',
    body: { text, lang: language },
  });
