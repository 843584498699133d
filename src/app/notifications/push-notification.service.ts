import { inject, Service } from '@angular/core';
import { ToastController } from '@ionic/angular/toast-controller';
import { BehaviorSubject, distinctUntilChanged, firstValueFrom, ReplaySubject } from 'rxjs';
import { RouterService } from '../account/router.service';
import { SportChoiceService } from '../account/sport-choice.service';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import type { UserDetails } from '../account/user-details';
import { AnalyticsService } from '../core/analytics.service';
import { ApiService } from '../core/api.service';
import { isDebugDevice } from '../core/device/debug-build';
import { DeviceInfoService } from '../core/device/device-info.service';
import { isNativeApp } from '../core/device/platform';
import { DEVICE_PUSH, type DeviceNotification } from '../core/device/push';
import { ENVIRONMENT } from '../core/environment';
import { SETTINGS } from '../core/settings';
import { LAST_ASKED, StorageService } from '../core/storage.service';
import { sleep } from '../core/timing';
import { OverlayService } from '../ui/modal/overlay.service';
import { PromptScheduler } from '../ui/modal/prompt-scheduler.service';
import { HomeSegmentService } from './home-segment.service';
import { pushPayload, pushTarget } from './push-channel';

type PushTarget = NonNullable<ReturnType<typeof pushTarget>>;
type AppType = 'DEVELOPMENT' | 'PRODUCTION';

/** Delay in ms before checking again whether a dialog is open. */
const AGAIN = 500;

