const BEGINNING =
  /^\s*(?:<!--[\s\S]*?-->\s*|<\?xml[^>]*>\s*)*<(?:!doctype\s+html|html|head|title|meta|body|script|style|center)\b/i;

/** Whether a text is a whole HTML page: hotels, proxies and sites under repair send one for any reply. */
export const isWholePage = (text: string): boolean => BEGINNING.test(text);
