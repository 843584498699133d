export type LineKind = 'solid' | 'dashed' | 'shot' | 'squiggle';
export type LineShape = 'straight' | 'curved';

/** The stroke that a line tool draws; "unknown" for any other tool. */
export function strokeKindOf(toolId: string): LineKind | 'unknown' {
  const kind = (['solid', 'dashed', 'shot', 'squiggle'] as const).find((name) =>
    toolId.includes(name),
  );
  return kind ?? (toolId.includes('dribble') ? 'squiggle' : 'unknown');
}

/** The tool that draws such a line. */
export function lineToolId(shape: string, kind: string): string {
  return `${shape}_${kind === 'squiggle' ? 'dribble' : kind}`;
}
