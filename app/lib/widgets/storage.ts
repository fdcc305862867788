/**
 * Where the app and its home-screen widgets meet: a store of their own. Widgets are drawn without the app's state and
 * without a session, so whatever they know of the user stands here. What can't be read counts as absent.
 */
import { keyValueStore } from '@platform/keyValue';
import { isSafeId } from '@app/lib/catalog/regions';
import { readStoredJson } from '@app/utils/storedJson';
import { isObject, where, type Fields } from '@app/utils/validation';
import {
  isWidgetConfig,
  PENDING_PIN_TTL_MS,
  type PendingPin,
  type StoredPayload,
  type WidgetConfig,
  type WidgetDisplay,
  type WidgetOptions,
} from './records';

const store = keyValueStore('widgets');

const PAYLOAD = 'payload:';

/**
 * Null removes the key, so that a cleared value reads as absent and not as some stored text.
 */
const setOrRemove = (key: string, value: string | null) =>
  value === null ? store.remove(key) : store.set(key, value);

/** The stored object, if it passes the check. */
const read = <Record>(key: string, isValid: (value: Fields) => boolean): Record | null =>
  readStoredJson(
    key,
    where<Record>((value) => isObject(value) && isValid(value)),
    store,
  );

const write = (key: string, value: object) => store.set(key, JSON.stringify(value));

const areTexts = (...values: unknown[]) => values.every((value) => typeof value === 'string');

/**
 * Texts such as the token and language are stored as they are, everything else as JSON that is
 * checked again on reading. Getters for JSON therefore return null for a broken entry, and callers
 * need only handle null.
 */
export const widgetStorage = {
  getToken: (): string | null => store.getText('token'),
  setToken: (token: string | null): void => setOrRemove('token', token),

  /** The id of the user to whom the token belongs. */
  getTokenUserId: (): string | null => store.getText('tokenUserId'),
  // Kept apart from the token, so whoever stores or clears a token for a user has to set both.
  setTokenUserId: (userId: string | null): void => setOrRemove('tokenUserId', userId),

  getLanguage: (): string | null => store.getText('language'),
  setLanguage: (language: string): void => store.set('language', language),

  getDisplay: (): WidgetDisplay | null =>
    read('display', ({ symbol, numberLocale }) => areTexts(symbol, numberLocale)),
  setDisplay: (display: WidgetDisplay): void => write('display', display),

  getOptions(): WidgetOptions | null {
    const options = read<WidgetOptions>('options', ({ lists }) => Array.isArray(lists));
    // Only lists is required. An entry without a watchlists array still counts and gets an empty
    // one, so callers can go through both.
    return options && { ...options, watchlists: Array.isArray(options.watchlists) ? options.watchlists : [] };
  },
  setOptions: (options: WidgetOptions): void => write('options', options),

  // The time can be passed in, which lets tests choose it. An expired card is reported as null but
  // stays stored until it is cleared or replaced.
  getPendingPin(now = Date.now()): PendingPin | null {
    const pin = read<PendingPin & { at: number }>(
      'pendingPin',
      ({ itemId, at, name, setName, number }) =>
        isSafeId(itemId) && typeof at === 'number' && areTexts(name, setName, number),
    );
    if (!pin) return null;
    // The time belongs to the stored entry alone and is taken off before the card is handed out.
    const { at, ...card } = pin;
    // Exactly ten minutes still counts. The first condition rejects a card from the future, which
    // would otherwise outlast its limit if the clock was set back.
    return at <= now && now - at <= PENDING_PIN_TTL_MS ? card : null;
  },
  // There is one key for all cards, so a second request replaces the card that was waiting.
  setPendingPin: (pin: PendingPin, now = Date.now()): void => write('pendingPin', { ...pin, at: now }),
  clearPendingPin: (): void => store.remove('pendingPin'),

  // Each widget has its own key, here and for payloads, so changing one leaves the others alone.
  getConfig: (widgetId: number): WidgetConfig | null => read(`config:${widgetId}`, isWidgetConfig),
  setConfig: (widgetId: number, config: WidgetConfig): void => write(`config:${widgetId}`, config),

  // The choice inside must pass the same check as a stored config, so it can be handed to
  // sameConfig without further tests.
  getPayload: (widgetId: number): StoredPayload | null =>
    read(PAYLOAD + widgetId, ({ config, json }) => typeof json === 'string' && isWidgetConfig(config)),
  // The payload's json is already a text and is encoded once more inside this object, so reading
  // gives back a text that still has to be parsed.
  setPayload: (widgetId: number, payload: StoredPayload): void => write(PAYLOAD + widgetId, payload),
  clearPayload: (widgetId: number): void => store.remove(PAYLOAD + widgetId),
  // Finds the payloads by their key prefix, as no list of widget ids is kept. Choices have another
  // prefix and remain.
  clearPayloads: (): void => store.keys(PAYLOAD).forEach((key) => store.remove(key)),

  // Forgets the widget's choice along with its payload, whereas clearPayload keeps the choice.
  clearEntry(widgetId: number): void {
    store.remove(`config:${widgetId}`);
    store.remove(PAYLOAD + widgetId);
  },

  /** Left by an earlier version. */
  removeLegacyCardIndexKeys(): void {
    store.remove('cardIndexKey');
    store.remove('cardIndexHash');
  },
};
