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
import { liftListItem, sinkListItem, splitListItem, wrapInList } from 'prosemirror-schema-list';
import type { MarkType, NodeType, Schema } from 'prosemirror-model';
import type { Command, EditorState, Plugin } from 'prosemirror-state';
import type { IconName } from '../icon/icon-name';

export interface TextTool {
  name: string;
  icon: IconName;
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
    return empty ? !!mark.isInSet(storedMarks ?? $from.marks()) : doc.rangeHasMark(from, to, mark);
  },
});

/** Turns the selected lines into a list, or takes them out of a list of the same kind. */
function list(name: string, icon: IconName, kind: NodeType, item: NodeType): TextTool {
  const isOn = ({ selection: { $from } }: EditorState) =>
    $from.depth > 1 && $from.node($from.depth - 2)?.type === kind;
  const run: Command = (state, dispatch, view) =>
    (isOn(state) ? liftListItem(item) : wrapInList(kind))(state, dispatch, view);
  return { name, icon, run, isOn };
}

function quote(kind: NodeType): TextTool {
  const isOn = ({ selection: { $from } }: EditorState) =>
    Array.from({ length: $from.depth }, (_, depth) => $from.node(depth)).some(
      ({ type }) => type === kind,
    );
  const run: Command = (state, dispatch) => (isOn(state) ? lift : wrapIn(kind))(state, dispatch);
  return { name: 'Quote', icon: 'fas-quote-left', run, isOn };
}

function code(kind: NodeType, paragraph: NodeType): TextTool {
  const isOn = ({ selection: { $from } }: EditorState) => $from.parent.type === kind;
  const run: Command = (state, dispatch) =>
    setBlockType(isOn(state) ? paragraph : kind)(state, dispatch);
  return { name: 'Code', icon: 'far-code', run, isOn };
}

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
      { name: 'Less indent', icon: 'far-outdent', run: liftListItem(listItem) },
      { name: 'More indent', icon: 'far-indent', run: sinkListItem(listItem) },
    ],
  ];
}

/** Colours the selected text; an empty `value` removes the colour. */
export function colourText(mark: MarkType, value: string): Command {
  return (state, dispatch) => {
    const { from, to, empty } = state.selection;
    if (empty) return false;
    const change = state.tr.removeMark(from, to, mark);
    dispatch?.(value ? change.addMark(from, to, mark.create({ value })) : change);
    return true;
  };
}

const lineBreak: Command = chainCommands(exitCode, (state, dispatch) => {
  const { lineBreak } = state.schema.nodes;
  dispatch?.(state.tr.replaceSelectionWith(lineBreak.create()).scrollIntoView());
  return true;
});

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
    'Mod-]': sinkListItem(nodes['listItem']),
    'Mod-[': liftListItem(nodes['listItem']),
  }),
  keymap(baseKeymap),
];
