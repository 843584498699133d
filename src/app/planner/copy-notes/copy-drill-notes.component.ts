import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { tidyDescription } from '../../core/general-utils.service';
import type { SectionPracticeBean } from '../../plan/session-plan';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectClose } from '../../ui/modal/own-overlay';
import { htmlToText } from '../../ui/texts';
import {
  type Attachment,
  copyNote,
  type DrillNote,
  notesOf,
  type NoteSlot,
  slotsOf,
  usualSlot,
} from './drill-notes';
import { ShowTextComponent } from './show-text.component';

interface Line extends DrillNote {
  label: string;
  isCopied: boolean;
  slot?: NoteSlot;
}

const LABELS = {
  title: 'Copy Title',
  setup: 'Copy Setup',
  description: 'Copy Description',
  'coaching points': 'Copy Coaching Points',
  progression: 'Copy Progression',
};

/** Offers to copy the texts of a drill or item into the practice it is added to. */
@Component({
  selector: 'planner-copy-drill-notes',
  imports: [DrillThumbComponent, IconComponent, ModalBarComponent, SketchThumbComponent],
  templateUrl: './copy-drill-notes.component.html',
  styleUrls: ['../small-dialog.scss', './copy-drill-notes.component.scss'],
})
export class CopyDrillNotesComponent {
  readonly attachment = input.required<Attachment>();
  /** The practice in the plan itself; the chosen texts are written into it. */
  readonly practiceRow = input.required<SectionPracticeBean>();

  private readonly overlays = inject(OverlayService);
  protected readonly close = injectClose<true>();

  protected readonly drill = computed(() => {
    const item = this.attachment();
    return 'practiceVariantId' in item ? item : undefined;
  });
  protected readonly item = computed(() => {
    const item = this.attachment();
    return 'practiceVariantId' in item ? undefined : item;
  });
  protected readonly slots = computed(() => slotsOf(this.practiceRow()));
  protected readonly lines = linkedSignal(() =>
    notesOf(this.attachment()).map((note): Line => {
      const isCopied = note.kind !== 'setup' && note.kind !== 'progression';
      const slot = note.kind === 'title' ? undefined : usualSlot(note.kind, this.slots());
      return { ...note, label: LABELS[note.kind], isCopied, slot };
    }),
  );
  protected readonly title = computed(() => {
    const title = this.drill()?.practice?.practiceDetail?.practiceName ?? this.item()?.title;
    return htmlToText(title ?? '');
  });
  protected readonly description = computed(() => {
    const drill = this.drill();
    return htmlToText(tidyDescription(drill ? { practiceVariant: drill } : (this.item() ?? {})));
  });

  protected async show({ kind, text }: DrillNote): Promise<void> {
    await this.overlays.open({
      component: ShowTextComponent,
      componentProps: { type: kind, text },
      cssClass: 'showText',
    });
  }

  protected doInsert(): void {
    const row = this.practiceRow();
    for (const line of this.lines()) if (line.isCopied) copyNote(line, row, line.slot);
    void this.close(true);
  }
}
