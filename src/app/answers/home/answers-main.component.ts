import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport, injectUser } from '../../account/signed-in';
import { SportChoiceService } from '../../account/sport-choice.service';
import { sportToBeginWith } from '../../account/user-record';
import { AlertService } from '../../core/alert.service';
import { AppPlatformLocation } from '../../core/app-platform-location';
import { whenReturned } from '../../core/offline.service';
import { ToastService } from '../../core/toast.service';
import { keepWhileClosing, SLIDE_MS } from '../../ui/keep-while-closing';
import { PageMessageComponent } from '../../ui/page-message.component';
import { injectRouteParams } from '../../ui/route-params';
import { isNarrow } from '../../ui/screen-width';
import { questionAddress } from '../../viewer/question-address';
import { SplitViewComponent } from '../../viewer/split-view/split-view.component';
import { VirtualContentSwiperComponent } from '../../viewer/virtual-content-swiper.component';
import { AddAnswerService } from '../add-answer.service';
import { AnswersHomeService } from '../lists/answers-home.service';
import {
  type AnswersParams,
  type OpenedThreads,
  OpenedThreadsService,
} from '../lists/opened-threads.service';
import { AnswersHomeComponent } from './answers-home.component';

/** The forum or the help centre. The question in the address opens beside or over the lists. */
@Component({
  selector: 'app-answers-main',
  imports: [
    AnswersHomeComponent,
    PageMessageComponent,
    SplitViewComponent,
    TranslatePipe,
    VirtualContentSwiperComponent,
  ],
  // The header shows a back button while a question is open.
  host: { '[class.categoryOpen]': 'isOpen()' },
  template: `
    <app-split-view
      [column]="column"
      [heading]="(helpCenter ? 'tabs.helpCenter' : 'tabs.answers') | translate"
      (closing)="leave()"
    >
      <app-answers-home [helpCenter]="helpCenter" (chosen)="choose($event)" />
      <div detail class="opened">
        @if (hasFailed()) {
          <app-page-message
            heading="This question did not load"
            text="Check your connection, then try again."
            button="Try again"
            (pressed)="openAgain()"
          />
        }
        @for (one of views(); track one) {
          <app-virtual-content-swiper
            [content]="one.content"
            [initialIndex]="one.index"
            [moreProps]="moreProps"
          />
        }
      </div>
    </app-split-view>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }

    app-split-view {
      --list-width: min(640px, 41.67%);
    }

    .opened {
      height: 100%;
    }
  `,
})
export class AnswersMainComponent {
  private readonly alerts = inject(AlertService);
  private readonly answers = inject(AddAnswerService);
  private readonly platformLocation = inject(AppPlatformLocation);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly lists = inject(AnswersHomeService);
  private readonly nav = inject(NavController);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly threads = inject(OpenedThreadsService);
  private readonly toasts = inject(ToastService);

  protected readonly helpCenter = !!inject(ActivatedRoute).snapshot.data['helpCenter'];
  protected readonly moreProps = { inAnswers: true };
  private readonly sport = injectSport();
  private readonly user = injectUser();

  private readonly router = inject(Router);
  private readonly address = injectRouteParams<AnswersParams>(() => AnswersMainComponent);
  /**
   * A new object each time the user comes to an address. For a search result, the same object until
   * another one is asked for: later, its index may lead to a result of another search.
   */
  private readonly params = computed(
    (): AnswersParams => {
      const params = this.address();
      const { message } = this.router.parseUrl(this.router.url).queryParams;
      return message ? { ...params, message } : params;
    },
    { equal: (one, other) => !!other.index && one.index === other.index },
  );
  private readonly opened = signal<OpenedThreads | undefined>(undefined);
  private readonly shown = keepWhileClosing(this.opened, () => (isNarrow() ? SLIDE_MS : 0));
  /** A list of one entry, so that another list of questions gets a new viewer. */
  protected readonly views = computed(() => [this.shown()].filter((one) => !!one));
  /** Whether loading the question failed. */
  protected readonly hasFailed = signal(false);
  protected readonly isOpen = computed(() => !!this.opened() || this.hasFailed());
  private readonly viewer = viewChild(VirtualContentSwiperComponent);
  private readonly split = viewChild.required(SplitViewComponent);
  private readonly isOpenStream = toObservable(this.isOpen);
  protected readonly column = {
    getChildRoot: () => this.isOpenStream,
    // What is open depends only on the address.
    setChildRoot: () => undefined,
  };

