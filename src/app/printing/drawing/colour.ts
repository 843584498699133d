/** CSS accepts these words as a colour, but they don't name one. */
const NOT_COLOURS = /^(inherit|initial|unset|revert|currentcolor|transparent)$/;

const toHex = (part: string): string => Math.min(255, Number(part)).toString(16).padStart(2, '0');

/** Returns a colour as "#RRGGBB" or by its CSS name; undefined if the text is not a colour. */
export function readColour(text: string): string | undefined {
  const clean = text.replace(/\s/g, '').toLowerCase();
  const hex = /^#?([0-9a-f]{6}|[0-9a-f]{3})$/.exec(clean) ?? /^#([0-9a-f]{6})/.exec(clean);
  if (hex) return `#${hex[1].length === 3 ? hex[1].replace(/./g, '$&$&') : hex[1]}`;
  const parts = /^rgb\((\d+),(\d+),(\d+)\)$/.exec(clean)?.slice(1);
  if (parts) return `#${parts.map(toHex).join('')}`;
  if (!/^[a-z]+$/.test(clean) || NOT_COLOURS.test(clean)) return undefined;
  const { style } = document.createElement('i');
  style.color = clean;
  return style.color ? clean : undefined;
}
