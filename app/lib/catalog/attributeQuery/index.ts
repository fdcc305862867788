export {
  chipSectionShown,
  filterTriggerDisabled,
  selectedCount,
  type ChipEntry,
} from '@app/lib/cardFilter/filterBadge';
export {
  buildAttributeFilter,
  parseAttributeQuery,
  SEALED_TYPE_ATTRIBUTE,
  sealedTypeOfQuery,
  type AttributeFilter,
  type AttributeQuery,
} from './query';
