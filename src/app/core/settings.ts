import type { Person } from './records/person';
import { InjectionToken } from '@angular/core';
import { smallStore } from './device/small-store';
import { pause } from './pause';
import { readJson } from './read-json';

/**
 * Every host, identifier and key of a deployment. Read at start from `settings.json` beside the
 * page, so that one build serves every deployment. Addresses have no trailing slash.
 */
export interface Settings {
  /** The main application server. */
  mainServer: string;
  /** The main server's production address, which some account actions always use. */
  productionServer: string;
  /** The public web site: share links and links to its pages. */
  publicSite: string;
  /** Thumbnails, library films and uploaded files. */
  mediaHost: string;
  /** The live connection (ws or wss). */
  chatServer: string;
  /** The chat product's main address, which takes the calls too long for the live connection. */
  chatProduct: string;
  /** The chat product's web application. */
  chatWebApp: string;
  /** The version of the web application before this one. */
  previousWebApp: string;
  /** Leads each device to its own app of the chat product; without one the app does not offer it. */
  chatLinkService: string;
  chatIosBundle: string;
  chatIosStoreId: string;
  chatAndroidPackage: string;
  assistantServer: string;
  /** Contractor build and test instance, used below "/tavrel" and "/test-instance". */
  tavrelServer: string;
  testInstanceServer: string;
  /** A host from which the web app is served for staging. */
  stagingHost: string;
  /** The older web site, whose page may hold this app in a frame. */
  frameParentOrigin: string;
  /** The word in the maker's own host names; a stored address that holds it is complete. */
  productWord: string;
  /** Mail addresses of this domain may show in texts, all others are private. */
  ownMailDomain: string;
  /** Hosts whose pages the app shows in frames: the animation editor, the video site's player. */
  framedHosts: string[];
  /** The outside animation editor and its test installation, both ending in "/". */
  animatorAddress: string;
  animatorTestAddress: string;
  /** Accounts that may open it for every sport, and those that look after it. */
  animatorDevelopers: string[];
  animatorAdministrators: string[];
  /** The sports that it has pitches for, by their codes. */
  animatorSports: number[];
  /** Takes uploaded files: the storage's address, the bucket there, and who writes to it. */
  cloudStorage: string;
  uploadBucket: string;
  uploadAccessKeyId: string;
  /** Where the chat product keeps the files of its conversations. */
  conversationUploads: string;
  /** Where the storage keeps a film that was laid into a wide frame: a key under "standard/". */
  landscapeFilmKey: string;
  /** The video site's still images. */
  videoStills: string;
  /** The video site's player: "/embed/" and a film's id. The page's policy must allow it in frames. */
  videoFrames: string;
  /** The player of the help centre's films: "/video/" and a film's number. */
  helpFilms: string;
  /** Domain of the addresses that open the phone app. */
  siteDomain: string;
  socialGraphHost: string;
  shareWidgetHost: string;
  /** The networks' pages for sharing a link, and the account named in shares to Twitter. */
  facebookShare: string;
  twitterShare: string;
  twitterAccount: string;
  whatsappShare: string;
  /** Named in the competition text, by sport: the product's, a partner's and the camera maker's. */
  competitionAccounts: Record<number, readonly [string, string, string]>;
  /** This app's id at each network; without one that sign-in is not offered in a browser. */
  googleClientId: string;
  facebookAppId: string;
  appleServiceId: string;
  /** The networks' own sign-in scripts, and where Google tells who signed in. */
  googleScript: string;
  googleProfile: string;
  facebookScript: string;
  appleScript: string;
  /** Page origins from which each network's web sign-in works; none named: from everywhere. */
  googleOrigins: string[];
  facebookOrigins: string[];
  appleOrigins: string[];
  /** Web analytics; no tag is loaded without an identifier. */
  analyticsId: string;
  analyticsScript: string;
  /** In which the servers write their dates, such as "Europe/London"; without it, in the reader's own. */
  serverTimeZone: string;
  /** Tells the server through what kind of app a device registers for notifications. */
  deviceBridge: Record<string, string>;
  feedbackRecipient: string;
  feedbackSender: string;
  /** Where users write who need help with their account. */
  supportAddress: string;
  /** Passes on what is written to coaches, whose own addresses nobody learns. */
  coachContactAddress: string;
  /** Accounts whose profiles show plans, from a list that the server builds ahead. */
  cachedPlansAccountIds: number[];
  androidStorePage: string;
  iosStorePage: string;
  /** Leads each phone to its own store. */
  appDownloads: string;
  /** Owns what nobody in particular has made; its items name no author. */
  houseAccountId: number;
  /** The address of the portrait beside what the house tells everybody. */
  staffPortrait: string;
  /** Accounts that may copy drill texts and download drill films. */
  copyTextAccounts: string[];
  /** Accounts whose live connection writes to the console. */
  debugAccounts: string[];
  /** For some sports, by their code, a coach who always shows among the top coaches. */
  pinnedTopCoaches: Record<number, Person>;
  /** The partner whose card stands in the feed of one sport, for a while. */
  partnerCampaign: PartnerCampaign;
  /** How an organisation's members see its groups: one name and icon, whose own code is told here. */
  organisationHub: { title: string; groupIcon: string; voucherCode: string };
  /** The plan that is shown where none is named; 0 for none. */
  samplePlan: number;
  /** Who is offered the plan templates of one organisation: its accounts, and its members' codes. */
  templateAccounts: string[];
  templateVouchers: string[];
  /** Sends main-server addresses to the page's own host. */
  allLocalhost: boolean;
  /** A developer's own server in a virtual machine, in place of the main server. */
  virtualMachine: string;
}

