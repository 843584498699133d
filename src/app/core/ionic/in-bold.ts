const [START, END] = ['\uE000', '\uE001'];

/** Marks words that an alert shows in bold, although Ionic only accepts plain text. */
export const inBold = (text: string): string => `${START}${text}${END}`;

/** Shows the marked words of a message in bold. */
export function drawBold(message: Element | null): void {
  const parts = message?.textContent?.split(/[\uE000\uE001]/) ?? [];
  if (parts.length < 2) return;
  const drawn = parts.map((text, index) => {
    if (index % 2 === 0) return text;
    const strong = document.createElement('strong');
    strong.textContent = text;
    return strong;
  });
  message?.replaceChildren(...drawn);
}
