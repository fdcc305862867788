/** What a copy is worth. The rule itself is shared with the backend, which tells what a collection was worth before. */
export {
  conditionMultiplier,
  finite,
  isConditionAdjusted,
  marketPriceOf,
  roundMarket,
  rowUnitValueUsd,
  type ItemPriceInput,
  type RowValueInput,
  type ToUsd,
} from '@formats/copyValue';
