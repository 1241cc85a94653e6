// Three builds of one app: the released one, the beta that testers install by hand, and the development one.
const variant = process.env.QUOLO_VARIANT ?? 'release';
const suffix = { release: '', beta: '.beta', development: '.dev' }[variant];
const name = { release: 'Quolo', beta: 'Quolo Beta', development: 'Quolo Dev' }[variant];

module.exports = {
  name,
  slug: 'quolo',
  version: '0.1.0',
  scheme: variant === 'development' ? 'quolo-dev' : 'quolo',
  // Phones are locked upright while the app runs; maps and tablets turn freely.
  orientation: 'default',
  userInterfaceStyle: 'automatic',
  backgroundColor: '#F5F4F1',
  platforms: ['android', 'web'],
  android: {
    package: `app.quolo${suffix}`,
    versionCode: 1,
  },
  web: { bundler: 'metro', output: 'single' },
  plugins: [
    ['expo-router', { root: './routes' }],
    'expo-font',
    'expo-localization',
    'expo-secure-store',
    'expo-web-browser',
    'expo-splash-screen',
  ],
  extra: { variant, router: { root: './routes' } },
};
