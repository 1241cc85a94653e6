import { CryptoDigestAlgorithm, CryptoEncoding, digestStringAsync, getRandomBytes } from 'expo-crypto';

/** Bytes that nobody can guess. */
export const randomBytes = (count: number): Uint8Array => getRandomBytes(count);

/** The SHA-256 digest of a text, as base64. */
export const sha256 = (text: string): Promise<string> =>
  digestStringAsync(CryptoDigestAlgorithm.SHA256, text, { encoding: CryptoEncoding.BASE64 });
