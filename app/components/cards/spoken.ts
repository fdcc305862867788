/** The labels of cells for screen readers. */
import type { Translate } from '@app/lib/i18n';

/** Parts that don't apply are left out. */
export const cellLabel = (head: string, parts: readonly (string | false | null | undefined)[]): string =>
  [head, ...parts.filter(Boolean)].join(', ');

export function cellHint(t: Translate, isSelectMode: boolean, hasLongPress: boolean): string {
  if (isSelectMode) return t('components.cardsFlatlist.hintToggle');
  return t(hasLongPress ? 'components.bottomSheetCards.rowHint' : 'components.cardsFlatlist.hintOpen');
}

/** A selected cell says so by its state. */
export const selectionPart = (t: Translate, isSelectMode: boolean, isSelected: boolean): string | null =>
  isSelectMode && !isSelected ? t('components.cardsFlatlist.notSelected') : null;
