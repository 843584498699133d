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
import { pictureBack } from '../../core/late-part';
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
  /** Counts the wishes for a new picture: each makes one. */
  readonly doNewThumbnail = input(0);
  /** A new picture was made and stored. */
  readonly newThumbnail = output<void>();

  private readonly settings = inject(SETTINGS);
  private readonly pagePreview = inject(PAGE_PREVIEW, { optional: true });
  private readonly hasLeft = inject(DestroyRef);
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

  /** The plan that lacks a picture which can be made. */
  private readonly wanted = computed(
    () => {
      const session = this.session();
      if (!session) return undefined;
      // A plan that the server does not know yet is only drawn in small.
      const canMake = !isNativeApp() || !isKnown(session);
      const isEmpty = this.createIfEmpty() && !hasDirectory(session) && canMake;
      return isEmpty ? session : undefined;
    },
    // Lists deliver a known plan again and again.
    { equal: (a, b) => a === b || (!!a && isKnown(a) && a.sessionEntityId === b?.sessionEntityId) },
  );

  constructor() {
    effect((onCleanup) => this.order(this.wanted(), onCleanup));
    effect((onCleanup) => {
      // What changes on the plan afterwards is no new wish.
      if (this.doNewThumbnail()) this.order(untracked(this.session), onCleanup);
    });
  }

  protected async loadOther(failed: string): Promise<void> {
    const session = this.session();
    if (!session) return;
    const other = planPictureInPlaceOf(failed, session, this.options());
    this.shown.set(other);
    // Its own picture takes the place of a general one again.
    const isWanted = () => this.session() === session && !this.hasLeft.destroyed;
    if (await pictureBack(failed, isWanted)) this.shown.set({ address: failed });
  }

  private order(
    session: PicturedPlan | null | undefined,
    onCleanup: EffectCleanupRegisterFn,
  ): void {
    if (!session) return;
    const leaving = new AbortController();
    onCleanup(() => leaving.abort());
    const make = () => this.makePicture(session, leaving.signal);
    untracked(() => void (isKnown(session) ? inTurn(make) : make()));
  }

  /** Resolves once it is made, or not wanted any more. */
  private async makePicture(session: PicturedPlan, leaving: AbortSignal): Promise<void> {
    const preview = await this.pagePreview?.();
    if (!preview || leaving.aborted) return;
    const place = this.place();
    place.clear();
    await new Promise<void>((finish) => {
      leaving.addEventListener('abort', () => {
        place.clear();
        finish();
      });
      place.createComponent(preview, {
        bindings: [
          inputBinding('sessionEntityId', () => session.sessionEntityId),
          inputBinding('sessionData', () => (session.sections ? session : undefined)),
          inputBinding('generateThumbnail', () => true),
          inputBinding('inline', () => true),
          outputBinding<boolean>('newThumbnail', (isMade) => {
            place.clear();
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

/** Drawing a page takes all of the processor for a moment: one at a time, however many a list lacks. */
function inTurn(make: () => Promise<void>): void {
  last = last.then(make).catch(() => undefined);
}
