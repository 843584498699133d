/** How often each part of the app has failed to load. */
const failures = new Map<string, number>();

/**
 * Loads a part of the app. Firefox, and Chrome until version 131, remember a failed import until the
 * page reloads, so the next try uses another address. `tools/join-chunks.ts` lets the built scripts
 * call this function instead of `import`.
 */
export async function importPart(address: string): Promise<unknown> {
  const failed = failures.get(address) ?? 0;
  try {
    return await import(/* @vite-ignore */ failed ? `${address}?${failed}` : address);
  } catch (error) {
    failures.set(address, failed + 1);
    throw error;
  }
}
