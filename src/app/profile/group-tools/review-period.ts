/** Returns the year before `today`, in the server's date format: "5/3/2024". */
export function reviewPeriod(today: Date): { startDate: string; endDate: string } {
  const [year, month, day] = [today.getFullYear(), today.getMonth(), today.getDate()];
  return { startDate: text(new Date(year - 1, month, day)), endDate: text(today) };
}

const text = (date: Date) =>
  [date.getDate(), date.getMonth() + 1, date.getFullYear()].map(String).join('/');
