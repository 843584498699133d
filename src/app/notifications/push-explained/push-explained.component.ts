import { Component, inject, type OnDestroy } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { FabService } from '../../ui/fab.service';

/** Tells what notifications bring, before the system asks for the permission. */
@Component({
  selector: 'app-push-explained',
  imports: [IonContent, IonFooter, TranslatePipe],
  templateUrl: './push-explained.component.html',
  styleUrl: './push-explained.component.scss',
})
export class PushExplainedComponent implements OnDestroy {
  private readonly modals = inject(ModalController);
  private readonly fab = inject(FabService);

  constructor() {
    this.fab.setVisilibility('hidden');
  }

  ngOnDestroy(): void {
    this.fab.setVisilibility('visible');
  }

  protected close(): void {
    void this.modals.dismiss();
  }
}
