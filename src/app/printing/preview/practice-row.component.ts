import { Component, inject, input, signal } from '@angular/core';
import { SETTINGS, type Settings } from '../../core/settings';
import { diagramTitle } from '../../plan/diagram-picture';
import { TEXT_WIDTH } from '../../plan/layout/page-sizes';
import type { PracticeRowBlock } from '../../plan/layout/render-object';
import type { PdfPracticeNote } from '../../plan/layout-model';
import { noteStyleOf } from '../../plan/plan-styles';
import { IconComponent } from '../../ui/icon/icon.component';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { RenderedHeightDirective } from './rendered-height.directive';

/** One practice of a plan: its title, and columns of text and diagrams. */
@Component({
  selector: 'app-practice-row',
  imports: [IconComponent, SafePipe],
  hostDirectives: [{ directive: RenderedHeightDirective, outputs: ['renderedHeight'] }],
  templateUrl: './practice-row.component.html',
  styleUrl: './paper.scss',
})
export class PracticeRowComponent {
  readonly theObject = input.required<PracticeRowBlock>();
  readonly padding = input(5);
  /** Additional height below the row's text, in px. */
  readonly extraHeight = input(0);
  /**
   * Whether the page will become a picture. Scripts must then be able to read pictures from other
   * hosts.
   */
  readonly generateThumb = input(false);

  private readonly settings = inject(SETTINGS);
  protected readonly textWidth = TEXT_WIDTH;
  protected readonly styleOf = noteStyleOf;
  protected readonly titleOf = diagramTitle;

  /** Addresses of diagrams that did not load. */
  protected readonly failedPictures = signal<readonly string[]>([]);

  protected noteFailedPicture(image: string): void {
    this.failedPictures.update((failed) => [...failed, image]);
  }

  protected heightOf({ imagesHeight, pdfSessionPractices }: PdfPracticeNote): number {
    return imagesHeight + 4 * pdfSessionPractices.length + 10;
  }

  protected addressOf(image: string): string {
    return pictureAddress(image, this.generateThumb(), this.settings);
  }
}

type Hosts = Pick<Settings, 'mainServer' | 'mediaHost'>;

/**
 * Returns the address of a picture. Some pictures are on the main server, which also acts as a
 * proxy for video stills.
 */
export function pictureAddress(
  image: string,
  generateThumb: boolean,
  { mainServer, mediaHost }: Hosts,
): string {
  const isDiagram = image.includes(`${mediaHost}/viewer`) && image.includes('.png');
  const onMain = image.includes('.gif') || isDiagram;
  const address = onMain ? image.replace(mediaHost, mainServer) : image;
  return generateThumb && address.includes('0.jpg')
    ? `${mainServer}/drills/i/v5/imageProxy.jsp?url=${address}`
    : address;
}
