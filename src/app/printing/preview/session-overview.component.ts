import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  ElementRef,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { ApiService } from '../../core/api.service';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { ThumbnailService } from '../../core/thumbnail.service';
import { sleep } from '../../core/timing';
import { ToastService } from '../../core/toast.service';
import { diagramPicture } from '../../plan/diagram-picture';
import { layoutPlan, type PlanPage } from '../../plan/layout/page-layout';
import type { RenderObject } from '../../plan/layout/render-object';
import type { SessionEntityBean } from '../../plan/session-plan';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../ui/page-message.component';
import { ZoomAreaComponent } from '../../ui/zoom-area.component';
import { PlanPdfService } from '../print-pdf/plan-pdf.service';
import { PracticeRowComponent } from './practice-row.component';
import { pagesOf, type PreviewPage } from './preview-pages';
import { SectionHeaderComponent } from './section-header.component';
import { SessionHeaderComponent } from './session-header.component';

/** Time in ms for pictures to load before the page is captured. */
const PICTURE_DELAY_MS = 1000;

/** Shows a plan as printed pages, or creates the picture of its first page. */
@Component({
  selector: 'app-session-overview',
  imports: [
    IconComponent,
    IonSpinner,
    NgTemplateOutlet,
    PageMessageComponent,
    PracticeRowComponent,
    SectionHeaderComponent,
    SessionHeaderComponent,
    ZoomAreaComponent,
  ],
  templateUrl: './session-overview.component.html',
  styleUrls: ['../making-card.scss', './session-overview.component.scss'],
  host: {
    '[attr.role]': "inModal() || inline() ? null : 'main'",
    '[class.as-picture]': 'generateThumbnail() && inline()',
  },
})
export class SessionOverviewComponent implements OnInit, ViewDidEnter {
  readonly sessionEntityId = input(-1);
  readonly sessionData = input<SessionEntityBean>();
  /** Whether this is part of another view. `ionViewDidEnter` is not called then. */
  readonly inline = input(false);
  readonly inModal = input(false);
  readonly generateThumbnail = input(false);
  readonly canEdit = input(false);
  /** Emits whether the server has stored a new picture. */
  readonly newThumbnail = output<boolean>();

  private readonly api = inject(ApiService);
  private readonly settings = inject(SETTINGS);
  private readonly thumbnails = inject(ThumbnailService);
  private readonly toasts = inject(ToastService);
  private readonly leave = injectClose<'print' | 'editPlan' | 'stored'>();
  private readonly nav = inject(NavController);
  private readonly plans = inject(PlanPdfService);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly mayEdit = computed(() => this.canEdit() && innerWidth >= 768);
  protected readonly page = signal<PlanPage | undefined>(undefined);
  /** Blocks that are rendered out of sight to measure their heights. */
  protected readonly blocks = signal<RenderObject[]>([]);
  protected readonly pages = signal<PreviewPage[]>([]);
  protected readonly isFailed = signal(false);
  protected readonly isBusy = signal(true);
  /** Scale at which the first page is shown in place of the plan's picture; 0 if it isn't. */
  protected readonly firstPageScale = signal(0);
  protected readonly zoom = viewChild(ZoomAreaComponent);
  protected readonly initialScale = scaleFor;
  private heights: number[] = [];
  private plan: SessionEntityBean | undefined;

  ngOnInit(): void {
    if (this.inline()) void this.start();
  }

  ionViewDidEnter(): void {
    void this.start();
  }

  protected async start(): Promise<void> {
    this.isFailed.set(false);
    this.isBusy.set(true);
    this.pages.set([]);
    this.blocks.set([]);
    this.plan = await this.findPlan();
    if (!this.plan) return this.giveUp();
    // Load the font first, because another one would change the heights.
    const fonts = [400, 700].map((weight) => document.fonts?.load(`${weight} 10px Lato`));
    await Promise.allSettled(fonts);
    const page = layoutPlan(this.plan, (entry) =>
      diagramPicture(entry, this.settings, (drill) => this.thumbnails.buildImageUrl(drill)),
    );
    this.heights = [];
    this.page.set(page);
    this.blocks.set(blocksOf(page));
    if (!this.blocks().length) this.showPages();
  }

