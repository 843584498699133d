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
  // Scripts that run for seconds don't earn back what is compiled beside them on other cores.
  '--js-flags=--single-threaded',
];
