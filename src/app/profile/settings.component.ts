import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import type { ScrollCustomEvent } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { injectSport, injectUser } from '../account/signed-in';
import { SportChoiceService } from '../account/sport-choice.service';
import { UserAccountService } from '../account/user-account.service';
import type { PublicProfile, UserAccount } from '../account/user-details';
import { UserProfileService } from '../account/user-profile.service';
import { asksForPupil } from '../account/user-record';
import { AccountSettingsService } from '../frame/account-settings.service';
import { FooterNavService } from '../frame/footer-nav.service';
import { CameByComponent } from '../item/notification/came-by.component';
import type { InteractionNotification } from '../item/notification/interaction-notification';
import { ProfileThumbComponent } from '../ui/cards/profile-thumb.component';
import { detailStack, leaveStack } from '../ui/detail-stack';
import { ScrollVanishDirective } from '../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../ui/icon/icon.component';
import { injectClose } from '../ui/modal/own-overlay';
import { PageMessageComponent } from '../ui/page-message.component';
import { LuxonPipe } from '../ui/pipes/luxon.pipe';
import { injectTouch, isNarrow } from '../ui/screen-width';
import { sportBanner } from '../ui/sport-banner.component';
import type { SlideRenderedEvent } from '../viewer/content-item';
import { reportSlide } from '../viewer/report-slide';
import { BioComponent } from './bio/bio.component';
import { FollowRowComponent } from './following/follow-row.component';
import { joinedAt, publicSketches, tidyProfile } from './person-profile';
import { ProfileQuestionsComponent } from './published/profile-questions.component';
import { ProfileSessionsComponent } from './published/profile-sessions.component';
import { ProfileSketchesComponent } from './published/profile-sketches.component';

/** Height of the part of the picture that is below the bar, in px. */
const PICTURE = 64;

/** The profile of the user or of another person, shown as a page or in the viewer. */
@Component({
  selector: 'app-settings',
  imports: [
    BioComponent,
    FollowRowComponent,
    IconComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    LuxonPipe,
    CameByComponent,
    PageMessageComponent,
    ProfileQuestionsComponent,
    ProfileSessionsComponent,
    ProfileSketchesComponent,
    ProfileThumbComponent,
    ScrollVanishDirective,
    TranslatePipe,
  ],
  host: { '[inert]': '!render()' },
  templateUrl: './settings.component.html',
  styleUrl: './settings.component.scss',
})
export class SettingsComponent {
  /** The person, often with little more than a name; undefined for the user's own profile. */
  readonly user = input<UserAccount>();
  /** The notification that opened this page. */
  readonly not = input<InteractionNotification>();
  readonly inVScroller = input(false);
  /** Whether this slide is in view. Only then does it load data and report itself. */
  readonly render = input(true);
  readonly fromSettings = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  private readonly account = inject(UserAccountService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly close = injectClose();
  private readonly nav = inject(NavController);
  private readonly profiles = inject(UserProfileService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly footer = inject(FooterNavService);
  protected readonly settings = inject(AccountSettingsService);

  private readonly signedIn = injectUser();
  private readonly sport = injectSport();
  private readonly ownId = computed(() => Number(this.signedIn().user?.userAccountId));
  private readonly id = computed(() => Number(this.user()?.userAccountId ?? this.ownId()));
  protected readonly isOther = computed(() => this.id() !== this.ownId());

  /** Another person's profile. Reset when the page shows somebody else. */
  private readonly othersProfile = linkedSignal<number, PublicProfile | undefined>({
    source: this.id,
    computation: () => undefined,
  });
  protected readonly profile = computed(() => {
    const profile = this.isOther() ? this.othersProfile() : this.signedIn().profile;
    return profile && tidyProfile(profile);
  });
  /** The person as passed in, completed by the profile once it has loaded. */
  protected readonly person = computed((): Partial<UserAccount> => {
    const { userAccount } = this.profile() ?? {};
    if (this.isOther()) return { ...this.user(), ...userAccount };
    const { user } = this.signedIn();
    return { ...user, profileStatus: userAccount?.profileStatus ?? user?.profileStatus };
  });
  /** Whether loading failed, or the profile no longer exists. */
  protected readonly problem = signal<'failed' | 'gone' | undefined>(undefined);

  protected readonly banner = computed(() => sportBanner(this.sport()));
  protected readonly role = computed(() => {
    const { involvementType, referrersRaw } = this.person();
    return `involvementType.${(this.isOther() ? involvementType : referrersRaw) || '0'}`;
  });
  protected readonly mediumDate = { dateStyle: 'medium' };
  protected readonly joined = computed(() => joinedAt(this.person()));
  protected readonly sketches = computed(() => publicSketches(this.profile()?.chalkBoards));
  protected readonly isTouch = injectTouch();
  protected readonly isStudent = computed(() => !!this.signedIn().user?.isStudentUser);
  /** Pupils can't edit the bio, because the server accepts changes only from their teacher. */
  protected readonly isPupil = computed(() => asksForPupil(this.signedIn()));

  protected readonly canGoBack = signal(false);
  /** Whether the picture has scrolled out of view. */
  protected readonly isScrolled = signal(false);
  private readonly content = viewChild.required(IonContent, { read: ElementRef });
  protected readonly scrollArea = computed<HTMLIonContentElement>(
    () => this.content().nativeElement,
  );

  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.person().fullName,
      scrollArea: this.scrollArea(),
      contentType: 'profile',
    }));
    effect(() => {
      if (this.inVScroller() && this.render()) untracked(() => void this.load());
    });
  }

  protected onScroll(event: ScrollCustomEvent): void {
    this.isScrolled.set(event.detail.scrollTop > PICTURE);
    if (this.inVScroller()) this.footer.onScroll(event);
  }

  ionViewWillEnter(): void {
    void this.load();
    // Check the position in the stack, because a page that the user has just left is still above
    // this one.
    const stack = this.host.closest('ion-nav');
    this.canGoBack.set(!!stack && stack.firstElementChild !== this.host);
  }

  protected async load(): Promise<void> {
    if (!this.sport().sportCodeId) void this.sportChoice.setSport(-1);
    const id = this.id();
    if (!id) return;
    this.problem.set(undefined);
    const { userAccount: known } = this.signedIn().profile ?? {};
    const request = this.profiles.getUserProfile(id);
    const profile = await firstValueFrom(request).catch(() => undefined);
    if (id !== this.id()) return;
    if (!profile?.userAccount) this.problem.set(profile ? 'gone' : 'failed');
    else if (this.isOther()) this.othersProfile.set(profile);
    else {
      // The bio may have been saved since the request.
      const { userAccount: now } = this.signedIn().profile ?? {};
      this.account.setProfile(now && now !== known ? { ...profile, userAccount: now } : profile);
    }
  }

  protected async doRefresh(refresher: HTMLIonRefresherElement): Promise<void> {
    await this.load();
    await refresher.complete();
  }

  protected back(): void {
    void this.host.closest('ion-nav')?.pop();
  }

  /** Opens the settings menu. On phones it replaces the profile. */
  protected async openSettings(): Promise<void> {
    if (isNarrow()) await this.close();
    await this.settings.open();
  }

  /** Closes the dialog, or leaves the page if there is no dialog. */
  protected closeModal(): void {
    if (this.not()) leaveStack(detailStack('newsfeedNav'), 'popToRoot');
    else if (this.host.closest('ion-modal')) void this.close();
    else void this.nav.navigateRoot('/app/home');
  }
}
