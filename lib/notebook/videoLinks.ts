/** Where the video service is at home; its short links have a domain of their own. */
const MAIN_DOMAIN = 'youtube.com';
const SHORT_DOMAIN = 'youtu.be';
const VIDEO_HOSTS: readonly string[] = [MAIN_DOMAIN, `www.${MAIN_DOMAIN}`, `m.${MAIN_DOMAIN}`, SHORT_DOMAIN];

const SCHEME = /^[a-z][a-z\d+.-]*:\/\//i;

/** Whether an address that a student has typed leads to a video or to a web page. */
export function linkKindFor(link: string): 'youtube' | 'url' {
  const [place = ''] = link.trim().replace(SCHEME, '').split(/[/?#]/, 1);
  const host = place.slice(place.lastIndexOf('@') + 1).replace(/:\d*$/, '');
  return VIDEO_HOSTS.includes(host.toLowerCase()) ? 'youtube' : 'url';
}

const ID = '([A-Za-z0-9_-]{11})';
const literal = (domain: string): string => domain.replaceAll('.', '\\.');
const LINK_WITH_ID = new RegExp(
  `(?:${literal(SHORT_DOMAIN)}/|${literal(MAIN_DOMAIN)}/(?:watch\\?(?:.*&)?v=|shorts/|embed/|live/|v/))${ID}`,
);
const BARE_ID = new RegExp(`^${ID}$`);

/** The video that a link, or a bare id, names; null when it names none. */
export function youtubeIdFromUrl(link: string | null): string | null {
  const text = link?.trim() ?? '';
  return (LINK_WITH_ID.exec(text) ?? BARE_ID.exec(text))?.[1] ?? null;
}
