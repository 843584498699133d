import {
  Component,
  computed,
  DestroyRef,
  effect,
  type EffectCleanupRegisterFn,
  inject,
  inputBinding,
  input,
  linkedSignal,
  outputBinding,
  output,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import { pictureBack } from '../../core/load-when-wanted';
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

/** Picture of a plan's first page, or of a document that is stored as a plan. */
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
      --picture-fit: cover;
      --picture-ground: var(--card);
      --picture-place: top;

      position: relative;
      display: flex;
      overflow: hidden;
      align-items: center;
      justify-content: center;
      aspect-ratio: 300 / 205;
      background: var(--card);
    }

    app-icon {
      color: var(--action);
      filter: drop-shadow(0 1px 1px rgb(0 0 0 / 20%));
      width: min(80px, 55%);
      height: auto;
    }
  `,
})
export class SessionThumbComponent {
  readonly session = input<PicturedPlan | null>();
  /** Size of the picture, from "a" (largest) to "d". */
  readonly size = input<string>();
  readonly fromFolders = input(false);
  /**
   * Makes a picture if the plan has none. Phones only show a small preview, and only of plans that
   * are not on the server yet.
   */
  readonly createIfEmpty = input(false);
  /** Increase this number to have a new picture made. */
  readonly doNewThumbnail = input(0);
  /** Emits when a new picture was made and stored. */
  readonly newThumbnail = output<void>();

  private readonly settings = inject(SETTINGS);
  private readonly pagePreview = inject(PAGE_PREVIEW, { optional: true });
  private readonly hasLeft = inject(DestroyRef);
  private readonly container = viewChild.required('preview', { read: ViewContainerRef });
  private readonly options = computed(() => ({
    ...this.settings,
    size: this.size(),
    fromFolders: this.fromFolders(),
  }));

  protected readonly shown = linkedSignal(() => {
    const session = this.session();
    return session ? planPicture(session, this.options()) : undefined;
  });

  /** The plan, if it needs a picture and one can be made. */
  private readonly wanted = computed(
    () => {
      const session = this.session();
      if (!session) return undefined;
      const canMake = !isNativeApp() || !isKnown(session);
      const isEmpty = this.createIfEmpty() && !hasDirectory(session) && canMake;
      return isEmpty ? session : undefined;
    },
    // Lists send the same plan again as a new object, so compare ids.
    { equal: (a, b) => a === b || (!!a && isKnown(a) && a.sessionEntityId === b?.sessionEntityId) },
  );

  constructor() {
    effect((onCleanup) => this.requestPicture(this.wanted(), onCleanup));
    effect((onCleanup) => {
      // `untracked`, so that later changes of the plan don't make another picture.
      if (this.doNewThumbnail()) this.requestPicture(untracked(this.session), onCleanup);
    });
  }

  protected async loadOther(failed: string): Promise<void> {
    const session = this.session();
    if (!session) return;
    const other = planPictureInPlaceOf(failed, session, this.options());
    this.shown.set(other);
    // Show the plan's own picture again once it loads.
    const isWanted = () => this.session() === session && !this.hasLeft.destroyed;
    if (await pictureBack(failed, isWanted)) this.shown.set({ address: failed });
  }

  private requestPicture(
    session: PicturedPlan | null | undefined,
    onCleanup: EffectCleanupRegisterFn,
  ): void {
    if (!session) return;
    const leaving = new AbortController();
    onCleanup(() => leaving.abort());
    const make = () => this.makePicture(session, leaving.signal);
    untracked(() => void (isKnown(session) ? enqueue(make) : make()));
  }

  /** Resolves when the picture is made, or no longer needed. */
  private async makePicture(session: PicturedPlan, leaving: AbortSignal): Promise<void> {
    const preview = await this.pagePreview?.();
    if (!preview || leaving.aborted) return;
    const container = this.container();
    container.clear();
    await new Promise<void>((finish) => {
      leaving.addEventListener('abort', () => {
        container.clear();
        finish();
      });
      container.createComponent(preview, {
        bindings: [
          inputBinding('sessionEntityId', () => session.sessionEntityId),
          inputBinding('sessionData', () => (session.sections ? session : undefined)),
          inputBinding('generateThumbnail', () => true),
          inputBinding('inline', () => true),
          outputBinding<boolean>('newThumbnail', (isMade) => {
            container.clear();
            finish();
            if (isMade) this.newThumbnail.emit();
          }),
        ],
      });
    });
  }
}

const isKnown = ({ sessionEntityId }: PicturedPlan): boolean => Number(sessionEntityId) > 0;

let last: Promise<void> = Promise.resolve();

/** Makes one picture after the other, because drawing a page keeps the processor busy. */
function enqueue(make: () => Promise<void>): void {
  last = last.then(make).catch(() => undefined);
}
