import { InjectionToken } from '@angular/core';
import { safeLocalStorage } from './device/safe-local-storage';
import { readJson } from './read-json';
import type { Person } from './records/person';
import { sleep } from './timing';

/**
 * All hosts, identifiers and keys of a deployment. They are read at the start from `settings.json`
 * beside the page, so that one build serves every deployment. Addresses have no trailing slash.
 */
export interface Settings {
  /** The main application server. */
  mainServer: string;
  /** The main server's production address, which some account actions always use. */
  productionServer: string;
  /** The public web site: share links and links to its pages. */
  publicSite: string;
  /** Thumbnails, library videos and uploaded files. */
  mediaHost: string;
  /** The live connection (ws or wss). */
  chatServer: string;
  /**
   * The chat product's main address, also for requests that are too long for the live connection.
   */
  chatProduct: string;
  /** The chat product's web application. */
  chatWebApp: string;
  /** The previous version of the web app. */
  previousWebApp: string;
  /**
   * Link that opens the chat product's app for each device. If it is empty, the app is not offered.
   */
  chatLinkService: string;
  chatIosBundle: string;
  chatIosStoreId: string;
  chatAndroidPackage: string;
  assistantServer: string;
  /**
   * Servers of the contractor's build and the test instance, used under "/tavrel" and
   * "/test-instance".
   */
  tavrelServer: string;
  testInstanceServer: string;
  /** A host that serves the web app for staging. */
  stagingHost: string;
  /** The older web site, which may show this app in a frame. */
  frameParentOrigin: string;
  /** The word in the product's own host names. A stored address that contains it is complete. */
  productWord: string;
  /** Mail addresses of this domain may be shown in texts; all others are private. */
  ownMailDomain: string;
  /** Hosts whose pages the app shows in frames: the animation editor, the video site's player. */
  framedHosts: string[];
  /** The outside animation editor and its test installation, both ending in "/". */
  animatorAddress: string;
  animatorTestAddress: string;
  /** Accounts that may open the animation editor for every sport, and its administrators. */
  animatorDevelopers: string[];
  animatorAdministrators: string[];
  /** Codes of the sports for which the animation editor has pitches. */
  animatorSports: number[];
  /** The storage for uploaded files: its address, the bucket and the key for writing. */
  cloudStorage: string;
  uploadBucket: string;
  uploadAccessKeyId: string;
  /** Where the chat product stores the files of its conversations. */
  conversationUploads: string;
  /** Storage key under "standard/" for a video that the server has fitted into a wide frame. */
  landscapeFilmKey: string;
  /** The video site's still images. */
  videoStills: string;
  /**
   * The video site's player: "/embed/" and a video's id. The page's policy must allow it in frames.
   */
  videoFrames: string;
  /** The player of the help centre's videos: "/video/" and a video's number. */
  helpFilms: string;
  /** Domain of the links that open the phone app. */
  siteDomain: string;
  socialGraphHost: string;
  shareWidgetHost: string;
  /** The networks' pages for sharing a link, and the account named in shares to Twitter. */
  facebookShare: string;
  twitterShare: string;
  twitterAccount: string;
  whatsappShare: string;
  /**
   * Accounts named in the competition text, by sport: the product's, a partner's and the camera
   * maker's.
   */
  competitionAccounts: Record<number, readonly [string, string, string]>;
  /** This app's id at each network. Without an id, that sign-in is not offered in a browser. */
  googleClientId: string;
  facebookAppId: string;
  appleServiceId: string;
  /** The networks' sign-in scripts, and the address at which Google returns the user's profile. */
  googleScript: string;
  googleProfile: string;
  facebookScript: string;
  appleScript: string;
  /** Page origins at which each network's web sign-in works. If empty, it works everywhere. */
  googleOrigins: string[];
  facebookOrigins: string[];
  appleOrigins: string[];
  /** Web analytics; no tag is loaded without an identifier. */
  analyticsId: string;
  analyticsScript: string;
  /** Time zone of the servers' dates, such as "Europe/London". If empty, the device's own. */
  serverTimeZone: string;
  /** Sent when a device registers for notifications, to say what kind of app it has. */
  deviceBridge: Record<string, string>;
  feedbackRecipient: string;
  feedbackSender: string;
  /** Mail address for users who need help with their account. */
  supportAddress: string;
  /** Forwards mails to coaches, so that their own addresses stay private. */
  coachContactAddress: string;
  /** Accounts whose profiles show plans from a list that the server prepares. */
  cachedPlansAccountIds: number[];
  androidStorePage: string;
  iosStorePage: string;
  /** Link that leads each phone to its own app store. */
  appDownloads: string;
  /** Account that owns items without a particular author; they show none. */
  houseAccountId: number;
  /** Portrait beside messages from the product's staff to all users. */
  staffPortrait: string;
  /** Accounts that may copy drill texts and download drill videos. */
  copyTextAccounts: string[];
  /** Accounts whose live connection writes to the console. */
  debugAccounts: string[];
  /** A coach who always appears among the top coaches, by the code of the sport. */
  pinnedTopCoaches: Record<number, Person>;
  /** The partner whose card appears in one sport's feed for a limited time. */
  partnerCampaign: PartnerCampaign;
  /**
   * Name and icon that members of one organisation see for their group, which has this voucher
   * code.
   */
  organisationHub: { title: string; groupIcon: string; voucherCode: string };
  /** Id of the plan to show if the address names none; 0 for no plan. */
  samplePlan: number;
  /** Accounts and voucher codes that are offered one organisation's plan templates. */
  templateAccounts: string[];
  templateVouchers: string[];
  /** Sends requests for the main server to the page's own host. */
  allLocalhost: boolean;
  /** A developer's own server in a virtual machine, in place of the main server. */
  virtualMachine: string;
}

