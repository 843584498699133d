const [START, END] = ['\uE000', '\uE001'];

/** Lets words stand out in an alert's message, which is plain text to the toolkit. */
export const inBold = (words: string): string => `${START}${words}${END}`;

/** Draws the marked words of a message. */
export function drawBold(message: Element | null): void {
  const parts = message?.textContent?.split(/[\uE000\uE001]/) ?? [];
  if (parts.length < 2) return;
  const drawn = parts.map((words, index) => {
    if (index % 2 === 0) return words;
    const strong = document.createElement('strong');
    strong.textContent = words;
    return strong;
  });
  message?.replaceChildren(...drawn);
}
