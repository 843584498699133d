import { Service } from '@angular/core';
import type { FeaturedDrill } from '../drill';
import { topDrills } from './top-drills';

/** Adds the best drills of a sport to the list of new users, who have opened few drills yet. */
@Service()
export class TopDrillsService {
  /**
   * Returns the list with the sport's two best drills in first and third place, without duplicates.
   */
  checkForBestDrills(list: readonly FeaturedDrill[], sportCodeId: number): FeaturedDrill[] {
    const [first, second] = topDrills.filter((drill) => drill.sportCodeId === sportCodeId);
    const files = [first?.fileName, second?.fileName];
    const drills = list.filter(({ fileName }) => !files.includes(fileName));
    if (first) drills.unshift(first);
    if (second) drills.splice(2, 0, second);
    return drills;
  }
}
