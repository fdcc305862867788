import { seedOf } from './dice.ts';
import { DAY, dayOf, type Moment } from './moments.ts';
import { wave } from './wave.ts';

/** The usual exchange rates for one US dollar. */
export const RATES: Record<string, number> = {
  USD: 1,
  EUR: 0.87,
  GBP: 0.76,
  JPY: 151,
  CAD: 1.39,
  AUD: 1.53,
  CHF: 0.8,
  CNY: 7.12,
  HKD: 7.79,
  SGD: 1.3,
  SEK: 9.5,
  KRW: 1420,
  NOK: 10.1,
  NZD: 1.74,
  INR: 88,
  MXN: 18.5,
  TWD: 31,
  ZAR: 17.3,
  BRL: 5.4,
  DKK: 6.5,
  PLN: 3.7,
  THB: 32.6,
  ILS: 3.3,
  TRY: 42,
  CZK: 21.2,
  PHP: 58.5,
  IDR: 16600,
  CLP: 945,
  ARS: 1450,
  COP: 3880,
  MYR: 4.2,
  PEN: 3.4,
  HUF: 338,
  RON: 4.43,
  AED: 3.6725,
  SAR: 3.75,
  VND: 26300,
};

/** The exchange rate for one US dollar on that day, which varies a little; null for an unknown currency. */
export function exchangeRate(currency: string, at: Moment): number | null {
  const usual = Object.hasOwn(RATES, currency) ? RATES[currency]! : null;
  if (usual === null || currency === 'USD') return usual;
  const seed = seedOf(currency);
  const drift = 0.03 * wave(seed, at / DAY / 240) + 0.004 * wave(seed + 1, dayOf(at));
  return Number((usual * Math.exp(drift)).toPrecision(6));
}
