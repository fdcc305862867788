// Formats card names, prices and changes for home-screen widgets, by the same rules as the app.
import { formatPct, formatUsdIn, shownSign } from '@formats/money';
import type { Direction, SparkSeries, WidgetChange, WidgetDisplay, WidgetRow } from '@formats/widgetData';
import type { Quote } from '../catalog/quotes.ts';

export function seriesOf(values: readonly number[]): SparkSeries | null {
  if (values.length < 2) return null;
  const [least, most] = [Math.min(...values), Math.max(...values)];
  return {
    x: values.map((_, index) => index / (values.length - 1)),
    // A series that moved by less than a cent is drawn as a line through the middle.
    y: values.map((value) => (most - least > 0.005 ? (value - least) / (most - least) : 0.5)),
  };
}

export type Writer = NonNullable<ReturnType<typeof writerFor>>;

const UNKNOWN = '—';
const DIRECTIONS = { '-1': 'down', '0': 'flat', '1': 'up' } as const satisfies Record<string, Direction>;

/** Creates the formatter for a widget's settings; returns undefined if they are invalid. */
export function writerFor(display: unknown) {
  const { symbol, rate, numberLocale, preferLocalNames } = (display ?? {}) as Partial<WidgetDisplay>;
  const isReadable =
    typeof symbol === 'string' &&
    symbol.length <= 16 &&
    (rate === null || typeof rate === 'number') &&
    isLocale(numberLocale);
  if (!isReadable) return undefined;
  // Without an exchange rate, amounts are shown in US dollars.
  const money = rate !== null && rate > 0 ? { symbol, rate } : { symbol: '$', rate: 1 };
  const usd = (amount: number) => formatUsdIn(numberLocale, amount, money) ?? UNKNOWN;
  const name = ({ name, localName }: Quote) => (preferLocalNames === true && localName) || name;
  return {
    money,
    usd,
    name,
    /** Amounts have no sign, since an arrow shows the direction. */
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
