/** Where a mailed link leads, whatever page it names: "/app/index.jsp#folders/12" to that folder. */
export function linkedPage(address: string): string {
  const [, named = ''] = address.split('#');
  const [, folder] = /^folders\/(\d+)/.exec(named) ?? [];
  if (folder) return `/app/folders/${folder}`;
  // Home opens the plan.
  return named.startsWith('sessions/') ? `/app/home#${named}` : '/';
}
