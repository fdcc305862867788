/** Tells events apart by how long ago their day was, as the user's own calendar has it. */
type DayTitle = 'today' | 'yesterday' | 'thisWeek' | 'earlier';

const TITLES: readonly DayTitle[] = ['today', 'yesterday', 'thisWeek', 'earlier'];
const DAY_MS = 86_400_000;

/** Counts days and not hours: one on which the clocks change has more or fewer of them. */
function localDayNumber(time: number): number {
  const date = new Date(time);
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS;
}

function titleOf(at: string, today: number): DayTitle {
  const days = today - localDayNumber(Date.parse(at));
  if (days <= 0) return 'today';
  if (days === 1) return 'yesterday';
  // A time that can't be read also counts as "earlier".
  return days < 7 ? 'thisWeek' : 'earlier';
}

/** The sections that hold anything, each in the order that its events had. */
export function groupByDay<Item extends { readonly at: string }>(
  items: readonly Item[],
  now: number,
): { title: DayTitle; items: Item[] }[] {
  const today = localDayNumber(now);
  return TITLES.map((title) => ({
    title,
    items: items.filter(({ at }) => titleOf(at, today) === title),
  })).filter(({ items }) => items.length > 0);
}
