import { execFileSync } from 'node:child_process';

/** The headless shell comes first, because it needs a fifth less processor time. */
const NAMES = 'chromium-headless-shell chromium chromium-browser google-chrome';

/** Returns the path in the environment variable CHROMIUM, or that of an installed Chromium. */
export function findChromium(): string {
  const named = process.env['CHROMIUM'];
  return (
    named ??
    execFileSync('sh', ['-c', `for name in ${NAMES}; do command -v $name && break; done; true`])
      .toString()
      .trim()
  );
}
