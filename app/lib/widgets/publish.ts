/**
 * Writes what the home-screen widgets need to know: the user's language and currency, and the lists that a widget can
 * be set to.
 */
import { convertUsd, getLocaleFromCurrency } from '@app/lib/i18n';
import { isByTotal, sortLists, sortWatchlistIds } from '@app/lib/lists/ordering';
import {
  getListRecords,
  getListTotals,
  getSyncState,
  getWatchlistItemCounts,
  getWatchlists,
} from '@app/lib/userData/reads';
import type { AppState } from '@app/store/handle';
import type { WidgetDisplay, WidgetOption, WidgetOptions } from './records';
import { widgetStorage } from './storage';

export interface WidgetSnapshot extends WidgetOptions {
  signedIn: boolean;
  /** The data on the device is the signed-in user's. */
  ownerMatches: boolean;
  language: string;
  display: WidgetDisplay;
}

export function snapshotFromState({ loginReducer, i18nReducer, listReducer }: AppState): WidgetSnapshot {
  const { isLoggedIn, uid, currency } = loginReducer;
  const signedIn = isLoggedIn === true;
  const language = i18nReducer.language || 'en';
  const order = listReducer.sortOrderLists ?? '';
  return {
    signedIn,
    ownerMatches: signedIn && Boolean(uid) && getSyncState().userId === uid,
    language,
    display: {
      symbol: currency?.symbol || '$',
      rate: convertUsd(1, currency),
      code: /^[A-Z]{3}$/.test(currency?.code) ? currency.code : 'USD',
      numberLocale: getLocaleFromCurrency(),
      preferLocalNames: language === 'zh' || language === 'zh-TW',
    },
    lists: listOptions(order),
    watchlists: watchlistOptions(order),
  };
}

/** Until the backend has confirmed it, only this device knows a list. */
const isConfirmed = (id: string) => /^[1-9]\d*$/.test(id);

function listOptions(order: string): WidgetOption[] {
  const lists = getListRecords().filter(({ id }) => isConfirmed(id));
  const records = new Map(lists.map((list) => [list.id, list]));
  const totals = isByTotal(order) ? getListTotals() : new Map<string, number>();
  return sortLists([...records.keys()], order, records, totals).map((id) => ({
    id: Number(id),
    name: records.get(id)!.name,
  }));
}

function watchlistOptions(order: string): WidgetOption[] {
  const watchlists = new Map([...getWatchlists()].filter(([id]) => isConfirmed(id)));
  const counts = isByTotal(order) ? getWatchlistItemCounts() : undefined;
  return sortWatchlistIds(watchlists, new Map(), order, (id) => counts?.get(id) ?? 0).map((id) => ({
    id: Number(id),
    name: watchlists.get(id)!.name ?? '',
  }));
}

export function writeSharedData({
  ownerMatches,
  language,
  display,
  lists,
  watchlists,
}: WidgetSnapshot): void {
  widgetStorage.setDisplay(display);
  widgetStorage.setLanguage(language);
  // While the device still holds another user's data, its names are nobody else's business.
  widgetStorage.setOptions(ownerMatches ? { lists, watchlists } : { lists: [], watchlists: [] });
}
