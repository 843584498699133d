import {
  baseKeymap,
  chainCommands,
  createParagraphNear,
  exitCode,
  liftEmptyBlock,
  splitBlockKeepMarks,
  toggleMark,
} from 'prosemirror-commands';
import { history, redo, undo } from 'prosemirror-history';
import { keymap } from 'prosemirror-keymap';
import { liftListItem, sinkListItem, splitListItem, wrapInList } from 'prosemirror-schema-list';
import type { Command, EditorState, Plugin } from 'prosemirror-state';
import type { IconName } from '../icon/icon-name';
import { richText } from './schema';

const { nodes, marks } = richText;

export interface TextTool {
  name: string;
  icon: IconName;
  run: Command;
  /** Whether the text at the caret has it. */
  isOn?: (state: EditorState) => boolean;
}

const emphasis = (name: string, icon: IconName, mark: keyof typeof marks): TextTool => ({
  name,
  icon,
  run: toggleMark(marks[mark]),
  isOn: ({ selection, storedMarks, doc }) => {
    const { $from, from, to, empty } = selection;
    return empty
      ? !!marks[mark].isInSet(storedMarks ?? $from.marks())
      : doc.rangeHasMark(from, to, marks[mark]);
  },
});

/** A list of its own around the lines; or, within one of the same kind, none any more. */
const list = (name: string, icon: IconName, kind: 'bulletList' | 'orderedList'): TextTool => {
  const isOn = ({ selection: { $from } }: EditorState) =>
    $from.depth > 1 && $from.node($from.depth - 2)?.type === nodes[kind];
  const run: Command = (state, dispatch, view) =>
    (isOn(state) ? liftListItem(nodes['listItem']) : wrapInList(nodes[kind]))(
      state,
      dispatch,
      view,
    );
  return { name, icon, run, isOn };
};

export const textTools: TextTool[][] = [
  [
    emphasis('Bold', 'far-bold', 'bold'),
    emphasis('Italic', 'far-italic', 'italic'),
    emphasis('Underline', 'far-underline', 'underline'),
    emphasis('Strike through', 'far-strikethrough', 'strike'),
  ],
  [
    list('Numbered list', 'far-list-ol', 'orderedList'),
    list('Bulleted list', 'far-list-ul', 'bulletList'),
  ],
  [
    { name: 'Less indent', icon: 'far-outdent', run: liftListItem(nodes['listItem']) },
    { name: 'More indent', icon: 'far-indent', run: sinkListItem(nodes['listItem']) },
  ],
];

const lineBreak: Command = chainCommands(exitCode, (state, dispatch) => {
  dispatch?.(state.tr.replaceSelectionWith(nodes['lineBreak'].create()).scrollIntoView());
  return true;
});

export const textPlugins = (): Plugin[] => [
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