export interface PartnerCampaign {
  campaignName: string;
  /** Addresses of its picture, 600 by 400 px, and of the partner's page. */
  advertImage: string;
  url: string;
  /** Of the bar that leads there. */
  bgColour: string;
  fgColour: string;
  sportCodeId: number;
  /** Epoch ms. */
  until: number;
  /** Pages of the sibling product: its own, and what it tells of the partner. */
  productPage: string;
  newsPage: string;
}

export const SETTINGS = new InjectionToken<Settings>('settings', {
  factory: () => defaultSettings(location.origin),
});

/** Without a setting of its own, everything is asked of the main server. */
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

/** Every server that may know the reader by a cookie, and act on a request. */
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

/** Under this name the browser keeps the deployment's settings. */
const KEPT = 'settings';
/** How long a start waits for the file, where it was read before and where it never was; ms. */
const PATIENCE = { known: 3000, unknown: 6000 };
/** When the next try begins, whether or not the one before has failed; ms. */
const TRIES = [0, 1000, 3000];
/** After which nobody waits for a try any more; ms. */
const LIMIT = 10_000;

/**
 * The deployment's settings over the defaults. Without any, the server that the page came from is
 * the main server. What does not come is taken as it last was.
 */
export async function loadSettings(): Promise<Settings> {
  const kept = readJson<Given>(smallStore.read(KEPT) ?? '');
  let file: Given | undefined;
  const tries = (kept ? [0] : TRIES).map(async (wait) => {
    await pause(wait);
    // Browsers hold a second request back that could share the answer to the first.
    return (file ??= await readFile(wait ? 'no-store' : 'no-cache'));
  });
  const patience = pause(kept ? PATIENCE.known : PATIENCE.unknown);
  const read = await Promise.race([Promise.any(tries), patience]).catch(() => undefined);
  const given = read ?? kept ?? {};
  return { ...defaultSettings(given.mainServer ?? location.origin), ...given };
}

/** Fails where no server says what there is. */
async function readFile(cache: RequestCache): Promise<Given> {
  const reply = await fetch('settings.json', { cache, signal: AbortSignal.timeout(LIMIT) });
  if (reply.status === 404) return {};
  const text = reply.ok ? await reply.text() : '';
  // Many servers answer with the app's page for a file that they don't have.
  if (text.includes('<app-root')) return {};
  const given = JSON.parse(text);
  if (!given || typeof given !== 'object') throw new Error('No settings');
  smallStore.write(KEPT, text);
  return given;
}
