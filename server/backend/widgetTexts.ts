// Writes what home-screen widgets show of cards and values, by the rules that the app itself writes by.
import { formatPct, formatUsdIn, shownSign } from '@formats/money';
import type { Direction, SparkSeries, WidgetChange, WidgetDisplay, WidgetRow } from '@formats/widgetData';
import type { Quote } from '../catalog/quotes.ts';

export function seriesOf(values: readonly number[]): SparkSeries | null {
  if (values.length < 2) return null;
  const [least, most] = [Math.min(...values), Math.max(...values)];
  return {
    x: values.map((_, index) => index / (values.length - 1)),
    // What hasn't moved by a cent runs through the middle.
    y: values.map((value) => (most - least > 0.005 ? (value - least) / (most - least) : 0.5)),
  };
}

export type Writer = NonNullable<ReturnType<typeof writerFor>>;

const UNKNOWN = '—';
const DIRECTIONS = { '-1': 'down', '0': 'flat', '1': 'up' } as const satisfies Record<string, Direction>;

/** Writes everything as the display wants it; undefined if that can't be understood. */
export function writerFor(display: unknown) {
  const { symbol, rate, numberLocale, preferLocalNames } = (display ?? {}) as Partial<WidgetDisplay>;
  const isReadable =
    typeof symbol === 'string' &&
    symbol.length <= 16 &&
    (rate === null || typeof rate === 'number') &&
    isLocale(numberLocale);
  if (!isReadable) return undefined;
  // Without a rate an amount can only be told in its own currency.
  const money = rate !== null && rate > 0 ? { symbol, rate } : { symbol: '$', rate: 1 };
  const usd = (amount: number) => formatUsdIn(numberLocale, amount, money) ?? UNKNOWN;
  const name = ({ name, localName }: Quote) => (preferLocalNames === true && localName) || name;
  return {
    money,
    usd,
    name,
    /** An arrow tells the direction. */
    change: (amount: number, pct: number, sign = shownSign(pct, 1)): WidgetChange => ({
      direction: DIRECTIONS[sign],
      absText: usd(sign === 0 ? 0 : Math.abs(amount)),
      pctText: formatPct(Math.abs(pct), 1).replace('+', ''),
    }),
    row: (itemId: number, card: Quote): WidgetRow => ({
      itemId,
      name: name(card),
      setName: card.set,
      priceText: card.price === null ? UNKNOWN : usd(card.price),
      pctText: formatPct(card.change, 1),
      direction: DIRECTIONS[shownSign(card.change, 1)],
      spark: seriesOf(card.week),
      imageUrl: card.picture,
    }),
  };
}

function isLocale(value: unknown): value is string {
  try {
    return typeof value === 'string' && value.length <= 40 && Intl.getCanonicalLocales(value).length === 1;
  } catch {
    return false;
  }
}
