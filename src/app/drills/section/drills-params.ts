/**
 * The parts of an address in this section: the folders of the sport and the category, and the
 * drill's page.
 */
export interface DrillsParams {
  sportName?: string;
  catHypenated?: string;
  fileName?: string;
}
