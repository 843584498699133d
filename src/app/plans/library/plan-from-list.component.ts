import {
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { ToastService } from '../../core/toast.service';
import { PageMessageComponent } from '../../ui/page-message.component';
import { VirtualContentSwiperComponent } from '../../viewer/virtual-content-swiper.component';
import { PlanRecordService } from '../plan-record.service';
import { PlansService } from '../plans.service';
import { planIdIn, type PlanSummary } from '../published-plan';
import { SessionHomeService } from '../session-home.service';
import { openAmong, type Opened, type PlansParams, type Wanted } from './open-among';

/** The content viewer with the plans of the list, opened at the plan in the address. */
@Component({
  selector: 'app-plan-from-list',
  imports: [IonSpinner, PageMessageComponent, VirtualContentSwiperComponent],
  template: `
    @for (opened of views(); track opened.content) {
      <app-virtual-content-swiper
        [content]="opened.content"
        [initialIndex]="opened.index"
        [moreProps]="moreProps"
      />
    } @empty {
      @if (hasFailed()) {
        <app-page-message
          heading="This plan did not load"
          text="Check your connection, then try again."
          button="Try again"
          (pressed)="lookUp()"
        />
      } @else {
        <ion-spinner aria-label="Loading" />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      height: 100%;
      grid-template-rows: minmax(0, 1fr);
    }

    ion-spinner {
      margin: auto;
    }
  `,
})
export class PlanFromListComponent {
  private readonly library = inject(SessionHomeService);
  private readonly records = inject(PlanRecordService);
  private readonly router = inject(Router);
  private readonly service = inject(PlansService);
  private readonly toasts = inject(ToastService);

  readonly params = input.required<PlansParams>();
  private readonly fileName = computed(() => this.params().sessionFileName ?? '');

  protected readonly moreProps = { inPlans: true };
  private readonly list = toSignal(this.service.getSessionArray(), { requireSync: true });
  /** The plan in the address, loaded on its own. */
  private readonly loadedPlan = linkedSignal<string, PlanSummary | undefined>({
    source: this.fileName,
    computation: () => undefined,
  });
  /** Neither the list nor the plan itself could be loaded. */
  protected readonly hasFailed = signal(false);
  private readonly opened = linkedSignal<Wanted, Opened | undefined>({
    source: () => ({ params: this.params(), list: this.list(), loadedPlan: this.loadedPlan() }),
    computation: (wanted, before) => openAmong(wanted, before?.value, this.service.openPlanId),
  });
  /** Holds one viewer at most. Another list or order creates a new one. */
  protected readonly views = computed(() => [this.opened()].filter((one) => !!one));
  private readonly viewer = viewChild(VirtualContentSwiperComponent);

  constructor() {
    effect(() => {
      const opened = this.opened();
      if (opened) untracked(() => this.follow(opened));
    });
    effect(() => {
      const file = this.fileName();
      untracked(() => void this.lookUp(file));
    });
  }

  private follow({ content, index }: Opened): void {
    const plans = content.map((item) => item.content!);
    this.service.setViewed(plans, index);
    // When the order has changed, the old viewer is about to be removed; its indexes no longer
    // match.
    const viewer = this.viewer();
    if (viewer?.content() === content) viewer.show(index);
  }

  /**
   * Loads a plan that may be missing from the list, because of a search or because it was removed
   * from the library.
   */
  protected async lookUp(file = this.fileName()): Promise<void> {
    this.hasFailed.set(false);
    const path = `/${this.params().sportFolder}/sessionPlans/${file}`;
    const listed = await this.library.getPlanFromFileName(path).catch(() => undefined);
    const id = planIdIn(file);
    const plan = listed ?? (id ? await this.records.find(id) : 'gone');
    if (file !== this.fileName()) return;
    if (plan !== 'gone') this.loadedPlan.set(plan);
    // The user may have gone to another section meanwhile, and stays there.
    if (plan !== 'gone' || !this.router.url.startsWith('/app/plans/')) {
      this.hasFailed.set(!plan || plan === 'gone');
      return;
    }
    void this.toasts.presentToast('This plan is not here any more');
    await this.router.navigateByUrl('/app/plans');
  }
}
