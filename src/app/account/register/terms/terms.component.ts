/*
 * Loads the terms as text as soon as the component is created, and keeps the outcome in two
 * signals. A reply with content fills `text`; an error or a blank reply sets `failed`. While the
 * first request runs, neither is set. The modal closes either without a result or with "agree",
 * which is how its opener tells the two apart.
 */
import { Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiService } from '../../../core/api.service';
import { SETTINGS } from '../../../core/settings';
import { DialogFootComponent } from '../../../ui/modal/dialog-foot.component';
import { ModalBarComponent } from '../../../ui/modal/modal-bar.component';
import { injectClose } from '../../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../../ui/page-message.component';

/** The terms of service in a modal; accepting them closes it with "agree". */
@Component({
  selector: 'app-terms',
  imports: [
    DialogFootComponent,
    ModalBarComponent,
    IonContent,
    IonSpinner,
    PageMessageComponent,
    TranslatePipe,
  ],
  templateUrl: './terms.component.html',
  styleUrl: './terms.component.scss',
})
export class TermsComponent {
  private readonly api = inject(ApiService);
  private readonly close = injectClose<'agree'>();
  private readonly address = `${inject(SETTINGS).productionServer}/drills/utils/terms.jsp`;
  /** For reading only: the button says "Done". */
  readonly noContinue = input(false);
  protected readonly text = signal('');
  protected readonly failed = signal(false);

  constructor() {
    this.load();
  }

  protected load(): void {
    // Clears an earlier failure, so that a repeated call starts afresh.
    this.failed.set(false);
    this.api.absoluteGetText(`${this.address}?dec=none&plainHTML=true`).subscribe({
      next: (text) => {
        // A reply of nothing but white space counts as a failure; otherwise the user would be
        // asked to agree to an empty page.
        if (!text.trim()) return this.failed.set(true);
        this.text.set(text);
        // The window itself hasn't changed; the event reaches listeners that lay themselves out
        // again on a resize.
        dispatchEvent(new Event('resize'));
      },
      error: () => this.failed.set(true),
    });
  }

  onCancel(): void {
    // Closes without a value, so dismissing the terms is never taken for consent.
    void this.close();
  }

  continue(): void {
    void this.close('agree');
  }
}
