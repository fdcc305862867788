/** The state in which a widget's configuration screen opens. */
import type { CardPayload } from '@formats/widgetData';
import {
  defaultConfig,
  type WidgetSearchItem,
  type WidgetConfig,
  type WidgetOption,
} from '@app/lib/widgets/records';
import { widgetStorage } from '@app/lib/widgets/storage';

interface StartState {
  config: WidgetConfig;
  /** The chosen card, as far as it is known before the first search. */
  fallback: WidgetSearchItem | null;
}

export function initialState(
  widgetId: number,
  provider: string,
  lists: readonly WidgetOption[],
  watchlists: readonly WidgetOption[],
): StartState {
  const config = widgetStorage.getConfig(widgetId) ?? defaultConfig(provider);
  // Without any options the choice stays: there may simply be no data on the device yet.
  const isGone = (id: number | null, options: readonly WidgetOption[]) =>
    id !== null && options.length > 0 && !options.some((option) => option.id === id);
  switch (config.kind) {
    case 'portfolio':
      return { config: isGone(config.listId, lists) ? { ...config, listId: null } : config, fallback: null };
    case 'watchlist': {
      const isMissing = isGone(config.watchlistId, watchlists);
      return { config: isMissing ? { ...config, watchlistId: null } : config, fallback: null };
    }
    case 'movers':
      return { config, fallback: null };
    case 'card': {
      const pin = widgetStorage.getPendingPin();
      const { itemId } = config;
      if (itemId === null && !pin) return { config, fallback: null };
      if (itemId === null) {
        const name = pin!.name || nameless(pin!.itemId).name;
        return { config: { ...config, itemId: pin!.itemId }, fallback: { ...pin!, name } };
      }
      const isPinned = pin?.itemId === itemId && pin.name !== '';
      return { config, fallback: isPinned ? pin : { ...nameless(itemId), ...lastSeen(widgetId, itemId) } };
    }
  }
}

/** The name of the card as the widget last showed it. */
function lastSeen(widgetId: number, itemId: number): Partial<WidgetSearchItem> {
  try {
    const payload = JSON.parse(widgetStorage.getPayload(widgetId)?.json ?? 'null') as Partial<CardPayload>;
    if (payload?.type !== 'card' || payload.itemId !== itemId || typeof payload.name !== 'string') return {};
    return { name: payload.name, setName: typeof payload.setName === 'string' ? payload.setName : '' };
  } catch {
    return {};
  }
}

/** A stand-in for a card of which only the id is known. */
export const nameless = (itemId: number): WidgetSearchItem => ({
  itemId,
  name: `#${itemId}`,
  setName: '',
  number: '',
});
