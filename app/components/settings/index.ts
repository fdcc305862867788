export {
  DEPENDENT_ROW_INDENT,
  LinkRow,
  NavDivider,
  PermissionHintRow,
  ROW_ICON_SIZE,
  RowDivider,
  SectionCard,
  SectionHeader,
  SwitchRow,
} from './settingsRows';
export { NavRow, UnusableRow, ValueRow } from './ValueRow';
