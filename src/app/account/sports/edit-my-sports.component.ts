import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AlertService } from '../../core/alert.service';
import { AnalyticsService } from '../../core/analytics.service';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { ToastService } from '../../core/toast.service';
import { announce } from '../../ui/announce';
import { TabDirective } from '../../ui/directives/tab.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectClose } from '../../ui/modal/own-overlay';
import { isNarrow } from '../../ui/screen-width';
import { SignInService } from '../sign-in.service';
import { UserAccountService } from '../user-account.service';
import { UserActionService } from '../user-action.service';
import type { UserSportInterest } from '../user-details';
import { asksForPupil } from '../user-record';
import { SportChangesService } from './sport-changes.service';
import { SportInfoComponent } from './sport-info.component';
import { adding, removing, type SportInterestChange } from './sport-interest-change';
import { mergeInterests, sportIcon, sportsToAdd } from './sport-lists';

type Tab = 'mySports' | 'addSports';

const REQUEST = 'select-a-sport';

/** Adds and removes the user's sports; each change is saved at once. */
@Component({
  selector: 'app-edit-my-sports',
  imports: [
    IconComponent,
    IonSpinner,
    ModalBarComponent,
    NgTemplateOutlet,
    TabDirective,
    TranslatePipe,
  ],
  templateUrl: './edit-my-sports.component.html',
  styleUrls: ['../../ui/choices.scss', './edit-my-sports.component.scss'],
  host: { '(document:ionModalDidPresent)': 'isLoaded.set(true)' },
})
export class EditMySportsComponent {
  private readonly account = inject(UserAccountService);
  private readonly signIn = inject(SignInService);
  private readonly changes = inject(SportChangesService);
  private readonly definitions = inject(SportDefinitionsService);
  private readonly actions = inject(UserActionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly close = injectClose();
  private readonly overlays = inject(OverlayService);
  private readonly toasts = inject(ToastService);
  private readonly alerts = inject(AlertService);
  private readonly texts = inject(TranslateService);

  readonly tab = input<Tab>('mySports');
  readonly fromNoSport = input(false);
  protected readonly shown = linkedSignal(() => this.tab());
  protected readonly sports = signal<UserSportInterest[] | undefined>(undefined);
  private readonly isClass = signal(false);
  /** Ids of the sports whose change is being saved. */
  protected readonly working = signal<readonly number[]>([]);
  protected readonly canClose = computed(() => !!this.sports()?.length);
  /** A class keeps its last sport, because its pupils would then have to choose one. */
  protected readonly canRemove = computed(
    () => !this.isClass() || (this.sports()?.length ?? 0) - this.working().length > 1,
  );
  /**
   * Whether the user has had no sport since the dialog opened. The last change then takes the place
   * of the hint, so that the list stays where it is when a sport was chosen.
   */
  protected readonly wasEmpty = linkedSignal<boolean, boolean>({
    source: () => this.sports()?.length === 0,
    computation: (isEmpty, before) => isEmpty || !!before?.value,
  });
  /** The last change in words. */
  protected readonly news = signal('');
  private readonly didLoad = toSignal(this.definitions.didLoad);
  protected readonly groups = computed(() => {
    const own = this.sports();
    if (!own || !this.didLoad()) return undefined;
    const all = this.definitions.getAllSports();
    return sportsToAdd(all, own, ({ subscriptionSportName }) => this.label(subscriptionSportName));
  });
  protected readonly sportIcon = sportIcon;
  /** True once the dialog has opened. Only then can messages avoid its title. */
  protected readonly isLoaded = signal(false);
  private didSportEdit = false;

  constructor() {
    effect(() => {
      if (this.isLoaded() && this.sports()?.length === 0) untracked(() => this.askForSport());
    });
    this.account.loggedInUser.pipe(takeUntilDestroyed()).subscribe((record) => {
      this.isClass.set(asksForPupil(record));
      if (record.usi) this.take(record.usi.userSportInterests ?? []);
    });
    inject(DestroyRef).onDestroy(() => void this.leave());
  }

  private take(published: UserSportInterest[]): void {
    const list = mergeInterests(this.sports(), published, ({ sportName }) => this.label(sportName));
    this.sports.set(list);
    this.working.set([]);
    // On a phone the message covers the button that closes the editor.
    if (list.length) this.toasts.takeBack(REQUEST);
    else this.shown.set('addSports');
  }

  private askForSport(): void {
    const message = this.texts.instant('sports.pleaseSelect');
    const rest = [undefined, undefined, REQUEST] as const;
    // On a phone the tabs are at the top.
    const position = isNarrow() ? 'bottom' : 'top';
    void this.toasts.presentToastWithOptions(message, '', position, 3000, ...rest);
  }

  private label(name: string): string {
    return this.texts.instant(`sports.${name}`);
  }

  protected addSport({ sportCodeId, sportName }: SportDefinition): Promise<void> {
    return this.change(adding(sportCodeId), `${this.label(sportName)} added`);
  }

  protected removeSport(interest: UserSportInterest): Promise<void> {
    return this.change(removing(interest), `${this.label(interest.sportName)} removed`);
  }

  private async change(change: SportInterestChange, news: string): Promise<void> {
    const { sportCodeId } = change;
    if (this.working().includes(sportCodeId)) return;
    this.working.update((list) => [...list, sportCodeId]);
    this.didSportEdit = true;
    try {
      await this.changes.change(change);
      this.notify(news);
    } catch {
      // The user has already seen the error, and can press the button again.
    } finally {
      this.working.update((list) => list.filter((id) => id !== sportCodeId));
    }
  }

  protected async sportInfo(sportDefinition: SportDefinition): Promise<void> {
    const { data } = await this.overlays.open<{ action?: string }>({
      component: SportInfoComponent,
      componentProps: { sportDefinition },
      cssClass: 'sportInfoModal',
    });
    if (data?.action !== 'added') return;
    this.notify(`${this.label(sportDefinition.sportName)} added`);
    this.shown.set('mySports');
  }

  private notify(news: string): void {
    this.news.set(news);
    announce(news);
  }

  protected explainCommunitySports(): void {
    void this.alerts.say(this.texts.instant('sportInfo.explainCommunity'));
  }

  protected closeModal(): void {
    if (this.didSportEdit) void this.signIn.getUserProperties(false, false);
    void this.close();
  }

  private async leave(): Promise<void> {
    const list = this.sports() ?? [];
    const isFirst = await this.actions.recordOnce('firstSportSelection');
    if (isFirst && list.length) this.analytics.setCustomDimension(6, list[0].sportName);
    if (list.length > 1)
      this.analytics.logEvent('has_multiple_sports', { sportCount: list.length });
  }
}
