// Returns what a home-screen widget shows. Widgets have no session: a token of their own identifies the user.
import { isRegion, REGION_CATEGORY } from '@formats/cardData';
import { gradeShortLabel, type GradeName } from '@formats/copyValue';
import { shownSign } from '@formats/money';
import { toMoverItem } from '@formats/movers';
import { shortPrintingName } from '@formats/printings';
import { valueChange } from '@formats/valueChange';
import type {
  CardPayload,
  MissingState,
  MoversPayload,
  PortfolioPayload,
  WatchlistPayload,
  WidgetRow,
} from '@formats/widgetData';
import type { Quote, Version } from '../../catalog/quotes.ts';
import type { Holding } from '../../catalog/worth.ts';
import type { SenderLimit } from '../accounts/rateLimits.ts';
import { onBehalfOf, type SignedIn } from '../caller.ts';
import { HOLDINGS } from '../holdings.ts';
import { seriesOf, writerFor, type Writer } from '../widgetTexts.ts';
import type { BackendFunction, Call } from './index.ts';
import { Refused } from './refused.ts';

/** A rate limit against guessed tokens. A widget whose token was revoked still asks now and then. */
const WRONG_TOKENS: SenderLimit = {
  kind: 'wrong widget tokens',
  most: { network: 100, customer: 1000 },
  minutes: 10,
};
/** A rate limit for widgets. It is high, since every widget of a user refreshes after each change of the collection. */
const REQUESTS = { kind: 'widget questions', most: 1200, minutes: 10 };

/**
 * Both the upper limit and the default of a row count, applied by limitOf.
 */
const MOST_ROWS = 20;

/**
 * Checks the body before the token is looked up, and counts the request before an unknown token is
 * reported, so wrong tokens use up their sender's limit and never reach the queue. The entry of
 * ANSWERS that `type` names then computes the payload.
 */
const getWidgetData: BackendFunction = async (call) => {
  const { body, sender, database, limits, expensive } = call;
  const { widgetToken, type } = body;
  // Without hasOwn, an inherited name such as "constructor" would be found in ANSWERS and called.
  const answer = typeof type === 'string' && Object.hasOwn(ANSWERS, type) ? ANSWERS[type] : undefined;
  const write = writerFor(body.display);
  if (typeof widgetToken !== 'string' || !answer || !write) throw new Refused('bad_request', 400);

  const { rows } = await database.query<{ user_id: string }>(
    'select user_id from public.widget_tokens where token = $1',
    [widgetToken],
  );
  const userId = rows[0]?.user_id;
  // A known token counts against its user, wherever the widgets ask from. An unknown one has no
  // user, so the sender is counted instead.
  const isWithinLimit = await (userId
    ? limits.take(REQUESTS, userId)
    : limits.takeFrom(WRONG_TOKENS, sender));
  // Has to come before the check of the user, or wrong tokens would get their 401 however many
  // were tried.
  if (!isWithinLimit) throw new Refused('rate_limited', 429);
  if (!userId) throw missing('signed_out', 401);
  // Whoever has found a token waits for the same places as its owner, but takes turns with them.
  const data = await expensive.run([userId, 'widgets'], () =>
    answer({ ...call, write, caller: onBehalfOf(userId) }),
  );
  // Adds the fields that Data leaves out of a payload. The time is taken after the wait in the
  // queue, so it is that of the answer and not of the request.
  return { success: true, type, asOf: new Date().toISOString(), ...data };
};

export default getWidgetData;

/**
 * The state goes out twice, as `error` and as `state`, because answerFunctions spreads the details
 * into the answer.
 */
const missing = (state: MissingState, status = 404) => new Refused(state, status, { state });

/**
 * Answers have to use `caller`, the user of the widget token. The `user` of Call comes from an
 * access token and is undefined without one.
 */
interface Question extends Call {
  caller: SignedIn;
  write: Writer;
}

