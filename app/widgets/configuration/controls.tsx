/** The controls of the widgets' configuration screen. */
import type { ReactNode } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { moveFocus } from '@app/components/ui/roving';
import { classNames } from '@app/utils/classNames';
import styles from './configuration.module.css';

export const Heading = ({ children }: { children: ReactNode }) => (
  <h2 className={styles.heading}>{children}</h2>
);

/**
 * What a row and a chip share, so that `Choices` can use either with the same props.
 */
interface OptionProps {
  label: string;
  selected: boolean;
  /** Whether the Tab key reaches this option. The others are reached by the arrow keys (roving tabindex). */
  reachable: boolean;
  onPress: () => void;
}

interface RowProps extends OptionProps {
  /**
   * An empty text counts as none and adds no second line.
   */
  detail?: string;
  /**
   * Takes the place of `label` as the accessible name. Without it the name leaves out `detail`.
   */
  accessibilityLabel?: string;
}

/**
 * Keeps no state of its own. The parent has to make one row of each group reachable: with none,
 * the Tab key would pass the group by.
 */
export const Row = ({ label, detail, selected, reachable, accessibilityLabel, onPress }: RowProps) => (
  <Pressable
    role="radio"
    aria-checked={selected}
    tabIndex={reachable ? 0 : -1}
    accessibilityLabel={accessibilityLabel ?? label}
    className={styles.row}
    onPress={onPress}
  >
    <MaterialDesignIcons
      name={selected ? 'radiobox-marked' : 'radiobox-blank'}
      size={22}
      className={styles.mark}
    />
    <span className={styles.lines}>
      <span dir="auto" className={styles.label}>
        {label}
      </span>
      {detail && (
        <span dir="auto" className={styles.detail}>
          {detail}
        </span>
      )}
    </span>
  </Pressable>
);

export const Chip = ({ label, selected, reachable, onPress }: OptionProps) => (
  <Pressable
    role="radio"
    aria-checked={selected}
    tabIndex={reachable ? 0 : -1}
    className={styles.chip}
    onPress={onPress}
  >
    <span className={styles.label}>{label}</span>
  </Pressable>
);

interface ChoicesProps<Value> {
  heading: string;
  options: readonly (readonly [value: Value, label: string])[];
  value: Value;
  /**
   * Also called when the option already chosen is pressed again, so it must bear repeats.
   */
  onChoose: (value: Value) => void;
  /** Shows the options as chips beside each other instead of rows. */
  chips?: boolean;
}

/** A group of radio buttons under a heading. */
export function Choices<Value extends string | number | null>({
  heading,
  options,
  value,
  onChoose,
  chips = false,
}: ChoicesProps<Value>) {
  // Capitalised because JSX takes a lower-case name for an HTML element.
  const Option = chips ? Chip : Row;
  // False where the value isn't among the options, such as 6 when only `null` is offered. The
  // first option is then the reachable one, as the keyboard couldn't enter the group otherwise.
  const isAnyChosen = options.some(([option]) => option === value);
  // An arrow key moves the focus and clicks the option it lands on, so the choice follows the
  // focus. Where `moveFocus` gives no element, nothing is chosen.
  return (
    <>
      <Heading>{heading}</Heading>
      <div
        role="radiogroup"
        aria-label={heading}
        className={chips ? styles.chips : styles.rows}
        onKeyDown={(event) => moveFocus(event, '[role=radio]')?.click()}
      >
        {options.map(([option, label], index) => (
          <Option
            key={String(option)}
            label={label}
            selected={option === value}
            reachable={isAnyChosen ? option === value : index === 0}
            onPress={() => onChoose(option)}
          />
        ))}
      </div>
    </>
  );
}

interface ActionProps {
  label: string;
  primary?: boolean;
  onPress: () => void;
}

export const Action = ({ label, primary = false, onPress }: ActionProps) => (
  <Pressable className={classNames(styles.action, primary && styles.primary)} onPress={onPress}>
    {label}
  </Pressable>
);
