import { Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { injectSport } from '../../account/signed-in';
import { hasNoDrills } from '../../core/sports/sport-definition';
import { ContentService } from '../content.service';
import { HeaderToolbarComponent } from '../header/header-toolbar.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';

/** Stands where a section is still to come; its name comes from the route or, in a modal, as input. */
@Component({
  selector: 'app-section-placeholder',
  imports: [HeaderToolbarComponent, IconComponent, IonContent, PageMessageComponent],
  template: `
    @if (!section()) {
      <app-header-toolbar />
    }
    <ion-content>
      <app-page-message
        [heading]="'Still to come: ' + (section() ?? data().section ?? 'this page')"
        [text]="
          hasDrills()
            ? 'The drills library is open: find your next drill there.'
            : 'Choose another sport to find drills.'
        "
        [button]="hasDrills() ? 'Go to Drills' : ''"
        (pressed)="openDrills()"
      >
        <app-icon name="fas-drills" />
      </app-page-message>
    </ion-content>
  `,
  styles: `
    app-icon {
      box-sizing: content-box;
      padding: var(--space-6);
      border-radius: 50%;
      background: var(--brand-soft);
      color: var(--brand-text);
      font-size: 40px;
    }
  `,
})
export class SectionPlaceholderComponent {
  private readonly nav = inject(NavController);
  private readonly modals = inject(ModalController);
  readonly section = input<string>();
  private readonly sport = injectSport();
  protected readonly hasDrills = computed(() => !hasNoDrills(this.sport()));
  protected readonly data = toSignal(inject(ActivatedRoute).data, {
    initialValue: {} as { section?: string },
  });

  constructor() {
    const content = inject(ContentService);
    effect(() => {
      // The home page's header shows the logo.
      if (this.data().section === 'Home') content.setHeading('', 'home');
    });
  }

  protected async openDrills(): Promise<void> {
    await (await this.modals.getTop())?.dismiss();
    await this.nav.navigateRoot('/app/drills');
  }
}
