/*
 * Builds the buttons and keys of the text editor from a schema. Commands read a state and hand a
 * transaction to `dispatch`. The list tools pass through layers: `onLetters` narrows the
 * selection, `list` chooses between lifting, changing and creating, and `onLines` splits
 * paragraphs before a new list is made. Some layers work on temporary states, so what they
 * dispatch must still fit the document that the caller holds.
 */
import {
  baseKeymap,
  chainCommands,
  createParagraphNear,
  exitCode,
  lift,
  liftEmptyBlock,
  setBlockType,
  splitBlockKeepMarks,
  toggleMark,
  wrapIn,
} from 'prosemirror-commands';
import { history, redo, undo } from 'prosemirror-history';
import { keymap } from 'prosemirror-keymap';
import type { MarkType, NodeType, Schema } from 'prosemirror-model';
import { liftListItem, sinkListItem, splitListItem, wrapInList } from 'prosemirror-schema-list';
import {
  AllSelection,
  type Command,
  type EditorState,
  type Plugin,
  TextSelection,
  type Transaction,
} from 'prosemirror-state';
import type { IconName } from '../icon/icon-name';

export interface TextTool {
  name: string;
  icon: IconName;
  /**
   * Without `dispatch` it changes nothing and just tells whether it could run.
   */
  run: Command;
  /** Whether the format is on at the caret. */
  isOn?: (state: EditorState) => boolean;
}

const emphasis = (name: string, icon: IconName, mark: MarkType): TextTool => ({
  name,
  icon,
  run: toggleMark(mark),
  isOn: ({ selection, storedMarks, doc }) => {
    const { $from, from, to, empty } = selection;
    // Marks toggled at a caret wait in `storedMarks` until something is typed. An empty array
    // there means that the format was switched off, so `??` must not fall back to the marks of the
    // text around it. For a range, one marked part is enough.
    return empty ? !!mark.isInSet(storedMarks ?? $from.marks()) : doc.rangeHasMark(from, to, mark);
  },
});

/**
 * After "Select all", selects the text from its first to its last letter, because the commands for
 * lists do nothing otherwise.
 */
function withLetters(state: EditorState): EditorState {
  const { selection, tr } = state;
  if (!(selection instanceof AllSelection)) return state;
  // The document stays the same, so a transaction built on this state can still be applied to the
  // original one.
  return state.apply(tr.setSelection(TextSelection.between(selection.$from, selection.$to)));
}

const onLetters =
  (command: Command): Command =>
  (state, dispatch, view) =>
    command(withLetters(state), dispatch, view);

/** Joins the selected lists and lines into one list. */
const mergeInList =
  (kind: NodeType, item: NodeType): Command =>
  (state, dispatch) => {
    const { $from, $to } = state.selection;
    // If one end is in a list and the other outside it, this range covers whole blocks of their
    // common parent. A list that is only partly selected therefore joins with all its items.
    const range = $from.blockRange($to);
    const blocks = range?.parent.children.slice(range.startIndex, range.endIndex) ?? [];
    // Without a list among the blocks, the next command in the chain gets its turn.
    if (!range || !blocks.some(({ firstChild }) => firstChild?.type === item)) return false;
    // Lists give their items, and another block is put into a new item. A quote can't begin an
    // item, so `createAndFill` puts an empty paragraph before it.
    const items = blocks.flatMap((block) =>
      block.firstChild?.type === item ? block.children : item.createAndFill(null, block)!,
    );
    const change = state.tr.replaceWith(range.start, range.end, kind.create(null, items));
    const { doc, mapping } = change;
    // The start doesn't move, but the end does: a list with "A" and a paragraph "B" fill 0 to 10,
    // the joined list 0 to 12. Both positions lie outside the text, and `between` finds the
    // nearest text.
    const [start, end] = [range.start, mapping.map(range.end)].map((position) =>
      doc.resolve(position),
    );
    dispatch?.(change.setSelection(TextSelection.between(start, end)));
    return true;
  };

/**
 * Runs a command after splitting the selected paragraphs at their line breaks, because pasted mails
 * have all their lines in one paragraph.
 */
const onLines =
  (command: Command): Command =>
  (state, dispatch, view) => {
    const split = state.tr;
    const { from, to } = state.selection;
    state.doc.nodesBetween(from, to, (block, start) => {
      if (block.type !== state.schema.nodes['paragraph']) return;
      block.forEach((part, offset) => {
        if (part.type !== state.schema.nodes['lineBreak']) return;
        // `start` is before the paragraph, hence the 1 to get inside. Each break handled so far
        // has moved the rest by one (two for the split, less one for the break), so the second
        // break of "A, B, C" is at 5 instead of 4.
        const position = split.mapping.map(start + 1 + offset);
        // In this order, a selection that ends before the break stays in its own line.
        split.split(position + 1).delete(position, position + 1);
      });
    });
    // The command ran on the split copy. Its steps are added to the splits, so the caller gets one
    // transaction. The selection has to be made anew, because `setSelection` refuses one that
    // belongs to another document object.
    const collect = (change: Transaction) => {
      for (const step of change.steps) split.step(step);
      const { anchor, head } = change.selection;
      dispatch?.(split.setSelection(TextSelection.create(split.doc, anchor, head)));
    };
    // If the command fails or is only asked whether it can run, the splits are never dispatched.
    return command(state.apply(split), dispatch && collect, view);
  };