export interface PartnerCampaign {
  campaignName: string;
  /** Addresses of its picture, 600 by 400 px, and of the partner's page. */
  advertImage: string;
  url: string;
  /** Colours of the bar that leads there. */
  bgColour: string;
  fgColour: string;
  sportCodeId: number;
  /** Epoch ms. */
  until: number;
  /** Pages of the sibling product: its own page, and its news about the partner. */
  productPage: string;
  newsPage: string;
}

export const SETTINGS = new InjectionToken<Settings>('settings', {
  factory: () => defaultSettings(location.origin),
});

/** Returns the default settings, in which the main server does everything. */
export function defaultSettings(origin: string): Settings {
  return {
    mainServer: origin,
    productionServer: origin,
    publicSite: origin,
    mediaHost: origin,
    chatServer: origin.replace(/^http/, 'ws'),
    chatProduct: origin,
    chatWebApp: origin,
    previousWebApp: `${origin}/app`,
    chatLinkService: '',
    chatIosBundle: '',
    chatIosStoreId: '',
    chatAndroidPackage: '',
    assistantServer: origin,
    tavrelServer: origin,
    testInstanceServer: origin,
    stagingHost: '',
    frameParentOrigin: origin,
    productWord: 'kestrova',
    ownMailDomain: 'kestrova',
    framedHosts: [],
    animatorAddress: `${origin}/animator/`,
    animatorTestAddress: `${origin}/animator/`,
    animatorDevelopers: [],
    animatorAdministrators: [],
    animatorSports: [1011, 1001, 1002, 2128, 1008, 4020, 3848, 3934, 1009, 3849],
    cloudStorage: `${origin}/storage`,
    uploadBucket: 'uploads',
    uploadAccessKeyId: '',
    conversationUploads: `${origin}/storage`,
    landscapeFilmKey: 'standard/landscape.mp4',
    videoStills: origin,
    videoFrames: origin,
    helpFilms: origin,
    siteDomain: new URL(origin).host,
    socialGraphHost: 'graph.facebook.com',
    shareWidgetHost: '',
    facebookShare: 'https://www.facebook.com/sharer/sharer.php',
    twitterShare: 'https://twitter.com/intent/tweet',
    twitterAccount: 'corvane',
    competitionAccounts: {
      1001: ['kestrovahockey', 'larkfieldhockey', 'orvelcamera'],
      1009: ['kestrovarugby', 'cwmvalleyrugby', 'orvelcamera'],
      1011: ['kestrovafootball', 'pontefootball', 'orvelcamera'],
    },
    whatsappShare: 'https://wa.me/',
    googleClientId: '',
    facebookAppId: '',
    appleServiceId: '',
    googleScript: 'https://accounts.google.com/gsi/client',
    googleProfile: 'https://www.googleapis.com/oauth2/v3/userinfo',
    facebookScript: 'https://connect.facebook.net/en_US/sdk.js',
    appleScript:
      'https://appleid.cdn-apple.com/appleauth/static/jsapi/appleid/1/en_US/appleid.auth.js',
    googleOrigins: [],
    facebookOrigins: [],
    appleOrigins: [],
    analyticsId: '',
    analyticsScript: '',
    serverTimeZone: '',
    deviceBridge: { bridge: 'capacitor' },
    feedbackRecipient: 'feedback@kestrova.test',
    feedbackSender: 'app@kestrova.test',
    supportAddress: 'support@kestrova.test',
    coachContactAddress: 'coaches@kestrova.test',
    cachedPlansAccountIds: [],
    androidStorePage: '',
    iosStorePage: '',
    appDownloads: '',
    houseAccountId: 0,
    staffPortrait: './assets/gfx/appIcon.png',
    copyTextAccounts: [],
    debugAccounts: [],
    pinnedTopCoaches: {},
    partnerCampaign: {
      campaignName: '',
      advertImage: '',
      url: '',
      bgColour: '#50DCAA',
      fgColour: '#172C40',
      sportCodeId: 1011,
      until: 1_723_535_389_656,
      productPage: origin,
      newsPage: origin,
    },
    organisationHub: { title: '', groupIcon: '', voucherCode: '' },
    samplePlan: 0,
    templateAccounts: [],
    templateVouchers: [],
    allLocalhost: false,
    virtualMachine: '',
  };
}

