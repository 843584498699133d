/**
 * Completes the temporary addresses in a reply. They may lack the host, which is then that of the
 * server and not the page's.
 */
export const lentBy = <T extends object>(server: string, reply: T): T =>
  Object.fromEntries(
    Object.entries(reply ?? {}).map(([name, value]) => {
      const isAddress = /expiringUrl$/i.test(name) && !!value && URL.canParse(value, server);
      return [name, isAddress ? new URL(value, server).href : value];
    }),
  ) as T;
