export type LineKind = 'solid' | 'dashed' | 'shot' | 'squiggle';
export type LineShape = 'straight' | 'curved';

/** Returns the kind of line that a tool draws; "unknown" if it draws none. */
export function strokeKindOf(toolId: string): LineKind | 'unknown' {
  const kind = (['solid', 'dashed', 'shot', 'squiggle'] as const).find((name) =>
    toolId.includes(name),
  );
  return kind ?? (toolId.includes('dribble') ? 'squiggle' : 'unknown');
}

/** Returns the id of the tool that draws a line of this shape and kind. */
export function lineToolId(shape: string, kind: string): string {
  return `${shape}_${kind === 'squiggle' ? 'dribble' : kind}`;
}
