import { Component, inject } from '@angular/core';
import { ParamModalService } from './param-modal.service';
import { PostLoginDutiesService } from './post-login-duties.service';

/** What only signed-in users have around their pages; it loads once somebody is signed in. */
@Component({ selector: 'app-signed-in-frame', template: '' })
export class SignedInFrameComponent {
  constructor() {
    inject(ParamModalService).setup();
    inject(PostLoginDutiesService).start();
  }
}
