import type { Face } from '../layout/text';
import { RIGHT_TO_LEFT } from './direction';
import { type DrawLetters, LETTER_DEPTH, LETTER_HEIGHT } from './pdf-paper';

/** Pixels for one point of font size; enough for a sharp page title. */
const PIXELS = 64;

/** Draws text in the device's own fonts, for letters that the printed fonts lack. */
export const drawLetters: DrawLetters = (text, face) => {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  const font = fontOf(face);
  context.font = font;
  const width = Math.ceil(context.measureText(text).width);
  if (!width) return undefined;
  Object.assign(canvas, { width, height: PIXELS * LETTER_HEIGHT });
  const direction = RIGHT_TO_LEFT.test(text) ? 'rtl' : 'ltr';
  Object.assign(context, { font, fillStyle: '#323232', direction, textAlign: 'left' });
  context.fillText(text, 0, PIXELS * (LETTER_HEIGHT - LETTER_DEPTH));
  return { width: width / PIXELS, image: bytesOf(canvas.toDataURL('image/png')) };
};

function fontOf(face: Face): string {
  const isBold = face.startsWith('bold');
  return `${face.endsWith('italic') ? 'italic ' : ''}${isBold ? 700 : 500} ${PIXELS}px Lato, sans-serif`;
}

export function bytesOf(dataAddress: string): Uint8Array {
  return Uint8Array.from(atob(dataAddress.split(',')[1]), (letter) => letter.charCodeAt(0));
}
