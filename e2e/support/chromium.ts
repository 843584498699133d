import { execFileSync } from 'node:child_process';

/** The machine's own Chromium, or the one that the variable CHROMIUM names. */
export function findChromium(): string {
  const named = process.env['CHROMIUM'];
  return (
    named ??
    execFileSync('sh', ['-c', 'command -v chromium chromium-browser google-chrome | head -1'])
      .toString()
      .trim()
  );
}

/**
 * Each new device otherwise draws suggestions for an address bar that nobody sees, which costs as
 * much as opening the app. Chromium heeds only the last list, so it repeats Playwright's own.
 */
export const CHROMIUM_ARGUMENTS = [
  `--disable-features=${[
    'WebUIOmniboxPopup',
    'WebUIOmniboxAimPopup',
    'WebUIOmniboxFullPopup',
    'AimEnabled',
    'AvoidCorsURLLoaderRestartOnRedirect',
    'AvoidUnnecessaryBeforeUnloadCheckSync',
    'DestroyProfileOnBrowserClose',
    'HttpsFirstBalancedModeAutoEnable',
    'HttpsUpgrades',
    'LensOverlay',
    'MediaRouter',
    'NetworkTimeServiceQuerying',
    'OptimizationHints',
    'PaintHolding',
    'PreconnectToSearch',
    'SuppressFullscreenFromUnfocusedView',
    'TcpPortRandomizationWin',
    'ThirdPartyStoragePartitioning',
  ].join()}`,
];
