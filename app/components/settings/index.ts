export {
  DEPENDENT_ROW_INDENT,
  LinkRow,
  NavDivider,
  ROW_ICON_SIZE,
  RowDivider,
  SectionCard,
  SectionHeader,
  SwitchRow,
} from './settingsRows';
export { NavRow, ValueRow } from './ValueRow';
