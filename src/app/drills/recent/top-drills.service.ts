import { Service } from '@angular/core';
import type { FeaturedDrill } from '../drill';
import { topDrills } from './top-drills';

/** Shows newcomers, who have looked at little yet, the best drills of their sport. */
@Service()
export class TopDrillsService {
  /** The list with the sport's featured drills in first and third place, each once. */
  checkForBestDrills(list: readonly FeaturedDrill[], sportCodeId: number): FeaturedDrill[] {
    const [first, second] = topDrills.filter((drill) => drill.sportCodeId === sportCodeId);
    const files = [first?.fileName, second?.fileName];
    const drills = list.filter(({ fileName }) => !files.includes(fileName));
    if (first) drills.unshift(first);
    if (second) drills.splice(2, 0, second);
    return drills;
  }
}
