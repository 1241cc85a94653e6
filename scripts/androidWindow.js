const { AndroidConfig, withAndroidManifest } = require('expo/config-plugins');

// When something changes on the phone that an app hasn't declared, Android makes its window anew: the student is back in
// the library. The sizes of letters and display stay undeclared, since React Native can't lay out anew for them.

/** No screen depends on these. The first changes whenever a keyboard or mouse is connected or falls asleep. */
const OF_NO_CONCERN = ['navigation', 'touchscreen', 'colorMode'];

module.exports = (config) =>
  withAndroidManifest(config, (manifest) => {
    const { $: window } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    const declared = window['android:configChanges'].split('|');
    window['android:configChanges'] = [...new Set([...declared, ...OF_NO_CONCERN])].join('|');
    return manifest;
  });
