/** What is open beside the folders lies on this stack, over an empty page. */
export function detailStack(): HTMLIonNavElement | null {
  return document.querySelector<HTMLIonNavElement>('ion-nav.rightFolderNav');
}
