import type { GlyphName } from '@app/components/ui/Icon';
import { AnchoredMenu } from '@app/components/ui/SelectMenu';
import { useTranslation } from '@app/lib/i18n';
import { MenuOption } from './menuPieces';
import { SheetHeaderButton } from './SheetHeader';

export interface SheetSortOption<Value extends string> {
  value: Value;
  label: string;
  icon: GlyphName;
}

interface Props<Value extends string> {
  /** The first is the usual order. */
  options: readonly SheetSortOption<Value>[];
  value: Value;
  /** Told of every choice, also of the order that it is in. */
  onChange: (value: Value) => void;
  /** Tells screen readers which list is sorted. */
  label: string;
}

/** The order of a sheet's list, in its head. */
export function SheetSortMenu<Value extends string>({ options, value, onChange, label }: Props<Value>) {
  const { t } = useTranslation();
  const current = options.find((option) => option.value === value) ?? options[0]!;
  const isUsual = value === options[0]!.value;
  return (
    <AnchoredMenu
      testID="sheet-sort"
      anchor={({ expanded, onOpen }) => (
        <SheetHeaderButton
          icon={isUsual ? 'sort' : current.icon}
          tone={isUsual ? 'neutral' : 'primary'}
          accessibilityLabel={t('a11y.sortOption', { field: label, order: current.label })}
          expanded={expanded}
          onPress={onOpen}
        />
      )}
    >
      {(close) =>
        options.map((option) => (
          <MenuOption
            key={option.value}
            icon={option.icon}
            label={option.label}
            selected={option === current}
            onPress={() => {
              close();
              onChange(option.value);
            }}
          />
        ))
      }
    </AnchoredMenu>
  );
}
