/*
 * Draws a single option with its icon and label, and a group that holds radio options together.
 * Neither keeps any state: the parent says what is selected and hears of each press. The role that
 * an option takes from its kind is also what the group's key handler selects by, so changing the
 * one means changing the other.
 */
import type { ReactNode } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { moveFocus } from '@app/components/ui/roving';
import { CustomText } from '@app/components/ui/Text';
import styles from './ReportSheet.module.css';

/**
 * Looked up by kind, then by state: a ticked checkbox gives "checkbox-marked". The keys double as
 * ARIA roles.
 */
const ICONS = {
  radio: { on: 'radiobox-marked', off: 'radiobox-blank' },
  checkbox: { on: 'checkbox-marked', off: 'checkbox-blank-outline' },
} as const;

interface Props {
  label: string;
  selected: boolean;
  kind: keyof typeof ICONS;
  onPress: () => void;
}

export const Choice = ({ label, selected, kind, onPress }: Props) => (
  <Pressable role={kind} aria-checked={selected} className={styles.choice} onPress={onPress}>
    <MaterialDesignIcons
      name={ICONS[kind][selected ? 'on' : 'off']}
      size={22}
      color={selected ? 'var(--primary)' : 'var(--subtle-text)'}
    />
    <CustomText dir="auto" numberOfLines={1}>
      {label}
    </CustomText>
  </Pressable>
);

/** A group of radio buttons. The text above them tells what they are about. */
export const Choices = ({ lead, children }: { lead: string; children: ReactNode }) => (
  <div
    role="radiogroup"
    aria-label={lead}
    className={styles.choices}
    onKeyDown={(event) => moveFocus(event, '[role=radio]')}
  >
    <CustomText aria-hidden className={styles.lead}>
      {lead}
    </CustomText>
    {children}
  </div>
);
