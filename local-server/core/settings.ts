import { openJson, type Actions } from '../action.ts';
import { PLANS_AUTHOR } from '../profile/profile-actions.ts';
import { HOUSE_ACCOUNT } from '../sketches/samples.ts';
import { ACCESS_KEY_ID, BUCKET } from '../storage/policy.ts';
import { FEEDBACK } from './mail.ts';

/** A coach who was not active in a sport, and appears among its top coaches by this setting alone. */
const pinned = (userAccountId: number, firstName: string, lastName: string) => ({
  ...{ userAccountId, firstName, lastName, fullName: `${firstName} ${lastName}`, score: 400 },
  portraitSource: '',
});

/** Time zone in which this server writes dates. It is UTC if the system's setting names none. */
function ownTimeZone(): string {
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  return !timeZone || timeZone === 'Etc/Unknown' ? 'UTC' : timeZone;
}

/** The stand-ins for social networks, which only this machine can reach. */
const networks = (origin: string) => ({
  googleClientId: 'sample',
  googleScript: `${origin}/networks/sign-in.js?google`,
  googleProfile: `${origin}/networks/google/profile`,
  facebookAppId: 'sample',
  facebookScript: `${origin}/networks/sign-in.js?facebook`,
  appleServiceId: 'sample',
  appleScript: `${origin}/networks/sign-in.js?apple`,
});

/** Settings that the app loads at its start. This server stands in for all hosts. */
const localSettings = openJson(({ assistantOrigin, isFromThisMachine, origin }) => ({
  ...(isFromThisMachine && networks(origin)),
  assistantServer: assistantOrigin,
  chatLinkService: `${origin}/outside/Corvane`,
  previousWebApp: `${origin}/outside/Kestrova as it was`,
  cloudStorage: `${origin}/storage`,
  uploadBucket: BUCKET,
  uploadAccessKeyId: ACCESS_KEY_ID,
  feedbackRecipient: FEEDBACK,
  serverTimeZone: ownTimeZone(),
  samplePlan: 100_100,
  partnerCampaign: {
    campaignName: 'Fernway Teamwear',
    advertImage: `${origin}/campaigns/fernway.svg`,
    url: `${origin}/outside/Fernway Teamwear`,
    bgColour: '#50DCAA',
    fgColour: '#172C40',
    sportCodeId: 1011,
    until: Date.now() + 30 * 86_400_000,
    productPage: `${origin}/outside/Corvane`,
    newsPage: `${origin}/outside/Corvane and Fernway Teamwear`,
  },
  organisationHub: {
    title: 'Northern Schools Coaching',
    groupIcon: '/drills/img/groupIcons/organisation.svg',
    voucherCode: 'nsc2026',
  },
  pinnedTopCoaches: {
    1001: pinned(4121, 'Bram', 'Ockley'),
    1009: pinned(4120, 'Ines', 'Hallam'),
  },
  androidStorePage: `${origin}/outside/Google Play`,
  iosStorePage: `${origin}/outside/App Store`,
  appDownloads: `${origin}/outside/Get the app`,
  templateAccounts: ['editor@kestrova.test'],
  templateVouchers: ['fernh24'],
  houseAccountId: HOUSE_ACCOUNT,
  staffPortrait: `${origin}/users/4104/profile/80_thumb.jpg`,
  cachedPlansAccountIds: [PLANS_AUTHOR],
  copyTextAccounts: ['editor@kestrova.test'],
}));

export const settingsActions: Actions = {
  'settings.json': localSettings,
  'kv/settings.json': localSettings,
};
