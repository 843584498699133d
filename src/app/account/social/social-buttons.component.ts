/*
 * Narrows the parent's networks to those that work here, shows a button for each and emits the one
 * tapped; starting the sign-in is left to the parent. An effect loads the sign-ins for the same
 * narrowed list, so that a tap needn't wait for them.
 */
import { Component, computed, effect, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '../../ui/icon/icon.component';
import type { SocialNetwork } from './social-identity';
import { SocialNetworks } from './social-networks.service';

/**
 * Google has no entry, since the template draws its logo from an image and looks up icons just for
 * the others.
 */
const ICONS = { facebook: 'fab-facebook-f', apple: 'fab-apple' } as const;

/** A divider and a button for each social network that works here; nothing if none does. */
@Component({
  selector: 'app-social-buttons',
  imports: [IconComponent, TranslatePipe],
  template: `
    @if (offered().length) {
      <p class="or">{{ 'register.or' | translate }}</p>
      @for (network of offered(); track network) {
        <button type="button" class="wide-button" (click)="chosen.emit(network)">
          @if (network === 'google') {
            <img src="assets/gfx/g-logo.png" alt="" />
          } @else {
            <app-icon [name]="icons[network]" />
          }
          {{ 'register.' + network | translate }}
        </button>
      }
    }
  `,
  styleUrl: './social-buttons.component.scss',
})
export class SocialButtonsComponent {
  private readonly social = inject(SocialNetworks);
  /** The networks to offer, in this order. */
  readonly networks = input.required<SocialNetwork[]>();
  readonly chosen = output<SocialNetwork>();

  protected readonly icons = ICONS;
  protected readonly offered = computed(() =>
    this.networks().filter((network) => this.social.offers(network)),
  );

  constructor() {
    // The effect first runs once the inputs are set; reading the required input directly in the
    // constructor would throw. It runs again when the list changes.
    effect(() => void this.social.prepare(this.offered()));
  }
}