type Data<Payload> = Promise<Omit<Payload, 'success' | 'type' | 'asOf'>>;

/**
 * The keys are the values of `type` that a widget may send, so an entry added here can be
 * requested at once.
 */
const ANSWERS: Record<string, (question: Question) => Promise<object>> = {
  async portfolio({ body, caller, database, worthByDay, write }): Data<PortfolioPayload> {
    const listId = idOrNull(body.listId);
    const { name, holdings } = await database.as(caller, async (transaction) => {
      const list = await transaction.query<{ name: string }>(
        'select name from public.collections where id = $1 and user_id = $2 and deleted_at is null',
        [listId, caller.claims.sub],
      );
      const name = list.rows[0]?.name ?? null;
      // In SQL no id equals null, so a listId of null finds no name either. That stands for the
      // whole collection and is no error; only a list that was asked for can be missing.
      if (listId !== null && name === null) throw missing('list_missing');
      return { name, holdings: (await transaction.query<Holding>(HOLDINGS, [listId])).rows };
    });
    // Points of the same day are added up: 10 + 5 and 3 + 0 become one value of 18. The map keeps
    // the order in which the days first appear, which the chart and the latest value rely on.
    const days = new Map<string, number>();
    for (const { day, cardsUsd, sealedUsd } of (await worthByDay(holdings, 7)).points)
      days.set(day, (days.get(day) ?? 0) + cardsUsd + sealedUsd);
    const values = [...days.values()];
    const line = values.map((value) => ({ value }));
    // Without an earlier day there is no change to show.
    const change = line.length > 1 ? valueChange(line, write.money) : null;
    // Without any point the value is written as 0. A change without a percentage is left out as a
    // whole.
    return {
      valueText: write.usd(values.at(-1) ?? 0),
      listName: name,
      change: change && change.pct !== null ? write.change(change.usd, change.pct, change.sign) : null,
      chart: seriesOf(values),
    };
  },

  async movers({ body, caller, database, movers, quotes, write }): Data<MoversPayload> {
    const { source, region } = body;
    // A region of null means no restriction. As source, region and this result are constants,
    // TypeScript narrows both after the check, which the typed answer below needs.
    const isKnown = (source === 'my' || source === 'market') && (region === null || isRegion(region));
    if (!isKnown) throw new Refused('bad_request', 400);
    // The query has no condition on the user, so it depends on running through database.as for the
    // caller.
    const owned =
      source === 'my'
        ? await database.as(caller, (transaction) =>
            transaction.query<{ id: number }>(
              'select distinct item_id::float8 as id from public.collection_items where deleted_at is null',
            ),
          )
        : null;
    const category = region === null ? null : REGION_CATEGORY[region];
    // Null stands for the whole market, while a user without cards passes an empty array, since an
    // empty result is still an object.
    const found = await movers(category, owned && owned.rows.map(({ id }) => id));
    // Cut before the quotes are fetched, so only shown cards are looked up. A card without a quote
    // is then dropped, not replaced, and fewer rows than the limit may remain.
    const shown = found.slice(0, limitOf(body.limit));
    const cards = await quotes(shown.map(({ itemId }) => ({ itemId })));
    const rows = shown.flatMap(({ itemId }, index) =>
      cards[index] ? [write.row(itemId, cards[index])] : [],
    );
    return { source, region, rows };
  },

  async card({ body, quotes, write }): Data<CardPayload> {
    const itemId = idOrNull(body.itemId);
    // idOrNull lets null through for the lists, but a card widget can't do without a card.
    if (itemId === null) throw new Refused('bad_request', 400);
    const [card] = await quotes([{ itemId }]);
    if (!card) throw missing('card_missing');
    // The percentage is known here, but its amount in money has to be derived from the price, so
    // the change needs both.
    const { price, change, set, week, picture } = card;
    return {
      itemId,
      name: write.name(card),
      setName: set,
      priceText: price === null ? null : write.usd(price),
      change:
        price === null || change === null
          ? null
          : write.change(toMoverItem(itemId, price, change).absChange, change),
      chart: seriesOf(week),
      imageUrl: picture,
    };
  },

  async watchlist({ body, caller, database, quotes, write }): Data<WatchlistPayload> {
    const watchlistId = idOrNull(body.watchlistId);
    const { name, entries } = await database.as(caller, async (transaction) => {
      const watchlist = await transaction.query<{ name: string }>(
        'select name from public.watchlists where id = $1 and user_id = $2 and deleted_at is null',
        [watchlistId, caller.claims.sub],
      );
      const name = watchlist.rows[0]?.name ?? null;
      if (watchlistId !== null && name === null) throw missing('watchlist_missing');
      return { name, entries: (await transaction.query<Entry>(WATCHED, [watchlistId])).rows };
    });
    const cards = await quotes(entries);
    // Quotes belong to entries by position, so they are paired before sorting. A change of -12
    // comes before one of 8, and equal sizes are ordered by price, the higher first.
    const watched = entries
      .flatMap((entry, index) => (cards[index] ? [{ entry, card: cards[index] }] : []))
      .sort((a, b) => moved(b.card) - moved(a.card) || (b.card.price ?? 0) - (a.card.price ?? 0));
    // Counts all watched versions with a quote, not only the rows within the limit.
    const count = (sign: number) => watched.filter(({ card }) => shownSign(card.change, 1) === sign).length;
    return {
      watchlistId,
      watchlistName: name,
      rows: watched.slice(0, limitOf(body.limit)).map(({ entry, card }) => ({
        ...write.row(entry.itemId, card),
        ...versionOf(entry, card),
        rowKey: entry.key,
      })),
      upCount: count(1),
      downCount: count(-1),
    };
  },
};

