/// <reference types="@capacitor/splash-screen" />
import type { CapacitorConfig } from '@capacitor/cli';

/** Settings of the phone apps. `npm run phone` copies a new build into them. */
const config: CapacitorConfig = {
  appId: 'org.example.kestrova',
  appName: 'Kestrova',
  webDir: 'dist/phone',
  backgroundColor: '#1c1d26',
  // Needed only for servers without HTTPS, such as the local one.
  android: { allowMixedContent: process.env['MAIN_SERVER']?.startsWith('http://') },
  plugins: {
    // The page hides the splash screen itself as soon as it can be used.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#1c1d26' },
  },
};

export default config;
