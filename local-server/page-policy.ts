/** Content security policy of the app's pages when all servers share the page's origin. */
const POLICY: Record<string, string[]> = {
  'default-src': ["'self'"],
  'script-src': ["'self'"],
  'style-src': ["'self'", "'unsafe-inline'"],
  // Texts may contain pictures from anywhere.
  'img-src': ["'self'", 'data:', 'blob:', 'https:'],
  'media-src': ["'self'", 'blob:'],
  'font-src': ["'self'", 'data:'],
  'worker-src': ["'self'", 'blob:'],
  'object-src': ["'none'"],
  'base-uri': ["'self'"],
  'form-action': ["'self'"],
};

/** Returns the policy as text; `more` adds sources or rules. */
export function writtenPolicy(more: Record<string, string[]>): string {
  const names = new Set([...Object.keys(POLICY), ...Object.keys(more)]);
  return [...names]
    .map((name) => [name, ...(POLICY[name] ?? []), ...(more[name] ?? [])].join(' '))
    .join('; ');
}
