/*
 * Shows the staff menu and closes it with the chosen action, which the opener receives as its
 * result. Two rows are dealt with here instead: one shows the plan's id, the other uploads a
 * picture. The upload closes the menu only once the server has confirmed it, so whoever receives
 * 'newThumb' can rely on the picture being stored.
 */
import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../../core/alert.service';
import { ApiService } from '../../../core/api.service';
import type { IconName } from '../../../ui/icon/icon-name';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectClose } from '../../../ui/modal/own-overlay';
import type { PlanSummary } from '../../published-plan';
import { pagePicture } from './page-picture';

export type StaffAction =
  | 'view'
  | 'republish'
  | 'regenerateThumb'
  | 'clearCloudFront'
  | 'editSummary'
  | 'preview'
  | 'newThumb';

interface Row {
  /**
   * 'id' is kept out of StaffAction because it is handled inside the menu and never reaches the
   * opener.
   */
  action: StaffAction | 'id';
  text: string;
  icon: IconName;
  /** Whether the tool is only for library plans. */
  isForPublished?: boolean;
}

/**
 * Shown in this order. The template tracks rows by action, so each action may occur only once.
 */
const ROWS: Row[] = [
  { action: 'view', text: 'View Session', icon: 'fas-book-reader' },
  { action: 'republish', text: 'Republish PDF', icon: 'fal-file-pdf', isForPublished: true },
  {
    action: 'regenerateThumb',
    text: 'Regenerate Thumb',
    icon: 'far-sync-alt',
    isForPublished: true,
  },
  {
    action: 'clearCloudFront',
    text: 'Clear Cloudfront Cache',
    icon: 'fal-ban',
    isForPublished: true,
  },
  { action: 'id', text: 'Get Session Id', icon: 'fas-key', isForPublished: true },
  { action: 'editSummary', text: 'Edit Summary', icon: 'far-edit', isForPublished: true },
  { action: 'preview', text: 'A4 Preview', icon: 'far-layer-group' },
  { action: 'newThumb', text: 'New Thumb (png)', icon: 'far-image' },
];

/**
 * The menu of staff tools for a plan. Closes with the chosen action, which the plan's page then
 * runs.
 */
@Component({
  selector: 'app-session-admin-options',
  imports: [IconComponent, IonSpinner],
  template: `
    <h3>Admin Only</h3>
    @for (row of rows(); track row.action) {
      <button type="button" [disabled]="thumbLoading()" (click)="go($event, row.action)">
        @if (row.action === 'newThumb' && thumbLoading()) {
          <ion-spinner aria-label="Uploading" />
        } @else {
          <app-icon [name]="row.icon" />
        }
        {{ row.text }}
      </button>
    }
    <input #file type="file" accept="image/png" hidden (change)="processFiles(file)" />
    <p role="alert">{{ errorMessage() }}</p>
  `,
  styleUrl: '../../../ui/menu-list.scss',
  styles: `
    h3 {
      border: 0;
    }

    p {
      padding: 0 var(--space-4);
      color: var(--bad);
      font-size: var(--text-xs);
    }
  `,
})
export class SessionAdminOptionsComponent {
  readonly session = input.required<PlanSummary>();

  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly file = viewChild.required<ElementRef<HTMLInputElement>>('file');
  private readonly close = injectClose<StaffAction>();
  protected readonly thumbLoading = signal(false);
  protected readonly errorMessage = signal('');
  /**
   * A plan without a publishedSessionUrl keeps three of the eight rows: 'view', 'preview' and
   * 'newThumb'.
   */
  protected readonly rows = computed(() =>
    ROWS.filter((row) => !row.isForPublished || this.session().publishedSessionUrl),
  );

  protected go(event: Event, action: Row['action']): void {
    event.stopPropagation();
    // This only opens the file chooser; the work goes on in processFiles when the hidden field
    // reports a change.
    if (action === 'newThumb') this.file().nativeElement.click();
    else if (action === 'id') this.showId();
    else this.close(action);
  }

  /** Shows the plan's id in a field, so that it can be copied. */
  private showId(): void {
    void this.alerts.open({
      message: 'sessionEntityId',
      inputs: [{ name: 'id', value: this.session().sessionEntityId }],
      buttons: ['OK'],
    });
  }

  protected async processFiles(chooser: HTMLInputElement): Promise<void> {
    // Has to be read before the reset below, which also empties the field's list of files.
    const file = chooser.files?.[0];
    // Reset the field, so that the same file can be chosen again.
    chooser.value = '';
    if (!file || this.thumbLoading()) return;
    this.thumbLoading.set(true);
    this.errorMessage.set('');
    // A picture that can't be decoded and a failed request both count as not stored. Because the
    // rejection is caught here, the next line always runs and the buttons become usable again.
    const isStored = await this.upload(file).catch(() => false);
    this.thumbLoading.set(false);
    // After a failure the menu stays open with the message, so another file can be chosen at once.
    // The message is cleared when the next upload starts.
    if (isStored) this.close('newThumb');
    else this.errorMessage.set('The picture was not stored. Please try again.');
  }

  /**
   * The picture is converted while the body is built, so a file that can't be read rejects before
   * any request is made.
   */
  private async upload(file: File): Promise<boolean> {
    const body = {
      seId: this.session().sessionEntityId,
      addPaperStack: false,
      lambdaMethod: 'feb23',
      imageData: await pagePicture(file),
    };
    const request = this.api.postKvText('/drills/Session/CreateThumbnails.do', {}, { body });
    // The answer is text, and the match is case-sensitive. A request that completes without an
    // answer makes firstValueFrom reject, which the caller turns into false.
    return (await firstValueFrom(request)).includes('success');
  }
}
