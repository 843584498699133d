/** What an address names of the library: a sport's folder, a category's, and a drill's page. */
export interface DrillsPlace {
  sportName?: string;
  catHypenated?: string;
  fileName?: string;
}
