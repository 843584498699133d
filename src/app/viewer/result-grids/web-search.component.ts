import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import { TruncatePipe } from '../../ui/pipes/truncate.pipe';
import { CardGridComponent } from './card-grid.component';

/** A film of the web's large film site, as its card shows it. */
export interface WebCard {
  title?: string;
  thumb?: string;
}

@Component({
  selector: 'app-web-search',
  imports: [CardGridComponent, SanitiseTextPipe, TranslatePipe, TruncatePipe],
  template: `
    <app-card-grid
      [items]="youtubeResults()"
      [width]="width()"
      [approxItemHeight]="224"
      (opened)="openDrill.emit($event)"
    >
      <ng-template let-item>
        <article>
          <img [src]="item.thumb" alt="" loading="lazy" />
          <strong [innerHTML]="item.title | sanitiseText | truncate"></strong>
          <span class="view">{{ 'view' | translate }}</span>
        </article>
      </ng-template>
    </app-card-grid>
  `,
  styleUrl: './web-search.component.scss',
})
export class WebSearchComponent {
  readonly youtubeResults = input<readonly WebCard[] | null>();
  readonly width = input<number>();
  readonly openDrill = output<number>();
}
