/**
 * Returns the colour around the sheet: a darker shade of the sheet's hex colour. An rgb colour only
 * gets the opacity.
 */
export function convertToRgbA(colour: string, alpha: number): string {
  if (/^r/i.test(colour)) {
    const channels = colour.slice(colour.indexOf('(') + 1, colour.lastIndexOf(')'));
    return `rgba(${channels.split(',').slice(0, 3).join(',')}, ${alpha})`;
  }
  const digits = colour.replace('#', '');
  const full = digits.length === 3 ? [...digits].map((digit) => digit + digit).join('') : digits;
  const channels = [0, 2, 4].map((at) => Math.round(parseInt(full.slice(at, at + 2), 16) * 0.45));
  return `rgba(${channels.join(', ')}, ${alpha})`;
}
