export {
  DEPENDENT_ROW_INDENT,
  NavDivider,
  PermissionHintRow,
  ROW_ICON_SIZE,
  RowDivider,
  SectionCard,
  SectionHeader,
  SwitchRow,
} from './settingsRows';
export { LinkRow, NavRow, UnusableRow, ValueRow } from './ValueRow';
