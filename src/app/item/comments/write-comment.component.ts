import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { signedInPerson } from '../../account/signed-in';
import { CANCELLED, bindDraft } from '../../account/text-drafts.service';
import { notSaved } from '../../core/http/send-and-confirm';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SendButtonComponent } from '../../ui/fields/send-button.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { textLength } from '../../ui/text-length';
import { CommentDeleted } from './ratings.service';

const DELETED = 'This comment was deleted meanwhile. Your text is still here.';

/** The form for a comment on a drill or plan, or for a reply to a comment. */
@Component({
  selector: 'app-write-comment',
  imports: [FormField, ProfileThumbComponent, SendButtonComponent, TextBoxComponent],
  template: `
    <app-profile-thumb [user]="user()" />
    <form novalidate (submit)="submit($event)">
      <app-text-box
        [label]="'Your ' + name()"
        [hint]="'Write a ' + name() + '...'"
        [formField]="form.text"
      >
        @if (kind() === 'Reply' || form.text().dirty() || form.text().value() || saving()) {
          <app-send-button
            [label]="'Send the ' + name()"
            [busy]="saving()"
            [disabled]="form().invalid()"
          />
        }
      </app-text-box>
      <p role="status">{{ errorMessage() }}</p>
    </form>
  `,
  styleUrl: './write-comment.component.scss',
})
export class WriteCommentComponent {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  readonly kind = input<'Comment' | 'Reply'>('Comment');
  /** Key under which the unsent text is kept; see `bindDraft`. */
  readonly draftKey = input.required<string>();
  /** Saves the text. Resolves to false if the user has cancelled. */
  readonly send = input.required<(text: string) => Promise<boolean>>();
  readonly hasFocus = input(false);

  protected readonly user = signedInPerson();
  protected readonly name = computed(() => this.kind().toLowerCase());
  protected readonly form = form(signal({ text: '' }), ({ text }) =>
    textLength(text, this.kind, 6, 200, true),
  );
  protected readonly saving = signal(false);
  protected readonly errorMessage = signal('');
  private readonly box = viewChild.required(TextBoxComponent);
  private readonly draft = bindDraft(this.form.text().value, this.draftKey);

  constructor() {
    afterRenderEffect(() => {
      if (this.hasFocus()) this.box().focus();
    });
    afterRenderEffect(() => {
      this.form.text().value();
      if (this.errorMessage() || this.isInUse) this.keepInSight();
    });
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const page = this.host.closest('ion-content');
      if (!page) return;
      // Keeps the field in view when parts of the page above it load late.
      const sizes = new ResizeObserver(() => this.isInUse && this.keepInSight());
      for (const part of page.children) sizes.observe(part);
      destroyRef.onDestroy(() => sizes.disconnect());
    });
  }

  private get isInUse(): boolean {
    return this.host.contains(document.activeElement);
  }

  private keepInSight(): void {
    this.host.scrollIntoView({ block: 'nearest' });
  }

  protected async submit(event: Event): Promise<void> {
    event.preventDefault();
    if (this.form().invalid() || this.saving()) return;
    this.saving.set(true);
    this.errorMessage.set('');
    try {
      await this.draft.send(this.sendOrKeep);
    } catch (error) {
      if (error instanceof CommentDeleted) this.errorMessage.set(DELETED);
      else if (error !== CANCELLED) this.errorMessage.set(notSaved(error, this.name()));
    } finally {
      this.saving.set(false);
    }
  }

  private readonly sendOrKeep = async (text: string): Promise<void> => {
    if (!(await this.send()(text))) throw CANCELLED;
  };
}
