/*
 * Checks the list and indent tools through markup: each case reads HTML into a document, selects
 * part of it, runs the tool found by name and compares the markup written back. No editor view
 * takes part, so the tools run as plain commands on a state. The expected strings therefore also
 * depend on the reader and writer in `markup`.
 */
import { AllSelection, EditorState, Selection, TextSelection } from 'prosemirror-state';
import { expect, it } from 'vitest';
import { textTools } from './commands';
import { readMarkup, writeMarkup } from './markup';
import { richText } from './schema';

/**
 * Presses a button of the text editor while the whole text or its first letter is selected, or the
 * cursor is at its end.
 */
function use(name: string, html: string, selected: 'all' | 'first' | 'end'): string {
  const doc = readMarkup(html);
  // Position 0 lies before the first block, so 1 to 2 is the first letter only if the text starts
  // with a paragraph.
  const selections = {
    all: new AllSelection(doc),
    first: TextSelection.create(doc, 1, 2),
    end: Selection.atEnd(doc),
  };
  let state = EditorState.create({ doc, selection: selections[selected] });
  const tool = textTools(richText)
    .flat()
    .find((one) => one.name === name)!;
  // A tool that can't run never calls this callback, and the markup then comes back unchanged.
  tool.run(state, (change) => (state = state.apply(change)));
  return writeMarkup(state.doc);
}

const lines = '<p>A</p><p>B</p>';
const bullets = '<ul><li>A</li><li>B</li></ul>';
const numbers = '<ol><li>A</li><li>B</li></ol>';

it.each([
  ['Bulleted list', 'all', lines, bullets],
  ['Numbered list', 'all', bullets, numbers],
  ['Numbered list', 'all', numbers, lines],
  ['Less indent', 'all', bullets, lines],
  ['Bulleted list', 'end', numbers, bullets],
  ['Numbered list', 'end', lines, '<p>A</p><ol><li>B</li></ol>'],
  ['Bulleted list', 'end', bullets, '<ul><li>A</li></ul><p>B</p>'],
  ['Numbered list', 'all', '<ul><li>A</li></ul><p>B</p>', numbers],
  ['Bulleted list', 'all', '<p>A</p><ul><li>B</li></ul>', bullets],
  ['Bulleted list', 'all', '<p>A<br>B</p>', bullets],
  ['Bulleted list', 'first', '<p>A<br>B</p>', '<ul><li>A</li></ul><p>B</p>'],
  ['Bulleted list', 'end', '<p>A<br>B</p>', '<p>A</p><ul><li>B</li></ul>'],
] as const)('%s (selection: %s) turns %s into %s', (name, selected, before, after) => {
  expect(use(name, before, selected)).toBe(after);
});