/**
 * One card can be watched in several versions, so itemId doesn't identify a row and `key` does. It
 * is the lowest id of the merged rows, and becomes the next one when that row is deleted.
 */
interface Entry extends Required<Version> {
  key: string;
}

/** The watched versions of cards, each once even if several watchlists contain it. */
const WATCHED = `
  select min(id)::text as key, item_id::float8 as "itemId", variant as printing,
    case when grading_company is not null then
      json_build_object('company', grading_company, 'name', grade_name, 'number', grade_number) end as grade
  from public.watchlist where deleted_at is null and ($1::bigint is null or watchlist_id = $1)
  group by item_id, variant, grading_company, grade_name, grade_number order by min(id)`;

const moved = ({ change }: Quote) => Math.abs(change ?? 0);

/**
 * Falls back from the short name of the printing to the quote's name and then to the stored one.
 * With neither printing nor grade the property is absent rather than empty.
 */
function versionOf({ printing, grade }: Entry, card: Quote): Pick<WidgetRow, 'versionLabel'> {
  const names = [printing && (shortPrintingName(printing) ?? card.printing ?? printing), gradeName(grade)];
  const versionLabel = names.filter(Boolean).join(' · ');
  return versionLabel ? { versionLabel } : {};
}

const gradeName = (grade: GradeName | null) => grade && gradeShortLabel(grade);

/**
 * Null is a valid answer to "which one", but a missing value isn't: undefined, 0, 1.5 and "5" are
 * all refused.
 */
function idOrNull(value: unknown): number | null {
  if (value === null) return null;
  if (Number.isSafeInteger(value) && (value as number) > 0) return value as number;
  throw new Refused('bad_request', 400);
}

/**
 * 7 stays 7, 50 becomes 20 and -3 becomes 0. A missing limit or the text "7" gives 20 instead of
 * an error.
 */
const limitOf = (limit: unknown) =>
  Number.isInteger(limit) ? Math.min(Math.max(limit as number, 0), MOST_ROWS) : MOST_ROWS;
