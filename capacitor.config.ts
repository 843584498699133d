/// <reference types="@capacitor/splash-screen" />
import { existsSync, readFileSync } from 'node:fs';
import type { CapacitorConfig } from '@capacitor/cli';

const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
/** Without this file from its sender, registering for push messages ends the Android app. */
const hasPush = existsSync('android/app/google-services.json');

/** Settings of the phone apps. `npm run phone` copies a new build into them. */
const config: CapacitorConfig = {
  appId: 'org.example.kestrova',
  appName: 'Kestrova',
  webDir: 'dist/phone',
  backgroundColor: '#1c1d26',
  android: {
    // Needed only for servers without HTTPS, such as the local one.
    allowMixedContent: process.env['MAIN_SERVER']?.startsWith('http://'),
    includePlugins: Object.keys(dependencies).filter(
      (name) => hasPush || name !== '@capacitor/push-notifications',
    ),
  },
  plugins: {
    // The page hides the splash screen itself as soon as it can be used.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#1c1d26' },
  },
};

export default config;
