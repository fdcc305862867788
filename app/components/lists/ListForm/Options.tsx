import type { ComponentProps, ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { Switch } from '@app/components/ui/Switch';
import { CustomText } from '@app/components/ui/Text';
import styles from './Options.module.css';

/** The rows of options and actions in a dialog about lists. */
export const ListFormOptions = (props: ComponentProps<'div'>) => (
  <div {...props} className={styles.options} />
);

interface OptionProps extends PressableProps {
  icon: GlyphName;
  label: string;
  hint?: string | null;
  /** Stands at the row's end and shows the option's state, such as a switch. */
  end: ReactNode;
}

export const ListFormOption = ({ icon, label, hint, end, ...rest }: OptionProps) => (
  <Pressable {...rest} className={styles.option}>
    <span className={styles.icon}>
      <MaterialDesignIcons name={icon} size={18} />
    </span>
    <span className={styles.texts}>
      <CustomText variant="bodyMedium" numberOfLines={2}>
        {label}
      </CustomText>
      {hint && (
        <CustomText variant="caption" className={styles.hint}>
          {hint}
        </CustomText>
      )}
    </span>
    {end}
  </Pressable>
);

interface PrivateRowProps {
  title: string;
  description: string;
  isPrivate: boolean;
  onToggle: () => void;
  /** The option's state isn't known yet, so it can't be changed. */
  disabled?: boolean;
}

export const PrivateRow = ({ title, description, isPrivate, onToggle, disabled }: PrivateRowProps) => (
  <ListFormOption
    role="switch"
    aria-checked={isPrivate}
    disabled={disabled}
    icon={isPrivate ? 'lock-outline' : 'lock-open-variant-outline'}
    label={title}
    hint={description}
    end={<Switch on={isPrivate} />}
    onPress={onToggle}
  />
);
