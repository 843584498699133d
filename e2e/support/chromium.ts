/**
 * Turns off the suggestions of the address bar, which nobody sees here: each new browser context
 * would take as long to render them as to open the app. Chromium uses only the last list of this
 * option, so the list includes Playwright's own entries.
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
  // Compiling scripts on other cores costs more than it saves when they run only for seconds.
  '--js-flags=--single-threaded',
];
