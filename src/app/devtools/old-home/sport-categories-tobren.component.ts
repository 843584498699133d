/*
 * Shows the categories of one sport in a dialog and opens a category's page on a click. The sport
 * comes in through the inputs, and the list is requested through SingleScreens once the view has
 * entered. Entries without a folder are shown as plain headings, because there is no page to open
 * for them. Placeholder rows fill the list as long as it is empty.
 */
import { Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { SportCategory } from '../../drills/drill';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { CapitalizeWordsPipe } from '../../ui/pipes/capitalize-words.pipe';
import { CleanNumbersFromTitlePipe } from '../../ui/pipes/clean-numbers-from-title.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { SingleScreens } from './single-screens.service';

/** Lists a sport's drill categories as the server returns them. */
@Component({
  selector: 'app-sport-categories-tobren',
  imports: [
    CapitalizeWordsPipe,
    CleanNumbersFromTitlePipe,
    CleanTextPipe,
    HeaderToolbarComponent,
    IconComponent,
    IonContent,
    TranslatePipe,
  ],
  template: `
    <app-header-toolbar [title]="'drill.title' | translate" />
    <ion-content>
      <div>
        <div class="pair">
          <button type="button" class="bare-button" aria-label="Back" (click)="close()">
            <app-icon name="far-arrow-left" />
          </button>
          <h1 [innerHTML]="sportName() | capitalizeWords"></h1>
        </div>
        <ul>
          @for (category of sportCategories(); track $index) {
            <li>
              @if (category.catFolder) {
                <button
                  type="button"
                  [innerHTML]="category.catTitle | cleanNumbersFromTitle | cleanText"
                  (click)="screens.openCategoryPage(category)"
                ></button>
              } @else {
                <p [innerHTML]="category.catTitle | cleanNumbersFromTitle | cleanText"></p>
              }
            </li>
          } @empty {
            @for (row of categoriesSkeleton; track row) {
              <li><div class="shape" style="width: 70%; height: 16px; margin: 14px"></div></li>
            }
          }
        </ul>
      </div>
    </ion-content>
  `,
  styleUrl: '../developer-page.scss',
})
export class SportCategoriesTobrenComponent {
  readonly sportCodeId = input<number>();
  readonly sportName = input('');

  protected readonly screens = inject(SingleScreens);
  protected readonly close = injectClose();
  protected readonly sportCategories = signal<SportCategory[]>([]);
  /**
   * The numbers only serve as track keys, so they must differ. Their count sets how many
   * placeholders appear.
   */
  protected readonly categoriesSkeleton = [1, 2, 3, 4];

  /**
   * Ionic calls this hook by its name after the opening transition, so the request doesn't compete
   * with the animation.
   */
  async ionViewDidEnter(): Promise<void> {
    // Without a sport code nothing is requested and the placeholders stay.
    if (!this.sportCodeId()) return;
    // A failed request gives an empty list, which looks the same as loading: the placeholders stay
    // and no message appears.
    const list = await this.screens.categories(this.sportName()).catch(() => []);
    this.sportCategories.set(list);
  }
}
