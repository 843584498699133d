import type { IDrill } from '../../core/records/drill';

export const SAMPLE_SIZE = 3;

/** Adds a drill to the sample, unless it is already there or the sample is full. */
export function withDrill(sample: readonly IDrill[], drill: IDrill): readonly IDrill[] {
  const isKnown = sample.some(({ practiceVariantId: id }) => id === drill.practiceVariantId);
  return isKnown || sample.length >= SAMPLE_SIZE ? sample : [...sample, drill];
}
