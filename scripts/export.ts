import { run } from './processes';
import { shortenStart } from './sharedCode';

/** Builds the app for one platform into a folder of `dist/`. Gives the exit code. */
export async function exportApp(platform: 'web' | 'android'): Promise<number> {
  const folder = `dist/${platform}`;
  const code = await run('npx', ['expo', 'export', '--platform', platform, '--output-dir', folder], {
    env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', NODE_ENV: 'production' },
  });
  if (code === 0 && platform === 'web') shortenStart(folder);
  return code;
}
