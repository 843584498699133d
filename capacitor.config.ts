/// <reference types="@capacitor/splash-screen" />
import type { CapacitorConfig } from '@capacitor/cli';

/** The phone apps around the web app; `npm run phone` brings a new build into them. */
const config: CapacitorConfig = {
  appId: 'org.example.kestrova',
  appName: 'Kestrova',
  webDir: 'dist/phone',
  backgroundColor: '#1c1d26',
  // Only for trying the app with a server that speaks plain HTTP, as the local one does.
  android: { allowMixedContent: process.env['MAIN_SERVER']?.startsWith('http://') },
  plugins: {
    // The page itself ends the splash screen, as soon as it can be used.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#1c1d26' },
  },
};

export default config;
