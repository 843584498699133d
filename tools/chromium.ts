import { execFileSync } from 'node:child_process';

/** Without windows it needs a fifth less of the processor. */
const NAMES = 'chromium-headless-shell chromium chromium-browser google-chrome';

/** The machine's own Chromium, or the one that the variable CHROMIUM names. */
export function findChromium(): string {
  const named = process.env['CHROMIUM'];
  return (
    named ??
    execFileSync('sh', ['-c', `for name in ${NAMES}; do command -v $name && break; done; true`])
      .toString()
      .trim()
  );
}
