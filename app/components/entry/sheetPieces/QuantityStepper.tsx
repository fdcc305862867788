import { useState } from 'react';
import { announce } from '@platform/announce';
import { IconButton } from '@app/components/ui/IconButton';
import { useTranslation } from '@app/lib/i18n';
import { digitsIn } from '@app/utils/typedDigits';
import styles from './sheetPieces.module.css';

const STEPS: Readonly<Record<string, number>> = { ArrowUp: 1, ArrowDown: -1 };

interface Props {
  /** May lie above `max`: it then stays as it is, or comes down one by one. */
  value: number;
  min: number;
  max: number;
  onChange: (value: number) => void;
  inputTestID?: string;
  /** Shown in place of a quantity that can't be changed now. */
  lockedValue?: string;
  /** Names the counted thing, where a sheet has several steppers. */
  subject?: string;
  /** A field that is left empty returns to its former quantity instead of the minimum. */
  keepsEmptied?: boolean;
}

/** A quantity within bounds: a button on either side, and a field for those who know the number. */
export function QuantityStepper({
  value,
  min,
  max,
  onChange,
  inputTestID,
  lockedValue,
  subject,
  keepsEmptied,
}: Props) {
  const { t } = useTranslation();
  const [text, setText] = useState(String(value));
  const [seen, setSeen] = useState(value);
  if (value !== seen) {
    setSeen(value);
    setText(String(value));
  }

  const locked = lockedValue !== undefined;
  const about = (withSubject: string, alone: string) =>
    subject ? t(withSubject, { variant: subject }) : t(alone);

  function commit(wanted: number) {
    const quantity = Math.max(min, Math.min(Math.max(max, value), wanted));
    setText(String(quantity));
    onChange(quantity);
  }

  /** Announces the new quantity: screen readers only do that by themselves for the field, not after a button. */
  function press(step: 1 | -1) {
    commit(value + step);
    announce(t('a11y.quantity', { qty: value + step }));
  }

  function type(typed: string) {
    const digits = digitsIn(typed);
    if (digits) commit(Math.min(max, Number(digits)));
    else setText('');
  }

  return (
    <div className={styles.stepper}>
      <IconButton
        icon="minus"
        size={22}
        disabled={locked || value <= min}
        onPress={() => press(-1)}
        accessibilityLabel={about(
          'components.collectionContainer.removeVariantA11y',
          'components.counterButton.decreaseCount',
        )}
      />
      <input
        role="spinbutton"
        inputMode="numeric"
        autoComplete="off"
        className={styles.quantity}
        aria-label={about('components.quickAdd.quantityA11y', 'components.collectionEntry.quantity')}
        aria-valuemin={min}
        aria-valuemax={max}
        aria-valuenow={value}
        readOnly={locked}
        value={lockedValue ?? text}
        onFocus={(event) => event.target.select()}
        onChange={(event) => type(event.target.value)}
        onKeyDown={(event) => {
          const step = STEPS[event.key];
          if (!step || locked) return;
          event.preventDefault();
          commit(value + step);
        }}
        onBlur={() => {
          if (locked || text !== '') return;
          if (keepsEmptied) setText(String(value));
          else commit(min);
        }}
        data-testid={inputTestID}
      />
      <IconButton
        icon="plus"
        size={22}
        disabled={locked || value >= max}
        onPress={() => press(1)}
        accessibilityLabel={about(
          'components.collectionContainer.addVariantA11y',
          'components.counterButton.increaseCount',
        )}
      />
    </div>
  );
}