/** All servers that may recognise the user by a cookie, and act on a request. */
export const serversOf = (settings: Settings): string[] =>
  [
    settings.mainServer,
    settings.mediaHost,
    settings.productionServer,
    settings.publicSite,
    settings.chatProduct,
    settings.chatWebApp,
    settings.previousWebApp,
    settings.frameParentOrigin,
    settings.tavrelServer,
    settings.testInstanceServer,
  ].filter((address) => URL.canParse(address));

type Given = Partial<Settings>;

/** Storage key of the settings that were loaded last. */
const STORAGE_KEY = 'settings';
/** How long the start waits for the file, with stored settings and without; ms. */
const START_TIMEOUT_MS = { known: 3000, unknown: 6000 };
/** Start times of the tries, whether or not the one before has failed; ms. */
const TRY_TIMES_MS = [0, 1000, 3000];
/** Timeout of each try; ms. */
const REQUEST_TIMEOUT_MS = 10_000;

/**
 * Loads the deployment's settings and adds the defaults. If the file can't be loaded, the last
 * settings are used. If there are none, the main server is the one that the page came from.
 */
export async function loadSettings(): Promise<Settings> {
  const stored = readJson<Given>(safeLocalStorage.read(STORAGE_KEY) ?? '');
  let file: Given | undefined;
  const tries = (stored ? [0] : TRY_TIMES_MS).map(async (wait) => {
    await sleep(wait);
    // Browsers hold a second request back if it could use the reply to the first.
    return (file ??= await readFile(wait ? 'no-store' : 'no-cache'));
  });
  const timeout = sleep(stored ? START_TIMEOUT_MS.known : START_TIMEOUT_MS.unknown);
  const read = await Promise.race([Promise.any(tries), timeout]).catch(() => undefined);
  const given = read ?? stored ?? {};
  const settings = { ...defaultSettings(given.mainServer ?? location.origin), ...given };
  if (!isTimeZone(settings.serverTimeZone)) settings.serverTimeZone = '';
  return settings;
}

/** Whether this browser knows a time zone. Older ones lack new names. */
function isTimeZone(timeZone: string): boolean {
  try {
    return !!new Intl.DateTimeFormat('en', { timeZone });
  } catch {
    return false;
  }
}

/** Resolves to `{}` if there are no settings; rejects if that is unknown. */
async function readFile(cache: RequestCache): Promise<Given> {
  const reply = await fetch('settings.json', {
    cache,
    signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
  });
  if (reply.status === 404) return {};
  const text = reply.ok ? await reply.text() : '';
  // Many servers return the app's page for a file that doesn't exist.
  if (text.includes('<app-root')) return {};
  let given: unknown;
  try {
    given = JSON.parse(text);
  } catch (error) {
    if (text) console.error('settings.json is ignored:', String(error));
    throw error;
  }
  if (!given || typeof given !== 'object') throw new Error('No settings');
  safeLocalStorage.write(STORAGE_KEY, text);
  return given;
}
