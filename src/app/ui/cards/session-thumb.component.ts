import {
  Component,
  computed,
  effect,
  inject,
  inputBinding,
  input,
  linkedSignal,
  outputBinding,
  output,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../icon/icon.component';
import { PAGE_PREVIEW } from '../page-preview';
import {
  hasDirectory,
  type PicturedPlan,
  planPicture,
  planPictureInPlaceOf,
} from '../plan-picture';
import { PictureComponent } from './picture.component';

/** The first page of a session plan, or what a document kept among the plans looks like. */
@Component({
  selector: 'app-session-thumb',
  imports: [IconComponent, PictureComponent],
  template: `
    @let picture = shown();
    @if (picture && 'icon' in picture) {
      <app-icon [name]="picture.icon === 'file-pdf' ? 'fal-file-pdf' : 'fal-file-word'" />
    } @else {
      <app-picture icon="fas-plans" [address]="picture?.address" (failed)="loadOther($event)" />
    }
    <ng-container #preview />
  `,
  styles: `
    :host {
      --picture-place: top;

      position: relative;
      display: flex;
      overflow: hidden;
      align-items: center;
      justify-content: center;
      aspect-ratio: 210 / 297;
      background: var(--card);
    }

    app-icon {
      color: var(--action);
      filter: drop-shadow(0 1px 1px rgb(0 0 0 / 20%));
      font-size: 80px;
    }
  `,
})
export class SessionThumbComponent {
  readonly session = input<PicturedPlan | null>();
  /** "a" is the largest, "d" the smallest. */
  readonly size = input<string>();
  readonly fromFolders = input(false);
  /** Makes the picture of a plan that has none; in a browser only. */
  readonly createIfEmpty = input(false);
  /** Makes a new picture now. */
  readonly doNewThumbnail = input(false);
  /** A new picture was made and stored. */
  readonly newThumbnail = output<void>();

  private readonly settings = inject(SETTINGS);
  private readonly pagePreview = inject(PAGE_PREVIEW, { optional: true });
  private readonly place = viewChild.required('preview', { read: ViewContainerRef });
  private readonly options = computed(() => ({
    ...this.settings,
    size: this.size(),
    fromFolders: this.fromFolders(),
  }));

  protected readonly shown = linkedSignal(() => {
    const session = this.session();
    return session ? planPicture(session, this.options()) : undefined;
  });

  constructor() {
    effect(() => {
      const session = this.session();
      if (!session) return;
      // A plan that the server does not know yet is only drawn in small.
      const canMake = !isNativeApp() || !(Number(session.sessionEntityId) > 0);
      const isEmpty = this.createIfEmpty() && !hasDirectory(session) && canMake;
      if (isEmpty || this.doNewThumbnail()) void this.generateThumbnail(session);
    });
  }

  protected loadOther(failed: string): void {
    const session = this.session();
    if (session) this.shown.set(planPictureInPlaceOf(failed, session, this.options()));
  }

  private async generateThumbnail(session: PicturedPlan): Promise<void> {
    const preview = await this.pagePreview?.();
    if (!preview) return;
    const place = this.place();
    place.clear();
    place.createComponent(preview, {
      bindings: [
        inputBinding('sessionEntityId', () => session.sessionEntityId),
        inputBinding('sessionData', () => (session.sections ? session : undefined)),
        inputBinding('generateThumbnail', () => true),
        inputBinding('inline', () => true),
        outputBinding('newThumbnail', () => {
          place.clear();
          this.newThumbnail.emit();
        }),
      ],
    });
  }
}
