/** The currencies that amounts are shown and entered in, and what they are worth. */
export {
  currencyEntry,
  isSupportedCurrency,
  SUPPORTED_CURRENCIES,
  type DisplayCurrency,
} from './currencyTable';
export {
  displayRate,
  getFxVersion,
  getQuotes,
  getQuotesAt,
  readRate,
  setQuotes,
  subscribeFx,
  toUsd,
  useFxVersion,
  useToUsd,
  type Quotes,
} from './fxQuotes';
export { countryToCurrency, getLocaleCurrency } from './localeCurrency';
export * from './currencyAccount';
export { clearPendingCurrency, peekPendingCurrency, setPendingCurrency } from './pendingCurrency';
