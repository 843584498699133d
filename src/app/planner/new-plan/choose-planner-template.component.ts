/*
 * Loads the templates that fit the user's sport, takes a title, and closes the dialog with both
 * once a template is chosen. The inputs drive the request, and its reply is filtered and ordered
 * by offeredTemplates before it is shown. Closing without a choice returns no value, which the
 * opening service treats as cancelled.
 */
import { Component, ElementRef, inject, input, resource, signal, viewChild } from '@angular/core';
import { AnimationController } from '@ionic/angular/animation-controller';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { readLenient } from '../../core/lenient-reader';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../ui/page-message.component';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { type OfferedTemplate, offeredTemplates } from './offered-templates';
import { stayUntilCovered } from './stay-until-covered';

/** Title and template of a new plan. */
export interface NewPlanChoice {
  template: OfferedTemplate;
  title: string;
}

/** Asks for the title and template of a new plan. */
@Component({
  selector: 'app-choose-planner-template',
  imports: [IconComponent, PageMessageComponent, SafePipe],
  templateUrl: './choose-planner-template.component.html',
  styleUrl: './choose-planner-template.component.scss',
})
export class ChoosePlannerTemplateComponent {
  readonly currentSport = input<Sport>({});
  readonly isFenk = input(false);

  private readonly animations = inject(AnimationController);
  private readonly api = inject(ApiService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly close = injectClose<NewPlanChoice>();
  protected readonly pictures = `${inject(SETTINGS).mainServer}/drills/i/v5/`;
  protected readonly title = signal('');
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  /**
   * Reads both inputs as signals, so a change of sport or organisation loads the list again.
   */
  protected readonly templates = resource({
    params: () => ({ sport: this.currentSport().subscriptionSportName, isFenk: this.isFenk() }),
    loader: async ({ params: { sport, isFenk } }) => {
      const query = { sportName: sport ?? '' };
      const request = this.api.getKvText('/drills/i/v5/layout/templates.jsp', query, { ttl: 100 });
      const listed = readLenient(await firstValueFrom(request));
      // The lenient reader may return something other than a list. Throwing puts the resource into
      // its error state, with a clear message, before offeredTemplates calls map on it.
      if (!Array.isArray(listed)) throw new Error('The list of templates is not readable');
      return offeredTemplates(listed, sport, isFenk);
    },
  });

  ionViewDidEnter(): void {
    // On a phone, the keyboard would cover the templates.
    if (matchMedia('(pointer: fine)').matches) this.field().nativeElement.focus();
  }

  /**
   * The leave animation must be replaced before closing, since Ionic uses it during the dismissal.
   * It holds this dialog until the next one has opened, or for 3000 ms at most, then fades it.
   * Closing by other means keeps the usual animation. The title is passed on as typed and may be
   * empty.
   */
  protected choose(template: OfferedTemplate): void {
    const dialog = this.host.closest('ion-modal');
    if (dialog) dialog.leaveAnimation = stayUntilCovered(this.animations);
    const choice: NewPlanChoice = { template, title: this.title() };
    void this.close(choice);
  }
}
