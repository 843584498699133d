/*
 * Renders its template once if the platform fits. Nothing appears before the platform is ready,
 * and the input is read a single time, so later changes to it have no effect.
 */
import {
  DestroyRef,
  Directive,
  inject,
  input,
  type OnInit,
  TemplateRef,
  ViewContainerRef,
} from '@angular/core';
import { Platform } from '@ionic/angular/platform';

/** Shows its content on one platform only: `*appShowPlatform="'ios'"`. */
@Directive({ selector: '[appShowPlatform]' })
export class ShowPlatformDirective implements OnInit {
  private readonly container = inject(ViewContainerRef);
  private readonly destroyed = inject(DestroyRef);
  private readonly platform = inject(Platform);
  private readonly template = inject(TemplateRef);
  readonly appShowPlatform = input.required<Parameters<Platform['is']>[0]>();

  async ngOnInit(): Promise<void> {
    await this.platform.ready();
    // The surrounding view may have been destroyed during the wait.
    if (this.destroyed.destroyed || !this.platform.is(this.appShowPlatform())) return;
    this.container.createEmbeddedView(this.template);
  }
}
