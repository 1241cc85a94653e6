import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function onPath(): string | null {
  for (const name of NAMES) {
    const found = spawnSync(process.platform === 'win32' ? 'where' : 'which', [name], { encoding: 'utf8' });
    if (found.status === 0) return found.stdout.split('\n')[0]?.trim() || null;
  }
  return null;
}

/**
 * The browser that journeys, pictures and measures run in: named by QUOLO_CHROMIUM, found on the PATH, or else
 * installed with the system's package manager where that is allowed.
 */
export function findBrowser(): string {
  const named = process.env.QUOLO_CHROMIUM;
  if (named && existsSync(named)) return named;
  const found = onPath();
  if (found) return found;
  if (process.getuid?.() === 0 && spawnSync('which', ['apt-get']).status === 0) {
    console.log('Installing Chromium…');
    const quiet = { stdio: 'ignore' as const, env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
    try {
      execFileSync('apt-get', ['update'], quiet);
      execFileSync('apt-get', ['install', '-y', 'chromium'], quiet);
    } catch {
      // said below, with what to do
    }
    const installed = onPath();
    if (installed) return installed;
  }
  throw new Error(
    'The browser tests need Chromium: install it (on Debian: apt install chromium), or name yours in QUOLO_CHROMIUM.',
  );
}
