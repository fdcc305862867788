export { chipSectionShown, filterTriggerDisabled, selectedCount, type ChipEntry } from './filterBadge';
export {
  buildAttributeFilter,
  parseAttributeQuery,
  SEALED_TYPE_ATTRIBUTE,
  sealedTypeOfQuery,
  type AttributeFilter,
  type AttributeQuery,
} from './query';
