/*
 * Presents a short tutorial as a carousel with Back, Next and Finish buttons. The slides are built
 * once as translation keys and picture paths, and the template translates them. Nothing but the
 * close button is rendered until Ionic reports that the dialog has entered; then the carousel is
 * created and found by the view query. The footer reads its position from the carousel and calls
 * it to move.
 */
import { Component, computed, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { CarouselComponent } from '../../ui/carousel/carousel.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

/**
 * Each pair holds the last parts of the title and text keys, and the picture follows from the
 * position. The first pair gives my-team-1.svg with "newsfeed.myteam.tutorial.add" and
 * "newsfeed.myteam.tutorial.invite". Reordering the pairs therefore also changes which picture
 * belongs to which text.
 */
const SLIDES = [
  ['add', 'invite'],
  ['communicate', 'createList'],
  ['follow', 'keepUpWith'],
  ['seeActivity', 'activityFeed'],
  ['manage', 'manageText'],
].map(([title, text], index) => ({
  picture: `./assets/gfx/my-team/my-team-${index + 1}.svg`,
  title: `newsfeed.myteam.tutorial.${title}`,
  text: `newsfeed.myteam.tutorial.${text}`,
}));

/** Explains My Team in five slides. */
@Component({
  selector: 'app-team-tutorial',
  imports: [CarouselComponent, IconComponent, IonButton, TranslatePipe],
  template: `
    <button type="button" class="bare-button close" aria-label="Close" (click)="close()">
      <app-icon name="far-times" />
    </button>
    @if (ready()) {
      <app-carousel pagination="bullets" [items]="teamSlides">
        <ng-template let-slide>
          <img [src]="slide.picture" alt="" />
          <h2>{{ slide.title | translate }}</h2>
          <p>{{ slide.text | translate }}</p>
        </ng-template>
      </app-carousel>
      <footer>
        @if (!isBeginning()) {
          <ion-button fill="outline" (click)="carousel()?.prev()">
            {{ 'newsfeed.myteam.tutorial.back' | translate }}
          </ion-button>
        }
        @if (isEnd()) {
          <ion-button (click)="close()">
            {{ 'newsfeed.myteam.tutorial.finish' | translate }}
          </ion-button>
        } @else {
          <ion-button (click)="carousel()?.next()">
            {{ 'newsfeed.myteam.tutorial.next' | translate }}
          </ion-button>
        }
      </footer>
    }
  `,
  styles: `
    :host {
      padding: var(--target) 0 var(--space-4);
      text-align: center;
    }

    .close {
      position: absolute;
      top: 0;
      right: 0;
    }

    app-carousel {
      min-height: 0;
      flex: 1;
    }

    img {
      height: 200px;
      max-width: 80%;
      margin: 0 auto var(--space-4);
    }

    h2,
    p {
      padding: 0 var(--space-6);
    }

    footer {
      display: flex;
      padding: 0 var(--space-4);
      gap: var(--space-2);
    }

    ion-button {
      flex: 1;
    }

    ::ng-deep ion-modal.team-modal {
      --width: min(340px, 100% - 20px);
      --height: min(496px, 100% - 20px);
      --border-radius: 6px;
      --background: var(--card);
    }
  `,
})
export class TeamTutorialComponent {
  protected readonly close = injectClose();
  protected readonly teamSlides = SLIDES;
  protected readonly ready = signal(false);
  protected readonly carousel = viewChild(CarouselComponent);
  /**
   * Without a carousel the dialog counts as being at its beginning and not at its end, so Back
   * stays hidden and Next is shown rather than Finish.
   */
  protected readonly isBeginning = computed(() => this.carousel()?.isBeginning() ?? true);
  protected readonly isEnd = computed(() => this.carousel()?.isEnd() ?? false);

  /** Creates the slides when the dialog has its final size. */
  ionViewDidEnter(): void {
    this.ready.set(true);
  }
}
