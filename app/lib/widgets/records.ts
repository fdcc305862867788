/** The stored settings and data of home-screen widgets. */
import type { Region } from '@app/lib/catalog/regions';
import { isRegion, isSafeId } from '@app/lib/catalog/regions';
import type { WidgetDisplay } from '@formats/widgetData';
import { isObject } from '@app/utils/validation';

export type { WidgetDisplay };

export type WidgetKind = 'portfolio' | 'movers' | 'card' | 'watchlist';

/** The names under which the phone knows the widgets. All are refreshed in this order. */
export const ANDROID_WIDGETS: Readonly<Record<WidgetKind, string>> = {
  portfolio: 'VarnellePortfolioProvider',
  movers: 'VarnelleMoversProvider',
  card: 'VarnelleCardProvider',
  watchlist: 'VarnelleWatchlistProvider',
};

/** Null stands for all lists, regions or watchlists, and for a card that has yet to be chosen. */
type Choice =
  | { kind: 'portfolio'; listId: number | null }
  | { kind: 'movers'; source: 'market' | 'my'; region: Region | null }
  | { kind: 'card'; itemId: number | null }
  | { kind: 'watchlist'; watchlistId: number | null };

export type WidgetTheme = 'system' | 'light' | 'dark';

/** Without a theme of its own a widget follows the phone's. */
export type WidgetConfig = Choice & { theme?: Exclude<WidgetTheme, 'system'> };

/** The currency format of widgets until the app has stored the user's. */
export const FALLBACK_DISPLAY: WidgetDisplay = {
  symbol: '$',
  rate: 1,
  code: 'USD',
  numberLocale: 'en-US',
  preferLocalNames: false,
};

export interface WidgetOption {
  id: number;
  name: string;
}

/** The lists and watchlists that a widget can be set to, in the user's order. */
export interface WidgetOptions {
  lists: WidgetOption[];
  watchlists: WidgetOption[];
}

export interface WidgetSearchItem {
  itemId: number;
  name: string;
  setName: string;
  number: string;
}

/** A card that waits for the widget which the phone was asked to place. */
export type PendingPin = WidgetSearchItem;
export const PENDING_PIN_TTL_MS = 600_000;

/** The last answer that a widget got, with the choice that it belongs to. */
export interface StoredPayload {
  config: WidgetConfig;
  /** A WidgetPayload with its pictures in it. */
  json: string;
}

const isChoice = (id: unknown) => id === null || isSafeId(id);

export function isWidgetConfig(config: unknown): config is WidgetConfig {
  if (!isObject(config)) return false;
  switch (config.kind) {
    case 'portfolio':
      return isChoice(config.listId);
    case 'movers':
      return (
        (config.source === 'my' || config.source === 'market') &&
        (config.region === null || isRegion(config.region))
      );
    case 'card':
      return isChoice(config.itemId);
    case 'watchlist':
      return isChoice(config.watchlistId);
    default:
      return false;
  }
}

export function defaultConfig(provider: string): WidgetConfig {
  switch (provider) {
    case ANDROID_WIDGETS.portfolio:
      return { kind: 'portfolio', listId: null };
    case ANDROID_WIDGETS.card:
      return { kind: 'card', itemId: null };
    case ANDROID_WIDGETS.watchlist:
      return { kind: 'watchlist', watchlistId: null };
    default:
      return { kind: 'movers', source: 'market', region: null };
  }
}

const choiceOf = (config: WidgetConfig): unknown[] => {
  switch (config.kind) {
    case 'portfolio':
      return [config.kind, config.listId];
    case 'movers':
      return [config.kind, config.source, config.region];
    case 'card':
      return [config.kind, config.itemId];
    case 'watchlist':
      return [config.kind, config.watchlistId];
  }
};

/** Whether both show the same, however they look. */
export function sameConfig(one: WidgetConfig, other: WidgetConfig): boolean {
  const others = choiceOf(other);
  return choiceOf(one).every((part, index) => part === others[index]);
}

export const themeOf = ({ theme }: WidgetConfig): WidgetTheme =>
  theme === 'light' || theme === 'dark' ? theme : 'system';