  /** Returns the given record if it is complete; otherwise loads the whole plan. */
  private async findPlan(): Promise<SessionEntityBean | undefined> {
    const given = this.sessionData();
    if (given && this.isUnknown(given)) return given;
    // A clipboard's rows have no columns before it is opened as a plan.
    if (given?.template && given.sections?.[0]?.practices?.[0]?.columns) return given;
    const named = [this.sessionEntityId(), given?.sessionEntityId ?? -1].find((id) => id > 0);
    const id = named ?? (given ? this.settings.samplePlan : -1);
    return id > 0 ? this.plans.loadPlan(id).catch(() => undefined) : undefined;
  }

  private async giveUp(): Promise<void> {
    this.isBusy.set(false);
    this.isFailed.set(true);
    if (this.inline()) return this.newThumbnail.emit(false);
    if (!this.generateThumbnail()) void this.toasts.presentToast('Error loading data');
    await this.leave();
  }

  protected measured(index: number, height: number): void {
    this.heights[index] = height;
    if (Object.keys(this.heights).length === this.blocks().length) this.showPages();
  }

  private showPages(): void {
    const blocks = this.blocks().map((content, index) => ({
      content,
      height: this.heights[index],
    }));
    const { height = 0 } = this.page()?.innerPage ?? {};
    this.pages.set(pagesOf(blocks, height, this.generateThumbnail()));
    this.blocks.set([]);
    if (this.plan && this.isUnknown(this.plan)) {
      this.firstPageScale.set(this.element.clientWidth / (this.page()?.outerPage.width ?? 1));
    } else if (this.generateThumbnail()) {
      void this.storePicture();
      return;
    }
    this.isBusy.set(false);
  }

  /** Whether the plan has not been saved yet, so that the server can't store a picture for it. */
  private isUnknown({ sessionEntityId }: SessionEntityBean): boolean {
    return this.generateThumbnail() && this.inline() && !(sessionEntityId > 0);
  }

  private async storePicture(): Promise<void> {
    const isStored = await this.makePicture().catch((error) => {
      console.log('no picture of the plan', error);
      return false;
    });
    this.isBusy.set(false);
    this.newThumbnail.emit(isStored);
    if (!this.inline()) await this.leave(isStored ? 'stored' : undefined);
  }

  private async makePicture(): Promise<boolean> {
    await sleep(PICTURE_DELAY_MS);
    const page = this.element.querySelector<HTMLElement>('#printable-area');
    const size = this.page()?.outerPage;
    if (!page || !size || !this.plan) return false;
    const { pictureOf } = await import('./thumbnail');
    const body = {
      seId: this.plan.sessionEntityId,
      imageData: await pictureOf(page, size, this.settings),
      lambdaMethod: 'feb23',
    };
    const request = this.api.postKvText('drills/Session/CreateThumbnails.do', {}, { body });
    return sendAndConfirm(request);
  }

  /** Closes the dialog, or leaves the page if there is no dialog. */
  protected async close(result?: 'print' | 'editPlan'): Promise<void> {
    if (this.inModal()) await this.leave(result);
    else await this.nav.navigateRoot('/');
  }
}

/** Half the page's size, or less if the screen is too narrow. */
const scaleFor = (pageWidth: number): number => Math.min(0.5, (innerWidth - 16) / pageWidth);

/**
 * Returns the blocks in the order of the page. The evaluation is left out, because it is filled in
 * after the session.
 */
function blocksOf({ header, sections, footer }: PlanPage): RenderObject[] {
  return [
    ...(header ? [header] : []),
    ...sections.flatMap((section) => [section.header, ...section.practiceRows]),
    ...(footer ? [footer] : []),
  ];
}
