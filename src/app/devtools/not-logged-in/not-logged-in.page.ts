/*
 * Connects a developers' page to the app's real services, so its actions change the actual session
 * and send actual page views. The sample values are read once at construction and stay undefined
 * until they arrive. Login and fresh connection take their name and password as arguments, but
 * share the remember-me signal. Several outcomes are visible only in the console or in an alert.
 */
import { Component, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { LostSessionService } from '../../account/lost-session.service';
import { SignInService } from '../../account/sign-in.service';
import { SignOutService } from '../../account/sign-out.service';
import { injectUser } from '../../account/signed-in';
import { UserProfileService } from '../../account/user-profile.service';
import { ChalkBoardService } from '../../chalkboard/chalk-board.service';
import { ChalkboardUtilsService } from '../../chalkboard/chalkboard-utils.service';
import { AnalyticsService } from '../../core/analytics.service';
import { isDebugDevice } from '../../core/device/debug-build';
import { ConsoleService } from '../../core/diagnostics/console.service';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { PlannerUtilService } from '../../planner/planner-util.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { ShareService } from '../../ui/share/share.service';
import { type DeveloperValues, DeveloperValuesService } from '../developer-values.service';
import { StoreLogService } from './store-log.service';

/**
 * Lets developers try signing in and out, lost sessions, the device's store, the analytics and two
 * editors.
 */
@Component({
  selector: 'app-not-logged-in',
  imports: [
    HeaderToolbarComponent,
    IconComponent,
    IonContent,
    ProfileThumbComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './not-logged-in.page.html',
  styleUrl: '../developer-page.scss',
})
export class NotLoggedInPage {
  private readonly analytics = inject(AnalyticsService);
  private readonly board = inject(ChalkBoardService);
  private readonly boards = inject(ChalkboardUtilsService);
  private readonly consoles = inject(ConsoleService);
  private readonly planner = inject(PlannerUtilService);
  private readonly profiles = inject(UserProfileService);
  private readonly sessions = inject(LostSessionService);
  private readonly sharing = inject(ShareService);
  private readonly signIn = inject(SignInService);
  private readonly signOut = inject(SignOutService);
  protected readonly store = inject(StoreLogService);
  protected readonly loggedInUser = injectUser();
  protected readonly values = signal<DeveloperValues | undefined>(undefined);
  /**
   * Read at the moment of a login or fresh connection, so a change applies to the next attempt and
   * not to a running one.
   */
  protected readonly isRememberMe = signal(true);

  constructor() {
    // A constructor can't await, so the promise is left to run. It needs no catch here, because
    // read() itself turns a failed request or unreadable JSON into the default values.
    void inject(DeveloperValuesService)
      .read()
      .then((values) => this.values.set(values));
  }

  /**
   * Loads the board with the given id. Without an id, or with 0, it opens the editor's dialog
   * instead.
   */
  protected async chalkBoard(id?: number): Promise<void> {
    if (id) await this.boards.loadChalkboard(id);
    else await this.board.doModal();
  }

  protected async doPlanner(seId: number): Promise<void> {
    await this.planner.load(seId);
  }

  /**
   * Differs from logout() below only in the address it passes, here '/welcome'.
   */
  protected async testLogout(): Promise<void> {
    await this.signOut.logout('/welcome');
  }

  protected toggleConsole(): void {
    alert(this.consoles.toggleConsole());
  }

  /** Ends the session on the server only, so that the app notices the loss at its next request. */
  protected async testLooseSession(): Promise<void> {
    // The observable does nothing for this page until it is subscribed to, which firstValueFrom
    // does. It then waits for the first value and rejects if the observable fails or completes
    // without one.
    await firstValueFrom(this.signOut.logoutAction());
  }

  /**
   * Requests the signed-in user's own profile and drops the result, so only the request itself is
   * tested. Without a user id it logs an error and sends nothing.
   */
  protected async profile(): Promise<void> {
    const id = this.loggedInUser().user?.userAccountId;
    if (!id) return console.error('no user at here');
    await firstValueFrom(this.profiles.getUserProfile(id));
    console.log('user profile ret');
  }

  /**
   * Both values are required: if either is empty, the method logs an error and returns before
   * calling the service.
   */
  protected async login(userName: string, password: string): Promise<void> {
    if (!userName || !password) return console.error('No un || pw');
    // Without an address, this would count as a remembered login.
    await this.signIn.login({ userName, password, rememberMe: this.isRememberMe() }, '');
  }

  protected async logout(): Promise<void> {
    await this.signOut.logout();
  }

  protected trackPageView(name: string): void {
    this.analytics.trackPageView(name);
  }

  /**
   * Unlike login(), this goes on without a name and password and passes undefined in their place.
   * A name without a password counts as neither, so half-filled fields are never sent. The
   * remember-me choice is passed only together with typed values.
   */
  protected async getFreshCon(userName: string, password: string): Promise<void> {
    const isNamed = !!userName && !!password;
    if (!isNamed) console.error('No un || pw, using this user');
    const rememberMe = this.isRememberMe();
    await this.sessions.getFreshConnection(
      isNamed ? { userName, password, rememberMe } : undefined,
    );
  }

  protected async getIsDebug(): Promise<void> {
    console.log('debug build:', await isDebugDevice());
  }

  /**
   * The address goes in twice, once among the options with the texts and once in the separate
   * second argument.
   */
  protected testShare(url: string): void {
    const title = 'See cool stuff';
    const description = 'Really awesome thing you need to see';
    this.sharing.shareWithOptions({ title, description, url }, { url });
  }
}
