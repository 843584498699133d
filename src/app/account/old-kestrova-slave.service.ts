import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { SETTINGS } from '../core/settings';
import { BackNavigationService } from '../ui/back-navigation.service';
import { isSomebodyElse, sessionOwner } from './session-owner';
import { SignInService } from './sign-in.service';
import { SportChoiceService } from './sport-choice.service';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';

interface FrameMessage {
  action?: string;
  data?: {
    userDetails?: UserDetails;
    currentSportId?: number;
    target?: string;
    notifications?: unknown[];
  };
}

/** Exchanges messages with the older web site when one of its pages shows this app in a frame. */
@Service()
export class OldKestrovaSlaveService {
  private readonly account = inject(UserAccountService);
  private readonly signIn = inject(SignInService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly parentOrigin = inject(SETTINGS).frameParentOrigin;
  /**
   * True once the page around this one has sent a message, which proves that it is the older site.
   */
  private isInOlderSite = false;
  private readonly inFront = new BehaviorSubject(true);
  private readonly parentNotifications = new BehaviorSubject<unknown[] | undefined>(undefined);

  /** Starts listening. Called once, when the app starts inside a frame. */
  init(): void {
    addEventListener('message', (event) => this.receive(event));
    document.body.classList.add('inIframe');
    this.postToParent('getJSession', {});
  }

  private receive({ origin, data }: MessageEvent): void {
    if (origin !== this.parentOrigin || typeof data !== 'string') return;
    let message: FrameMessage;
    try {
      message = JSON.parse(data);
    } catch {
      return;
    }
    this.isInOlderSite = true;
    const { userDetails, currentSportId, target, notifications } = message?.data ?? {};
    if (message?.action === 'notifications') this.parentNotifications.next(notifications);
    if (message?.action === 'userDetails' && userDetails) {
      void this.takeUser(userDetails).then(() => this.sportChoice.setSport(currentSportId ?? -1));
    }
    if (message?.action === 'navTo' && target) {
      void this.backNavigation.leaveFor(target, 'forward');
      this.inFront.next(true);
      document.body.focus();
      void this.sportChoice.setSport(currentSportId ?? -1);
    }
  }

  /**
   * Takes over the older site's user. If another one is shown here, the server decides; otherwise
   * the two sides would keep replacing each other's user.
   */
  private async takeUser(record: UserDetails): Promise<void> {
    const shown = sessionOwner(this.account.currentUser());
    if (!shown.account || !isSomebodyElse(shown, sessionOwner(record)))
      this.account.setUser(record, '/newsfeed');
    else await this.signIn.getUserProperties(false, false);
  }

  /** Emits whether this app is on the screen, and not the page around it. */
  getFrameState(): Observable<boolean> {
    return this.inFront.asObservable();
  }

  /** Opens the older site's menu instead of ours. Returns false in a frame of any other page. */
  showMenu(): boolean {
    if (!this.isInOlderSite) return false;
    this.postToParent('showMenuHideFrame', {});
    this.inFront.next(false);
    return true;
  }

  navParentTo(path: string): void {
    this.postToParent('closeMenuAndNav', { path });
    this.inFront.next(false);
  }

  setSport(sportCodeId: number, alsoHere: boolean): void {
    this.postToParent('setSport', { sportCodeId });
    if (alsoHere) void this.sportChoice.setSport(sportCodeId);
  }

  getNotifications(): Observable<unknown[] | undefined> {
    this.parentNotifications.next(undefined);
    this.postToParent('notificationsPlease', {});
    return this.parentNotifications.asObservable();
  }

  parentAnalytics(path: string): void {
    this.postToParent('trackThis', { path });
  }

  postToParent(action: string, data: object): void {
    if (window.parent !== window) {
      window.parent.postMessage(JSON.stringify({ action, data }), this.parentOrigin);
    }
  }
}
