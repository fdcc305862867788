/** Returns what a card has cost on each day. */
import { GRADE_TIERS, type GradeTier } from '@formats/cardData';
import { WINDOW_DAYS } from '@formats/marketFiles';
import { cardById } from './cards/catalogue.ts';
import type { Card } from './cards/model.ts';
import { DAY, dayOf, dayText, type Moment } from './moments.ts';
import { mainPrinting, type Listing, type Prices } from './prices.ts';

/**
 * The timeframe may be any JSON value. A map just doesn't find an object, where a property lookup
 * would first turn it into text.
 */
const DAYS = new Map<unknown, number>([...Object.entries(WINDOW_DAYS), ['max', Infinity]]);

const refuse = (error: string) => Response.json({ success: false, error }, { status: 400 });

/**
 * An id that no card has isn't refused: the answer is a success with an empty list of points.
 */
export async function priceHistory(request: Request, prices: Prices, now: Moment): Promise<Response> {
  const asked = (await request.json().catch(() => null)) as Record<string, unknown> | null;
  const days = DAYS.get(asked?.timeframe);
  if (!asked || !Number.isSafeInteger(asked.itemId)) return refuse('itemId must be a number');
  if (days === undefined) return refuse(`timeframe must be one of ${[...DAYS.keys()].join(', ')}`);
  const card = cardById(asked.itemId as number);
  const listing = listingOf(asked, card);
  if (!listing) return refuse('unknown market or grade');

  const column = listing.state ? 'market_price' : `${listing.source}_market`;
  const first = card && prices.firstDay(card, listing, now);
  const points = [];
  if (card && first != null) {
    const today = dayOf(now);
    // Goes by weeks while more than 730 days remain, then day by day, so the last point is always
    // today. From 735 days back the next is 728 back. With 'max' the start is `first`.
    for (let day = Math.max(first, today - days); day <= today; day += today - day > 730 ? 7 : 1) {
      // A past day shows its closing price, and today the price of this moment.
      points.push({
        time: timeOf(day),
        [column]: prices.price(card, listing, Math.min(now, (day + 1) * DAY - 1)),
      });
    }
  }
  return Response.json({
    success: true,
    market: listing.source,
    dataPoints: points,
    ...(asked.withOldest === true && { oldestTime: first == null ? null : timeOf(first) }),
  });
}

const timeOf = (day: number) => `${dayText(day)} 00:00:00+00`;

/**
 * Keeps objects out of the template text below, where one with an unusable `toString` would throw.
 */
const isPlain = (value: unknown) => typeof value === 'string' || typeof value === 'number';

function listingOf(asked: Record<string, unknown>, card: Card | undefined): Listing | null {
  const { variantCode, market = 'tcgp', source, gradingCompany, grade } = asked;
  const printing = typeof variantCode === 'string' ? variantCode : card ? mainPrinting(card) : '';
  if (source === 'graded') {
    if (!isPlain(gradingCompany) || !isPlain(grade)) return null;
    // The company 'any' is left out of the key, so grade 9 then gives `9`.
    const state = `${gradingCompany === 'any' ? '' : gradingCompany}${grade}`.toLowerCase() as GradeTier;
    return GRADE_TIERS.includes(state) ? { source: 'pc', printing, state } : null;
  }
  return market === 'tcgp' || market === 'pc' ? { source: market, printing } : null;
}
