import type { IDrill } from '../../core/records/drill';

export const SAMPLE_SIZE = 3;

/** The viewed drills with one more; the same drill seen twice shows nothing new. */
export function withDrill(sample: readonly IDrill[], drill: IDrill): readonly IDrill[] {
  const isKnown = sample.some(({ practiceVariantId: id }) => id === drill.practiceVariantId);
  return isKnown || sample.length >= SAMPLE_SIZE ? sample : [...sample, drill];
}
