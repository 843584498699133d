import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  afterNextRender,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { EditorState, Selection, type Transaction } from 'prosemirror-state';
import { EditorView } from 'prosemirror-view';
import { ToastService } from '../../core/toast.service';
import { IconComponent } from '../icon/icon.component';
import { isPictureAlone } from '../pasted-picture';
import { markerColours, textColours } from '../text-colours';
import { colourText, type TextTool, textPlugins, textTools } from './commands';
import {
  readerFor,
  readLines,
  readMarkup,
  withoutOnlyParagraph,
  withoutPictures,
  withWordLists,
  writeMarkup,
} from './markup';
import { fullText, richText } from './schema';

/** Editor for formatted text. Load it only when it is needed, because it is large. */
@Component({
  selector: 'app-rich-text',
  host: { '[class.quiet]': 'quiet()' },
  imports: [IconComponent],
  templateUrl: './rich-text.component.html',
  styleUrl: './rich-text.component.scss',
})
export class RichTextComponent {
  /** The initial markup. */
  readonly text = input('');
  /** Name of the field for screen readers. */
  readonly label = input('');
  /** Placeholder of the empty text. */
  readonly hint = input('');
  /** Shows the tools only while the text is being edited. */
  readonly quiet = input(false);
  readonly autofocus = input(false);
  /** Message after an attempt to paste a picture. */
  readonly pictureHint = input('Only text can be pasted here');
  /** Also offers quotes, code and colours. */
  readonly full = input(false);
  /** Emits when the user has changed the text; `markup()` returns it. */
  readonly changed = output<void>();

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly toasts = inject(ToastService);
  private readonly container = viewChild.required<ElementRef<HTMLElement>>('container');
  private readonly state = signal<EditorState | undefined>(undefined);
  private view: EditorView | undefined;
  protected readonly isEmpty = computed(() => {
    const doc = this.state()?.doc;
    return !doc || (doc.childCount < 2 && !doc.textContent && !doc.firstChild?.firstChild);
  });
  private readonly schema = computed(() => (this.full() ? fullText : richText));
  protected readonly tools = computed(() => textTools(this.schema()));
  protected readonly palettes = [
    { name: 'Text colour', mark: 'colour', colours: Object.entries(textColours) },
    { name: 'Background colour', mark: 'marker', colours: Object.entries(markerColours) },
  ];

  /**
   * Whether the user picks colours with keys. Each letter picks one, so the next letter must not
   * reach the text.
   */
  protected picksByKey = false;

  constructor() {
    afterNextRender({ write: () => this.open() });
    inject(DestroyRef).onDestroy(() => this.view?.destroy());
  }

  markup(): string {
    const state = this.state();
    if (!state) return this.text();
    const markup = writeMarkup(state.doc);
    // A text that came without paragraphs is returned without them.
    return this.text().includes('<p') ? markup : withoutOnlyParagraph(markup);
  }

  /** Replaces the whole text. */
  replace(markup: string): void {
    if (!this.view) return;
    const { doc, tr } = this.view.state;
    const { content } = readMarkup(markup, this.schema());
    this.apply(this.view, tr.replaceWith(0, doc.content.size, content));
  }

  private apply(view: EditorView, change: Transaction): void {
    view.updateState(view.state.apply(change));
    this.state.set(view.state);
  }

  private open(): void {
    const schema = this.schema();
    const view = new EditorView(this.container().nativeElement, {
      state: EditorState.create({
        doc: readMarkup(this.text(), schema),
        plugins: textPlugins(schema),
      }),
      attributes: {
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': this.label(),
        // Otherwise the browser would write its translation into the user's text.
        translate: 'no',
      },
      clipboardParser: readerFor(schema),
      clipboardTextParser: (text, position) => readLines(text, schema, position.marks()),
      transformPastedHTML: (html) => withoutPictures(withWordLists(html), () => this.refuse()),
      handlePaste: (_, { clipboardData }) => this.refusePicture(clipboardData),
      handleDOMEvents: { blur: (_, event) => this.leave(event) },
      dispatchTransaction: (change) => {
        this.apply(view, change);
        if (change.docChanged) this.changed.emit();
      },
    });
    this.view = view;
    this.state.set(view.state);
    if (!this.autofocus()) return;
    view.dispatch(view.state.tr.setSelection(Selection.atEnd(view.state.doc)));
    view.focus();
  }

  private refusePicture(pasted: DataTransfer | null): boolean {
    const isPicture = isPictureAlone(pasted);
    if (isPicture) this.refuse();
    return isPicture;
  }

  /** Shows a message that this text can't hold pictures. */
  private refuse(): void {
    void this.toasts.presentToast(this.pictureHint());
  }

  /**
   * Drops the selection when the focus leaves, because Safari writes typed letters where the
   * selection is. It stays if the user has gone to the editor's own tools or to another window, so
   * that it is there when the user returns.
   */
  private leave({ relatedTarget }: FocusEvent): void {
    const isInside = this.host.contains(relatedTarget as Node | null);
    if (!isInside && document.hasFocus()) getSelection()?.removeAllRanges();
  }

  protected isOn({ isOn }: TextTool): boolean | null {
    const state = this.state();
    return isOn && state ? isOn(state) : null;
  }

  protected canRun({ run }: TextTool): boolean {
    const state = this.state();
    return !!state && run(state);
  }

  /** Runs a tool and keeps the focus in the text. */
  protected use(event: Event, { run }: TextTool): void {
    event.preventDefault();
    if (!this.view) return;
    run(this.view.state, this.view.dispatch, this.view);
    this.view.focus();
  }

  protected paint(mark: string, colour: string): void {
    if (!this.view) return;
    colourText(this.schema().marks[mark], colour)(this.view.state, this.view.dispatch);
    if (!this.picksByKey) this.view.focus();
  }
}
