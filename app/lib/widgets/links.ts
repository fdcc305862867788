/** The addresses behind the home-screen widgets. They come from outside the app, so nothing else gets through. */
import { isRegion, type Region } from '@app/lib/catalog/regions';
import type { WidgetConfig } from './records';

/**
 * Compared as it stands, capitals included, and also put before each address that widgetUrl
 * writes.
 */
const WIDGET_URL_PREFIX = 'varnelle://widget/';

/**
 * Null means "all" in a list, watchlist or region. A card has no such form, so its id is always a
 * number here.
 */
export type WidgetLink =
  | { kind: 'list'; listId: number | null }
  | { kind: 'card'; itemId: number }
  | { kind: 'movers'; source: 'my' }
  | { kind: 'movers'; source: 'market'; region: Region | null }
  | { kind: 'watchlist'; watchlistId: number | null }
  | { kind: 'login' }
  | { kind: 'open' };

/**
 * Looks at the prefix alone. An address that passes can still be refused by parseWidgetUrl.
 */
export const isWidgetUrl = (value: unknown): value is string =>
  typeof value === 'string' && value.startsWith(WIDGET_URL_PREFIX);

/**
 * The first digit can't be 0, which rules out 0 itself and second spellings such as 007 for 7.
 * Signs, points and exponents fail too.
 */
const ID = /^[1-9][0-9]{0,15}$/;

/** Undefined for what is neither an id nor "all". */
const idOrAll = (piece?: string) =>
  piece === 'all' ? null : piece !== undefined && ID.test(piece) ? Number(piece) : undefined;

export function parseWidgetUrl(value: unknown): WidgetLink | null {
  if (!isWidgetUrl(value)) return null;
  // Cuts from the first ? or # to the end. The s flag lets the dot match line breaks, without
  // which a tail that holds one would stay in the path.
  const path = value.slice(WIDGET_URL_PREFIX.length).replace(/[?#].*$/s, '');
  // Empty pieces are dropped, so "list/all/" becomes kind "list" with the one piece "all". An
  // empty path leaves kind undefined and ends in null below.
  const [kind, ...pieces] = path.split('/').filter(Boolean);
  if (kind === 'movers') return parseMovers(pieces);
  if (kind === 'login' || kind === 'open') return pieces.length === 0 ? { kind } : null;

  const id = pieces.length === 1 ? idOrAll(pieces[0]) : undefined;
  // Must compare with undefined, since null is a valid result here: it stands for "all".
  if (id === undefined) return null;
  if (kind === 'list') return { kind, listId: id };
  if (kind === 'watchlist') return { kind, watchlistId: id };
  // "card/all" gets this far with a null id and is refused, as are unknown kinds with a valid id.
  return kind === 'card' && id !== null ? { kind, itemId: id } : null;
}

/**
 * Expects the pieces after "movers". The rest parameter catches surplus ones: "market/en/x" leaves
 * "x" in more and gives null.
 */
function parseMovers([source, region, ...more]: string[]): WidgetLink | null {
  if (source === 'my') return region === undefined ? { kind: 'movers', source } : null;
  if (source !== 'market' || region === undefined || more.length > 0) return null;
  if (region === 'all') return { kind: 'movers', source, region: null };
  return isRegion(region) ? { kind: 'movers', source, region } : null;
}

/**
 * The reverse of parseWidgetUrl: null is written as "all", which idOrAll and parseMovers read back
 * as null. Change both sides together.
 */
function pathOf(link: WidgetLink): string {
  switch (link.kind) {
    case 'list':
      return `list/${link.listId ?? 'all'}`;
    case 'card':
      return `card/${link.itemId}`;
    case 'movers':
      return link.source === 'my' ? 'movers/my' : `movers/market/${link.region ?? 'all'}`;
    case 'watchlist':
      return `watchlist/${link.watchlistId ?? 'all'}`;
    // Only login and open arrive here, and their kind is the whole path.
    default:
      return link.kind;
  }
}

export const widgetUrl = (link: WidgetLink): string => WIDGET_URL_PREFIX + pathOf(link);

/** Where a tap on the widget leads. */
export function linkForConfig(config: WidgetConfig): WidgetLink {
  switch (config.kind) {
    case 'portfolio':
      return { kind: 'list', listId: config.listId };
    case 'movers': {
      const { source, region } = config;
      // A stored choice keeps a region even for "my", but that link has none, so it is dropped:
      // "my" with "en" leads to movers/my.
      return source === 'my' ? { kind: 'movers', source } : { kind: 'movers', source, region };
    }
    case 'card':
      // A card that has yet to be chosen has no page of its own, so the tap just opens the app.
      return config.itemId === null ? { kind: 'open' } : { kind: 'card', itemId: config.itemId };
    case 'watchlist':
      return { kind: 'watchlist', watchlistId: config.watchlistId };
  }
}
