import type { BetaRelease } from '@/lib/backend/account';

export interface BetaOffer {
  versionCode: number;
  /** The version's name, or null when the reply has none. */
  version: string | null;
  url: string;
}

let checkClaimed = false;
const offered = new Set<number>();

/** True for the first caller of a run. A check that failed is released, so that the next visit asks again. */
export function claimBetaCheck(): boolean {
  if (checkClaimed) return false;
  checkClaimed = true;
  return true;
}

export function releaseBetaCheck(): void {
  checkClaimed = false;
}

/** True when this build has not been offered yet in this run. */
export function claimBetaOffer(offer: BetaOffer): boolean {
  if (offered.has(offer.versionCode)) return false;
  offered.add(offer.versionCode);
  return true;
}

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** What to offer for the server's latest test build, or null when it is not newer or its link is not safe to open. */
export function betaUpdateOffer(
  installed: number | null,
  latest: Partial<Record<keyof BetaRelease, unknown>> | null,
): BetaOffer | null {
  const versionCode = latest?.version_code;
  if (installed === null || !latest || typeof versionCode !== 'number') return null;
  if (!Number.isInteger(versionCode) || versionCode <= installed) return null;
  const url = trimmed(latest.url);
  if (!/^https:\/\/\S+$/.test(url)) return null;
  return { versionCode, version: trimmed(latest.version) || null, url };
}
