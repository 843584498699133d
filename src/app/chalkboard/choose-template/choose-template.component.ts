import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { focusedField } from '../../core/focus/in-use';
import { joinUrl } from '../../core/http/addresses';
import { SETTINGS } from '../../core/settings';
import { TextFieldComponent } from '../../ui/fields/text-field.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import type { CanvasTemplate } from '../catalogue/canvas-template';
import { CanvasTemplateService } from '../catalogue/canvas-template.service';
import { sportKey } from '../catalogue/sport-key';

/** The dialog's result; it has none if no template was chosen. */
export interface ChosenTemplate {
  field: CanvasTemplate;
  title: string;
}

const THIS_YEAR = 2016;

/** Asks for the name of a new drawing and for its pitch or blank sheet. */
@Component({
  selector: 'lib-choose-template',
  imports: [ModalBarComponent, TextFieldComponent],
  templateUrl: './choose-template.component.html',
  styleUrl: './choose-template.component.scss',
})
export class ChooseTemplateComponent {
  private readonly templates = inject(CanvasTemplateService);
  protected readonly close = injectClose<ChosenTemplate>();
  private readonly host = inject(SETTINGS).mainServer;

  private readonly nameField = viewChild.required(TextFieldComponent);
  readonly sportName = input('');
  readonly sportCodeId = input(0);

  protected readonly sketchHeading = signal('');
  protected readonly fieldBG = computed(() =>
    this.templates.getBGColourFromSportCodeId(this.sportCodeId()),
  );
  protected readonly fieldOptions = computed(() => {
    const isTouchDevice = 'ontouchstart' in window;
    const sport = sportKey(this.sportName());
    return [this.templates.getCanvasTemplates(sport, undefined, isTouchDevice, THIS_YEAR)].flat();
  });

  /** Takes the focus where this opens no on-screen keyboard over the templates. */
  ionViewDidEnter(): void {
    if (matchMedia('(pointer: fine)').matches && !focusedField()) this.nameField().focus();
  }

  /** Returns the address of a template's preview; blank sheets have none. */
  protected pictureOf({ icon }: CanvasTemplate): string | undefined {
    return icon ? joinUrl(this.host, icon) : undefined;
  }

  protected choose(field: CanvasTemplate): void {
    const chosen: ChosenTemplate = { field, title: this.sketchHeading().trim() };
    void this.close(chosen);
  }
}
