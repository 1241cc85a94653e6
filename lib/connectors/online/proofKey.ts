import { randomBytes, sha256 } from '@/platform/digest';

// Whoever sees the return link can't use it: only the phone that began the connection knows the verifier, of which the
// backend got no more than a digest.

export const toBase64url = (base64: string): string =>
  base64.replace(/=+$/, '').replaceAll('+', '-').replaceAll('/', '_');

export const base64url = (bytes: Uint8Array): string => toBase64url(btoa(String.fromCharCode(...bytes)));

export interface ProofKey {
  verifier: string;
  challenge: string;
}

export async function makeProofKey(): Promise<ProofKey> {
  const verifier = base64url(randomBytes(32));
  return { verifier, challenge: toBase64url(await sha256(verifier)) };
}
