/** Returns the page for a link from an e-mail. "/app/index.jsp#folders/12" leads to that folder. */
export function redirectTarget(address: string): string {
  const [, named = ''] = address.split('#');
  const [, folder] = /^folders\/(\d+)/.exec(named) ?? [];
  if (folder) return `/app/folders/${folder}`;
  // The home page then opens the plan.
  return named.startsWith('sessions/') ? `/app/home#${named}` : '/';
}