  constructor() {
    whenReturned(() => {
      if (this.host.checkVisibility()) this.refreshLists();
    });
    effect(() => {
      const params = this.params();
      untracked(() => (this.isShown(params) ? this.renew(params) : void this.open(params)));
    });
    effect(() => {
      const { sportCodeId } = this.sport();
      if (sportCodeId) untracked(() => this.loadLists());
      // Outside the tabs nothing else chooses a sport.
      else if (!this.helpCenter) untracked(() => void this.sportChoice.setSport(-1));
      else if (this.user().user) {
        // The address of an article names no sport, and outside the tabs nothing else chooses one.
        void this.sportChoice.setSport(sportToBeginWith(this.user()));
      }
    });
  }

  ionViewWillEnter(): void {
    this.refreshLists();
  }

  private refreshLists(): void {
    if (this.sport().sportCodeId) this.loadLists();
  }

  private loadLists(): void {
    void this.lists.getQuestionLists(this.sport(), this.helpCenter);
  }

  protected choose(address: string): void {
    // The results of every search have the same addresses.
    if (this.params().index && this.router.url === address) void this.open(this.params());
    else void this.nav.navigateForward(address);
  }

  /** Whether the viewer already shows this question, at this answer. */
  private isShown({ fileName, message, threadId }: AnswersParams): boolean {
    const shown = this.opened()?.content[this.viewer()?.realIndex() ?? -1];
    const { content: question } = shown ?? {};
    if (message && shown?.message !== Number(message)) return false;
    return fileName
      ? !!question?.pageName?.endsWith(`/${fileName}`)
      : !!threadId && question?.threadId === Number(threadId);
  }

  /** Shows what is new in the open question, because a notification may lead there. */
  private renew({ message }: AnswersParams): void {
    const { content } = this.opened()?.content[this.viewer()?.realIndex() ?? -1] ?? {};
    if (!content) return;
    this.threads.revisited.next({
      threadId: content.threadId,
      message: message ? Number(message) : undefined,
    });
  }

  private async open(params: AnswersParams): Promise<void> {
    const isNamed = !!(params.index ?? params.fileName ?? params.threadId);
    const { url } = this.router;
    const isWanted = () => params === this.params() && this.router.url === url;
    const part = this.helpCenter ? 'helpCenter' : 'answers';
    const found = isNamed
      ? await this.threads.find(params, part, isWanted).catch(() => 'failed' as const)
      : undefined;
    if (params !== this.params()) return;
    this.hasFailed.set(found === 'failed');
    if (found === 'failed') return this.opened.set(undefined);
    this.opened.set(found);
    // A reload would lose the search.
    const page = params.index && questionAddress(found?.content[found.index].content?.pageName);
    if (page) this.platformLocation.show(page);
    if (!isNamed || found) return;
    // Search results are lost after a reload, which is no error.
    if (!params.index) await this.reportMissing({ pageName: params.fileName });
    if (params === this.params()) this.leave();
  }

  /** Says that a question doesn't exist any more. An answer to it could never be posted. */
  private async reportMissing(question: { pageName?: string }): Promise<void> {
    if (!this.answers.hasDraftFor(question)) {
      void this.toasts.presentToast('This question could not be opened');
      return;
    }
    const text = 'This question has been deleted. Discard your answer?';
    const isDiscarded = await this.alerts.confirm(text, 'Question Deleted', 'Discard', 'Keep');
    if (isDiscarded) this.answers.endDraftFor(question);
  }

  protected openAgain(): void {
    void this.open(this.params());
  }

  protected leave(): void {
    void this.nav.navigateBack(this.helpCenter ? '/app/helpCenter' : '/app/answers');
  }
}
