/**
 * The latest exchange rates of the US dollar. They are stored on the device for all its users, so that prices can be
 * converted without a network.
 */
import { keyValueStore } from '@platform/keyValue';
import { useSyncExternalStore } from 'react';
import { createSignal } from '@platform/signal';
import { readStoredJson } from '@app/utils/storedJson';
import { anything, fieldsOf, numberOrNull } from '@app/utils/validation';

/** Units for one US dollar, by currency code. */
export type Quotes = Readonly<Record<string, number>>;

const KEY = 'fx.quotes';

interface FxQuotes {
  /** When quotes were last stored, in milliseconds since the epoch. */
  at: number | null;
  quotes: Quotes;
}

let cached: FxQuotes | undefined;
let version = 0;
const quotesChanged = createSignal();

const known = (): FxQuotes => (cached ??= load());

function load(): FxQuotes {
  const { at, quotes } = fieldsOf(readStoredJson(KEY, anything));
  return { at: numberOrNull(at), quotes: validQuotes(quotes) };
}

/** The usable ones of what came from outside. */
function validQuotes(given: unknown): Quotes {
  return Object.fromEntries(
    Object.entries(fieldsOf(given)).flatMap(([code, value]) => {
      const rate = readRate(value);
      return /^[A-Z]{3}$/.test(code) && rate !== null ? [[code, rate]] : [];
    }),
  );
}

export function readRate(value: unknown): number | null {
  const rate = typeof value === 'string' ? parseFloat(value) : value;
  return typeof rate === 'number' && Number.isFinite(rate) && rate > 0 ? rate : null;
}

export const getQuotes = (): Quotes => known().quotes;
export const getQuotesAt = (): number | null => known().at;

export const displayRate = (code: string): number | undefined => (code === 'USD' ? 1 : getQuotes()[code]);

/** Null when the amount can't be converted. An amount without a currency is in dollars. */
export function toUsd(amount: number, code: string | null): number | null {
  if (!Number.isFinite(amount)) return null;
  const rate = displayRate(code ?? 'USD');
  return rate === undefined ? null : amount / rate;
}

/** Takes over what is usable; currencies that are missing keep their quote. */
export function setQuotes(input: unknown): void {
  const heard = validQuotes(input);
  if (Object.keys(heard).length === 0) return;
  const former = getQuotes();
  const changed = Object.entries(heard).some(([code, rate]) => former[code] !== rate);
  cached = { at: Date.now(), quotes: changed ? { ...former, ...heard } : former };
  keyValueStore().set(KEY, JSON.stringify(cached));
  if (!changed) return;
  version += 1;
  quotesChanged.emit();
}

/** Calls the listener whenever a quote has changed; returns an unsubscribe function. */
export const subscribeFx = quotesChanged.subscribe;

/** Grows with every change of a quote. */
export const getFxVersion = (): number => version;
export const useFxVersion = (): number => useSyncExternalStore(subscribeFx, getFxVersion);

let converter = { version: -1, convert: toUsd };

function currentConverter(): typeof toUsd {
  const version = getFxVersion();
  if (converter.version !== version)
    converter = { version, convert: (amount, currency) => toUsd(amount, currency) };
  return converter.convert;
}

/** `toUsd`, as a new function whenever rates have changed: values that were made with it are made again. */
export const useToUsd = (): typeof toUsd => useSyncExternalStore(subscribeFx, currentConverter);
