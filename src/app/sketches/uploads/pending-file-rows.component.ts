/*
 * Draws a card for each file of a list that the parent passes as an observable. The list becomes a
 * signal, and the template also reads the signals inside each file, so progress and errors show up
 * without a new list. The copying and preparing bars show while their step's signal is 0, whereas
 * the upload bar follows the share of bytes sent.
 */
import { Component, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { type Observable, of, switchMap } from 'rxjs';
import { IconComponent } from '../../ui/icon/icon.component';
import type { UploadFile } from './upload-file';

/** Cards of the picked files, with their preview, progress and errors. */
@Component({
  selector: 'app-pending-file-rows',
  imports: [IconComponent, IonProgressBar],
  template: `
    @for (file of files(); track file.uuid) {
      @if (!showWorking() || isTravelling(file)) {
        <article class="card" [style.--share.%]="divWidth()">
          <div class="picture">
            @if (file.mimeType.includes('video')) {
              <video controls playsinline preload="metadata" [attr.src]="file.preview()"></video>
            } @else if (file.mimeType.includes('image') && file.preview()) {
              <img alt="" loading="lazy" [src]="file.preview()" (error)="file.showIcon()" />
            } @else if (file.fallBackIcon(); as icon) {
              <app-icon [name]="icon" />
            }
          </div>
          <div class="about">
            @if (file.lastError()) {
              <p class="problem">{{ file.lastError() }}</p>
            }
            <p class="few-lines name">{{ file.name }}</p>
            @if (!file.blobbing()) {
              <ion-progress-bar type="indeterminate" color="secondary" aria-label="Copying" />
            }
            @if (!file.csTranscode()) {
              <ion-progress-bar type="indeterminate" color="dark" aria-label="Preparing" />
            }
            @if (isTravelling(file)) {
              <ion-progress-bar
                color="primary"
                aria-label="Uploading"
                [value]="file.netWorkProgress()"
              />
            }
          </div>
        </article>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);

      /* Makes up for the gap that is part of each card's width. */
      margin-right: calc(-1 * var(--space-2));
    }

    article {
      width: calc(var(--share) - var(--space-2));
    }

    .picture {
      display: grid;
      height: 100px;
      background: var(--shape-light);
      color: var(--ink-quiet);
      place-items: center;

      app-icon {
        width: 40px;
        height: 40px;
      }
    }

    video,
    img {
      width: 100%;
      height: 100px;
      object-fit: contain;
    }

    .about {
      display: flex;
      flex-direction: column;
      gap: var(--space-2);
      padding: var(--space-2) var(--space-3) var(--space-3);
    }

    .name {
      font-size: var(--text-s);
      overflow-wrap: anywhere;
    }

    .problem {
      color: var(--bad);
      font-size: var(--text-s);
    }
  `,
})
export class PendingFileRowsComponent {
  readonly pendingFiles = input<Observable<UploadFile[] | undefined>>();
  /** Whether to show only files that are being sent. */
  readonly showWorking = input(false);
  /** Maximum width of a card, in per cent of the row. */
  readonly divWidth = input(100);

  /**
   * Switching drops the former observable when the parent passes another, so its later lists can't
   * overwrite the new ones. A missing input becomes a list of undefined, which clears the cards.
   */
  protected readonly files = toSignal(
    toObservable(this.pendingFiles).pipe(switchMap((files) => files ?? of(undefined))),
  );

  /**
   * Both limits are excluded: 3 of 12 MB sent gives 0.25 and counts, but 0 and 1 don't. With
   * showWorking, a card therefore appears at the first reported progress and goes once all bytes
   * are sent, even if the storage has not answered yet. A new try resets the value to 0, which
   * hides the card until progress is reported again.
   */
  protected isTravelling(file: UploadFile): boolean {
    return file.netWorkProgress() > 0 && file.netWorkProgress() < 1;
  }
}
