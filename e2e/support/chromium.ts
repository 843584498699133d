import { execFileSync } from 'node:child_process';

/** The machine's own Chromium, or the one that the variable CHROMIUM names. */
export function findChromium(): string {
  const named = process.env['CHROMIUM'];
  return (
    named ??
    execFileSync('sh', ['-c', 'command -v chromium chromium-browser google-chrome | head -1'])
      .toString()
      .trim()
  );
}