/**
 * Turns the selected lines into a list, changes a list of the other kind, or takes the lines out of
 * a list of the same kind.
 */
function list(name: string, icon: IconName, kind: NodeType, item: NodeType): TextTool {
  // Finds the innermost list that holds both ends of the selection. `isOn` gets the state as it
  // is, so "Select all" has to be handled here too.
  const listAround = (state: EditorState) => {
    const { $from, $to } = withLetters(state).selection;
    return $from.blockRange($to, ({ firstChild }) => firstChild?.type === item);
  };
  const isOn = (state: EditorState) => listAround(state)?.parent.type === kind;
  const run: Command = (state, dispatch) => {
    const range = listAround(state);
    if (!range)
      return onLines(chainCommands(mergeInList(kind, item), wrapInList(kind)))(state, dispatch);
    if (range.parent.type === kind) return liftListItem(item)(state, dispatch);
    // Changes the list node itself, so items outside the selection change too. No attributes are
    // passed, so a numbered list starts at 1.
    dispatch?.(state.tr.setNodeMarkup(range.$from.before(range.depth), kind));
    return true;
  };
  return { name, icon, run: onLetters(run), isOn };
}

function quote(kind: NodeType): TextTool {
  // Looks at the ancestors of the block where the selection starts. After "Select all" there are
  // none, and the tool counts as off.
  const isOn = ({ selection: { $from } }: EditorState) =>
    Array.from({ length: $from.depth }, (_, depth) => $from.node(depth)).some(
      ({ type }) => type === kind,
    );
  const run: Command = (state, dispatch) => (isOn(state) ? lift : wrapIn(kind))(state, dispatch);
  return { name: 'Quote', icon: 'fas-quote-left', run, isOn };
}

function code(kind: NodeType, paragraph: NodeType): TextTool {
  const isOn = ({ selection: { $from } }: EditorState) => $from.parent.type === kind;
  // Line breaks become newline characters in code and turn back in a paragraph, because the schema
  // declares `lineBreak` as their replacement.
  const run: Command = (state, dispatch) =>
    setBlockType(isOn(state) ? paragraph : kind)(state, dispatch);
  return { name: 'Code', icon: 'far-code', run, isOn };
}

/**
 * The inner arrays are groups of buttons. The check for `quote` also stands for `code`, so a
 * schema must have both or neither.
 */
export function textTools({ marks, nodes }: Schema): TextTool[][] {
  const { bold, italic, underline, strike } = marks;
  const { bulletList, listItem, orderedList, paragraph } = nodes;
  return [
    [
      emphasis('Bold', 'far-bold', bold),
      emphasis('Italic', 'far-italic', italic),
      emphasis('Underline', 'far-underline', underline),
      emphasis('Strike through', 'far-strikethrough', strike),
    ],
    ...(nodes['quote'] ? [[quote(nodes['quote']), code(nodes['code'], paragraph)]] : []),
    [
      list('Numbered list', 'far-list-ol', orderedList, listItem),
      list('Bulleted list', 'far-list-ul', bulletList, listItem),
    ],
    [
      { name: 'Less indent', icon: 'far-outdent', run: onLetters(liftListItem(listItem)) },
      { name: 'More indent', icon: 'far-indent', run: onLetters(sinkListItem(listItem)) },
    ],
  ];
}

/** Colours the selected text; an empty `value` removes the colour. */
export function colourText(mark: MarkType, value: string): Command {
  return (state, dispatch) => {
    const { from, to, empty } = state.selection;
    if (empty) return false;
    // The old colour is already gone from `change`, so an empty `value` needs no further step.
    const change = state.tr.removeMark(from, to, mark);
    dispatch?.(value ? change.addMark(from, to, mark.create({ value })) : change);
    return true;
  };
}

/**
 * In a code block, which can't hold a `lineBreak`, `exitCode` acts first and continues in a new
 * block below. Elsewhere it returns false.
 */
const lineBreak: Command = chainCommands(exitCode, (state, dispatch) => {
  const { lineBreak } = state.schema.nodes;
  dispatch?.(state.tr.replaceSelectionWith(lineBreak.create()).scrollIntoView());
  return true;
});

/**
 * Plugins get a key in this order, and `baseKeymap` sees it only if the commands above it return
 * false. Within Enter, the list command comes first, because the general split would add a
 * paragraph to the item instead of starting a new item.
 */
export const textPlugins = ({ marks, nodes }: Schema): Plugin[] => [
  history(),
  keymap({
    'Mod-z': undo,
    'Shift-Mod-z': redo,
    'Mod-y': redo,
    'Mod-b': toggleMark(marks['bold']),
    'Mod-i': toggleMark(marks['italic']),
    'Mod-u': toggleMark(marks['underline']),
    'Shift-Enter': lineBreak,
    Enter: chainCommands(
      splitListItem(nodes['listItem']),
      createParagraphNear,
      liftEmptyBlock,
      splitBlockKeepMarks,
    ),
    'Mod-]': onLetters(sinkListItem(nodes['listItem'])),
    'Mod-[': onLetters(liftListItem(nodes['listItem'])),
  }),
  keymap(baseKeymap),
];
