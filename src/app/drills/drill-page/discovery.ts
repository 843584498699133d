/** Returns the actions to record when a user opens a drill on the day they joined. */
export function discoveries(memberDays = 0, address: string): string[] {
  if (memberDays >= 1) return [];
  return [
    ...(address.includes('/home') ? [] : ['discoveredADrillDay1']),
    ...(address.includes('/drills/') ? ['discoveredADrillInDrillsDay1'] : []),
  ];
}
