import { Component } from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';
import { GetFeedbackOneComponent } from './get-feedback-one.component';

/** The two steps of the question how the app is doing. */
@Component({
  selector: 'app-get-feedback-nav',
  imports: [IonNav],
  template: `<ion-nav id="get-feedback-nav" [root]="root" />`,
  styleUrl: './get-feedback-dialog.scss',
})
export class GetFeedbackNavComponent {
  protected readonly root = GetFeedbackOneComponent;
}
