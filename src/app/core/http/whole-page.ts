const BEGINNING =
  /^\s*(?:<!--[\s\S]*?-->\s*|<\?xml[^>]*>\s*)*<(?:!doctype\s+html|html|head|title|meta|body|script|style|center)\b/i;

/**
 * Whether a text is a complete HTML page. Hotels, proxies and sites under maintenance send one in
 * place of any reply.
 */
export const isWholePage = (text: string): boolean => BEGINNING.test(text);
