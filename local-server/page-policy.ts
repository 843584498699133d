/** What a page of the app may load and do when every server is its own origin. */
const POLICY: Record<string, string[]> = {
  'default-src': ["'self'"],
  'script-src': ["'self'"],
  'style-src': ["'self'", "'unsafe-inline'"],
  // Texts may show pictures from anywhere.
  'img-src': ["'self'", 'data:', 'blob:', 'https:'],
  'media-src': ["'self'", 'blob:'],
  'font-src': ["'self'", 'data:'],
  'worker-src': ["'self'", 'blob:'],
  'object-src': ["'none'"],
  'base-uri': ["'self'"],
  'form-action': ["'self'"],
};

/** The content-security policy as a header or a page names it, with what `more` adds to its rules. */
export function writtenPolicy(more: Record<string, string[]>): string {
  const names = new Set([...Object.keys(POLICY), ...Object.keys(more)]);
  return [...names]
    .map((name) => [name, ...(POLICY[name] ?? []), ...(more[name] ?? [])].join(' '))
    .join('; ');
}
