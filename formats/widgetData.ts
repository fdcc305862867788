/**
 * The requests of home-screen widgets to the backend, and its answers. Widgets have no session: a token of their own
 * identifies the user. Amounts are texts, formatted for the display that the request describes.
 */
import type { Region } from './cardData.ts';

/** How the user reads money and names. */
export interface WidgetDisplay {
  symbol: string;
  /** Units for one US dollar; null while it isn't known. */
  rate: number | null;
  /** Three capital letters. */
  code: string;
  numberLocale: string;
  /** Whether cards have the name that is printed on them, where the catalogue knows it. */
  preferLocalNames: boolean;
}

type WidgetQuestion =
  | { type: 'portfolio'; listId: number | null }
  | { type: 'movers'; source: 'market' | 'my'; region: Region | null; limit: number }
  | { type: 'card'; itemId: number | null }
  | { type: 'watchlist'; watchlistId: number | null; limit: number };

export type WidgetRequest = WidgetQuestion & { widgetToken: string; display: WidgetDisplay };

export type Direction = 'up' | 'down' | 'flat';

/** The change over the last seven days. */
export interface WidgetChange {
  direction: Direction;
  absText: string;
  pctText: string;
}

/** A line from the left at 0 to the right at 1, and from the bottom at 0 to the top at 1. */
export interface SparkSeries {
  x: number[];
  y: number[];
}

export interface WidgetRow {
  itemId: number;
  /** Identifies a row of a watchlist, which may contain a card in several versions. */
  rowKey?: string;
  name: string;
  setName: string;
  priceText: string;
  pctText: string;
  direction: Direction;
  /** The version of the card, where the list contains several or it isn't the usual one. */
  versionLabel?: string;
  spark: SparkSeries | null;
  /** The picture's address, or its data once it has been downloaded. */
  imageUrl?: string | null;
}

interface Answer {
  success: true;
  /** An ISO 8601 time. */
  asOf: string;
}

export interface PortfolioPayload extends Answer {
  type: 'portfolio';
  valueText: string;
  listName: string | null;
  change: WidgetChange | null;
  chart: SparkSeries | null;
}

export interface MoversPayload extends Answer {
  type: 'movers';
  source: 'market' | 'my';
  region: Region | null;
  rows: WidgetRow[];
}

export interface CardPayload extends Answer {
  type: 'card';
  itemId: number;
  name: string;
  setName: string;
  priceText: string | null;
  change: WidgetChange | null;
  chart: SparkSeries | null;
  imageUrl: string | null;
}

export interface WatchlistPayload extends Answer {
  type: 'watchlist';
  watchlistId: number | null;
  watchlistName: string | null;
  rows: WidgetRow[];
  upCount: number;
  downCount: number;
}

export type WidgetPayload = PortfolioPayload | MoversPayload | CardPayload | WatchlistPayload;

/** Why there is no data. */
export type MissingState = 'signed_out' | 'list_missing' | 'card_missing' | 'watchlist_missing';
