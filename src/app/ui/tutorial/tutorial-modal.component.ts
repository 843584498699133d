import {
  Component,
  computed,
  inject,
  input,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SETTINGS } from '../../core/settings';
import { CarouselComponent } from '../carousel/carousel.component';
import { FabService } from '../fab.service';
import { IconComponent } from '../icon/icon.component';
import { injectClose } from '../modal/own-overlay';

export interface Tutorial {
  /** Name of the explained feature; also the CSS class of its pictures. */
  tagName: string;
  slides: TutorialSlide[];
}

export interface TutorialSlide {
  /** Name of the picture's file without platform and extension; may be empty. */
  imageRef: string;
  /** The slide's texts are "onboarding.<langRef>.heading" and ".text". */
  langRef: string;
}

/**
 * Explains a feature on a few slides. The caller decides when to show it, and gives the dialog the
 * CSS class "tutModal", or "tutModalMobile" on a phone.
 */
@Component({
  selector: 'app-tutorial-modal',
  imports: [CarouselComponent, IconComponent, TranslatePipe],
  templateUrl: './tutorial-modal.component.html',
  styleUrl: './tutorial-modal.component.scss',
  host: { '(document:keydown.escape)': 'close()' },
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class TutorialModalComponent {
  readonly tutorial = input.required<Tutorial>();
  readonly platform = input<'Desktop' | 'Mobile' | ''>('');

  protected readonly close = injectClose();
  private readonly fab = inject(FabService);
  private readonly pictures = `${inject(SETTINGS).publicSite}/kv2020/tutorials/`;
  protected readonly carousel = viewChild(CarouselComponent);

  /** The slides are drawn when the dialog has opened and has its final size. */
  protected readonly inView = signal(false);
  protected readonly isStart = computed(() => this.carousel()?.isBeginning() ?? true);
  protected readonly isEnd = computed(() => this.carousel()?.isEnd() ?? false);
  protected readonly hasOne = computed(() => this.tutorial().slides.length === 1);

  ionViewWillEnter(): void {
    this.fab.fabMessages.next('closeIfOpen');
  }

  ionViewDidEnter(): void {
    this.inView.set(true);
  }

  protected pictureOf({ imageRef }: TutorialSlide): string | undefined {
    const platform = this.platform();
    return imageRef && platform ? `${this.pictures}${imageRef}${platform}.png` : undefined;
  }
}
