import { run } from './processes';

/** Builds the app for one platform into a folder of `dist/`. Gives the exit code. */
export const exportApp = (platform: 'web' | 'android'): Promise<number> =>
  run('npx', ['expo', 'export', '--platform', platform, '--output-dir', `dist/${platform}`], {
    env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', NODE_ENV: 'production' },
  });