/** Push notifications of the phone app. In a browser this does nothing. */
@Service()
export class PushNotificationService {
  private readonly device = inject(DEVICE_PUSH);
  private readonly deviceInfo = inject(DeviceInfoService);
  private readonly settings = inject(SETTINGS);
  private readonly environment = inject(ENVIRONMENT);
  private readonly storage = inject(StorageService);
  private readonly api = inject(ApiService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private readonly prompts = inject(PromptScheduler);
  private readonly segments = inject(HomeSegmentService);
  private readonly analytics = inject(AnalyticsService);
  private readonly router = inject(RouterService);
  private readonly overlays = inject(OverlayService);
  private readonly toasts = inject(ToastController);

  private readonly permitted = new BehaviorSubject(true);
  /** Whether the device allowed the app's notifications when last checked. */
  readonly notificationPermission = this.permitted.pipe(distinctUntilChanged());
  private readonly arrived = new ReplaySubject<void>(1);
  /** Emits when a notification arrives or is tapped. New subscribers get the last one, too. */
  readonly arrivals = this.arrived.asObservable();

  constructor() {
    this.account.signingOut.subscribe((waitFor) => {
      if (isNativeApp()) waitFor(this.endPushes());
    });
  }

  private async endPushes(): Promise<void> {
    await this.device.unregister().catch((error) => console.log('Still registered', error));
  }

  /** Explains notifications if needed, asks for the permission, and registers this device. */
  async askForPermission(record: UserDetails): Promise<void> {
    if (!isNativeApp()) return;
    if (!(await this.storage.getItem<number>(LAST_ASKED))) {
      // New users first choose their sports, and may see an introduction.
      const mayGoOn = () => sleep(AGAIN).then(() => this.isSignedIn(record));
      if (!(await this.prompts.showLater(() => this.explain(), mayGoOn))) return;
      await this.storage.setItem(LAST_ASKED, Date.now());
    }
    await this.permissionChecker();
    await this.registerPushesNative(record);
  }

  private isSignedIn({ user }: UserDetails): boolean {
    return this.account.currentUser().user?.userAccountId === user?.userAccountId;
  }

  private async explain(): Promise<void> {
    const { PushExplainedComponent } = await import('./push-explained/push-explained.component');
    await this.overlays.open({
      component: PushExplainedComponent,
      cssClass: ['inset-modal', 'push-explained'],
    });
  }

  async permissionChecker(): Promise<void> {
    if (!isNativeApp()) return;
    await this.device.areEnabled().then(
      (enabled) => this.permitted.next(enabled),
      (error) => console.log('The permission for notifications is unknown', error),
    );
  }

  // --- Registering the device ---------------------------------------------------------------

  async registerPushesNative(record: UserDetails): Promise<void> {
    if (!isNativeApp()) return;
    const ignore = (what: string) => (error: unknown) => console.log(what, error);
    await this.device.requestPermission().catch(ignore('No permission for notifications'));
    await this.device.listen({
      failed: ignore('No push token'),
      registered: (token) => {
        void this.onRegisteredToken(token, record);
        this.actions.recordUserAction('tappedGetPushNotification');
      },
      received: (notification) => this.processGotNotification(notification, false),
      tapped: (notification) => this.processGotNotification(notification, true),
    });
    await this.device.register().catch(ignore('The phone did not register for notifications'));
  }

  async onRegisteredToken(token: string, record: UserDetails): Promise<void> {
    const info = await this.deviceInfo.getDeviceInfo();
    const deviceId = await this.device.deviceId();
    const isKnown = record.pushTokens?.some(
      (known) => known.deviceUuid === deviceId && known.token.toLowerCase() === token.toLowerCase(),
    );
    if (!isKnown) await this.saveToken(await this.getApnsType(), token, info, deviceId, record);
  }

  async getApnsType(): Promise<AppType> {
    const isDevelopment = isNativeApp() ? await isDebugDevice() : !this.environment.production;
    return isDevelopment ? 'DEVELOPMENT' : 'PRODUCTION';
  }

  async saveToken(
    appType: AppType,
    token: string,
    info: { platform: string; osVersion: string },
    deviceId: string,
    { user }: UserDetails,
  ): Promise<void> {
    if (!user) return;
    const deviceJson = JSON.stringify({
      ...info,
      platform: this.correctPlatforms(info.platform),
      version: info.osVersion,
      ...this.settings.deviceBridge,
      uuid: deviceId,
    });
    const query = {
      uaId: user.userAccountId,
      ui: user.uniqueIdentifier ?? '',
      token,
      deviceJson,
      appType,
    };
    try {
      await firstValueFrom(this.api.getKv('drills/App/RegisterToken.do', query));
      this.actions.recordUserAction('hasNotificationToken');
    } catch {
      console.log('The push token was not saved');
    }
  }

  correctPlatforms(platform: string): 'iOS' | 'Android' | 'Web' {
    const name = platform.toLowerCase();
    if (name === 'ios') return 'iOS';
    if (name === 'android') return 'Android';
    if (name !== 'web') console.error('Unknown platform', platform);
    return 'Web';
  }

  // --- Notifications ------------------------------------------------------------------------

  processGotNotification({ body, data }: DeviceNotification, tapped: boolean): void {
    // The notification was sent to a user who has signed out.
    if (!tapped && !this.account.currentUser().user) return;
    this.arrived.next();
    if (isNativeApp()) this.device.vibrate().catch(() => undefined);
    if (!data) return;
    const { ch, ct } = pushPayload(data);
    if (ct) setTimeout(() => this.analytics.trackPageView(`/pushOpen/${ct}`), 2000);
    const target = pushTarget(ch);
    if (!target) return;
    if (tapped) this.open(target);
    else if (body) void this.offer(body, target);
  }

  /** Changes the sport and Home's tab only here, because the user may be busy with something else. */
  private open(target: PushTarget): void {
    if (target.segment) this.segments.changeSegment(target.segment);
    void this.sportChoice.setNamedSport(target);
    this.goToNotification(target.route);
  }

  private async offer(message: string, target: PushTarget): Promise<void> {
    const toast = await this.toasts.create({
      message,
      duration: 2000,
      position: innerWidth < 568 ? 'top' : 'bottom',
      buttons: [{ text: 'Open', handler: () => this.open(target) }],
    });
    await toast.present();
  }

  goToNotification(route: string): void {
    if (!route.includes('http')) void this.router.ensureOpenRouting(route);
    else if (/^https?:\/\//.test(route)) window.open(route, '_blank', 'noopener');
  }
}
