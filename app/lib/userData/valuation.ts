/** Values copies. The rule itself is shared with the backend, which computes past values of the collection by it. */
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
