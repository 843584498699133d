import { hockey } from './hockey.ts';
import { drillsOf, type SampleDrill, type SportLibrary } from './sample-drill.ts';

export const libraries: SportLibrary[] = [hockey];

export const sampleDrills = (): SampleDrill[] => libraries.flatMap(drillsOf);
