/*
 * Shows the export options as a group of radio buttons. The choice lives with the parent: a press
 * reports the value through onChoose, and the mark moves when chosen comes back changed. Key
 * presses on the group go to moveFocus, which finds the options by their radio role, so that role
 * has to stay on them.
 */
import { ListFormOption, ListFormOptions } from '@app/components/lists/ListForm';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { moveFocus } from '@app/components/ui/roving';
import type { ExportOption, Option } from './useExportOptions';

interface Props {
  options: readonly ExportOption[];
  chosen: Option;
  onChoose: (option: Option) => void;
  /** The id of the element that names the choice. */
  labelledBy: string;
}

export function OptionPicker({ options, chosen, onChoose, labelledBy }: Props) {
  return (
    <ListFormOptions
      role="radiogroup"
      aria-labelledby={labelledBy}
      onKeyDown={(event) => moveFocus(event, '[role=radio]')}
    >
      {options.map(({ value, label, icon, count, disabled }) => {
        const isChosen = value === chosen;
        // The count is read out with the label, as in "Scan list, 3 cards". An option without a
        // count is read by its label alone.
        return (
          <ListFormOption
            key={value}
            role="radio"
            aria-checked={isChosen}
            disabled={disabled}
            accessibilityLabel={count ? `${label}, ${count}` : label}
            icon={icon}
            label={label}
            hint={count}
            end={
              <MaterialDesignIcons
                name={isChosen ? 'radiobox-marked' : 'radiobox-blank'}
                color={isChosen ? 'var(--primary)' : 'var(--subtle-text)'}
              />
            }
            onPress={() => onChoose(value)}
          />
        );
      })}
    </ListFormOptions>
  );
}
