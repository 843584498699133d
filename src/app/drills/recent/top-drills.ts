import type { FeaturedDrill } from '../drill';

/** Two drills for each of seven sports, as the recently viewed list would have them. */
export const topDrills: FeaturedDrill[] = [];
