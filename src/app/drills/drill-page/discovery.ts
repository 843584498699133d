/** What newcomers find on their first day tells how well the app leads them. */
export function discoveries(memberDays = 0, address: string): string[] {
  if (memberDays >= 1) return [];
  return [
    ...(address.includes('/home') ? [] : ['discoveredADrillDay1']),
    ...(address.includes('/drills/') ? ['discoveredADrillInDrillsDay1'] : []),
  ];
}
