/**
 * Icons that the set lacks, on its grid of 256 and drawn in lines, so that one drawing serves the
 * light and the regular weight. `line` is stroked, `dot` filled; `solid` is the filled style's own
 * outline, and `tone` the area that the two-tone style shades.
 */
export interface Glyph {
  line: string;
  dot?: string;
  solid?: string;
  tone?: string;
}

export const glyphs: Record<string, Glyph> = {};
