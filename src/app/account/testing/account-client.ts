import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { type Mock, vi } from 'vitest';
import { FakeServer } from '../../../testing/fake-server';
import { ApiService } from '../../core/api.service';
import { credentials } from '../../core/device/credentials';
import { pageLoad } from '../../core/device/page-load';
import { type LoginRecord, StorageService } from '../../core/storage.service';
import { WebsocketService } from '../../live/websocket.service';
import { LostSessionService } from '../lost-session.service';
import { SignInService } from '../sign-in.service';
import { SignOutService } from '../sign-out.service';
import { SportChoiceService } from '../sport-choice.service';
import { UserAccountService } from '../user-account.service';

export const USER_PAGE = 'drills/iphone/app2010/properties.jsp';
/**
 * Hockey has the id 1001, which is also the sport in person(), so the signed-in user's interest
 * has a matching definition. Netball is a sport that this user has not added.
 */
const SPORTS = `<SportDefinitions>${[
  ['1001', 'Hockey'],
  ['1002', 'Netball'],
]
  .map(
    ([id, name]) =>
      `<SportDefinition><SportCodeId>${id}</SportCodeId><PracticeSportName>${name}</PracticeSportName>` +
      `<DrillsDirectory>${name}</DrillsDirectory><liveSport>true</liveSport></SportDefinition>`,
  )
  .join('')}</SportDefinitions>`;

/** A signed-in user as the server sends them. */
export const person = (userName: string, id = 7) => ({
  user: { userAccountId: String(id), userName, uniqueIdentifier: `u${id}`, postCode: '02139' },
  usi: { userSportInterests: [{ interestId: '1', sportCodeId: '1001', sportName: 'Hockey' }] },
  kvJSession: `S${id}`,
});

/** The login that the test's server accepts. */
export const login = { userName: 'a@b.test', password: 'right', rememberMe: true };

/**
 * What a test gets to work with: real services, plus the fakes and mocks around them.
 */
export interface AccountClient {
  server: FakeServer;
  api: ApiService;
  account: UserAccountService;
  signIn: SignInService;
  signOut: SignOutService;
  lostSession: LostSessionService;
  sportChoice: SportChoiceService;
  navigateRoot: Mock;
  /** Called when the page would reload. */
  reloadPage: Mock;
  /** The device's secure storage: passwords by login name. */
  passwords: Map<string, string>;
}

/** Returns the account's services on a device without a stored login. */
export async function accountClient(): Promise<AccountClient> {
  // A new map for each client keeps passwords of an earlier test out. The spies below read and
  // write this map, so a test can fill it beforehand or check what was kept.
  const passwords = new Map<string, string>();
  vi.spyOn(credentials, 'keep').mockImplementation(async (name, password) => {
    passwords.set(name, password);
  });
  vi.spyOn(credentials, 'read').mockImplementation(async (name) => passwords.get(name));
  vi.spyOn(credentials, 'forget').mockImplementation(async (name) => {
    passwords.delete(name);
  });
  // Spying again on a method that is already a spy returns the same spy, so it is reset to drop
  // the calls counted in an earlier test.
  const reloadPage = vi.spyOn(pageLoad, 'reload').mockReset().mockResolvedValue(undefined);
  // A max-age of 0 makes the browser delete the cookie, which would otherwise outlive the test
  // that set it.
  document.cookie = 'kestrovaDrills=; path=/; max-age=0';
  // The default answers. A login succeeds if its address contains "password=right", as with the
  // exported login; any other password gets the text "userLoginFailed.jsp" in place of a user.
  const server = new FakeServer()
    .on('sportsDefinitions.xml', SPORTS)
    .on('buildFoldersSports2020.jsp', '[]')
    .on(USER_PAGE, 'no role')
    .on('LogoutAction.do', 'Goodbye')
    .answer('Login.do', ({ urlWithParams }) => ({
      body: urlWithParams.includes('password=right') ? person('a@b.test') : 'userLoginFailed.jsp',
    }));
  // Stands in for the live connection: it opens no socket, and its connection check reports true
  // at once.
  const socket = { initSocketWithCredentials: vi.fn(), superConnectCheck: () => of(true) };
  const navigateRoot = vi.fn(async () => true);
  // The providers must be in place before the first inject, because TestBed cannot be configured
  // once its injector exists.
  TestBed.configureTestingModule({
    providers: [
      ...server.providers(),
      provideTranslateService(),
      { provide: WebsocketService, useValue: socket },
      { provide: NavController, useValue: { navigateRoot } },
      { provide: ModalController, useValue: { getTop: async () => undefined } },
    ],
  });
  // The device's storage can still hold the login of an earlier test. This is awaited before the
  // services for the result are requested, so that they do not start in the middle of it.
  await TestBed.inject(StorageService).loggingOut();
  return {
    server,
    api: TestBed.inject(ApiService),
    account: TestBed.inject(UserAccountService),
    signIn: TestBed.inject(SignInService),
    signOut: TestBed.inject(SignOutService),
    lostSession: TestBed.inject(LostSessionService),
    sportChoice: TestBed.inject(SportChoiceService),
    navigateRoot,
    reloadPage,
    passwords,
  };
}

/** Returns the login that the device remembers. */
export const stored = (): Promise<LoginRecord | undefined> =>
  TestBed.inject(StorageService).getLogin();
