import { memo, type ReactNode } from 'react';
import { Divider } from '@app/components/ui/placeholders';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { Switch } from '@app/components/ui/Switch';
import { CustomText } from '@app/components/ui/Text';
import { updateSetting } from '@app/actions/scannerActions';
import { defaultSettings, type ScannerSettings } from '@app/config/scannerSettings';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { classNames } from '@app/utils/classNames';
import styles from './settings.module.css';

const CARD_INSET = 16;
/** The indentation of a row that depends on the one above, and of the line between them. */
export const DEPENDENT_ROW_INDENT = 16;
export const ROW_ICON_SIZE = 22;

export const Chevron = () => <MaterialDesignIcons name="chevron-right" className={styles.chevron} />;

export const SectionHeader = ({ label, note }: { label: string; note?: string }) => (
  <div className={styles.header}>
    <CustomText as="h2" className={styles.headerLabel}>
      {label}
    </CustomText>
    {note && <CustomText variant="caption">{note}</CustomText>}
  </div>
);

interface SectionCardProps {
  children: ReactNode;
  /** Without room of its own around the rows, for cards of navigation rows. */
  flush?: boolean;
}

export const SectionCard = ({ children, flush }: SectionCardProps) => (
  <div className={styles.card} data-flush={flush ? '' : undefined}>
    {children}
  </div>
);

export const RowDivider = ({ indent }: { indent?: number }) => (
  <div style={{ marginInlineStart: indent }}>
    <Divider className={styles.rowDivider} />
  </div>
);

export const NavDivider = () => <Divider className={styles.navDivider} />;

type SwitchSetting = {
  [Key in keyof ScannerSettings]: ScannerSettings[Key] extends boolean ? Key : never;
}[keyof ScannerSettings];

interface SwitchRowProps {
  heading: string;
  description?: string;
  /** The camera setting that the row shows and changes, where no value and no change are given. */
  settingName?: SwitchSetting;
  value?: boolean | null;
  /** Told of the value that the user wants; the row shows it once it has become so. */
  onValueChange?: (value: boolean) => void;
  disabled?: boolean;
  indent?: number;
}

export const SwitchRow = memo(function SwitchRow({
  heading,
  description,
  settingName,
  value,
  onValueChange,
  disabled = false,
  indent = 0,
}: SwitchRowProps) {
  const dispatch = useAppDispatch();
  const setting = useAppState(
    ({ cardScannerReducer: { settings } }) =>
      settingName && (settings[settingName] ?? defaultSettings[settingName]),
  );
  const isOn = value ?? setting ?? false;
  const toggle = () => {
    if (onValueChange) onValueChange(!isOn);
    else if (settingName) dispatch(updateSetting(settingName, !isOn));
  };
  return (
    <Pressable
      role="switch"
      aria-checked={isOn}
      accessibilityLabel={heading}
      aria-description={description}
      disabled={disabled}
      onPress={toggle}
      className={classNames(styles.row, styles.switchRow)}
      style={{ paddingInlineStart: CARD_INSET + indent }}
    >
      <CustomText className={styles.heading}>{heading}</CustomText>
      <Switch on={isOn} />
      {description && <CustomText className={styles.description}>{description}</CustomText>}
    </Pressable>
  );
});

interface PermissionHintProps {
  heading: string;
  description: string;
  onPress: () => void;
}

/** Stands where settings would be without effect, and leads to what has to be allowed first. */
export const PermissionHintRow = ({ heading, description, onPress }: PermissionHintProps) => (
  <Pressable
    accessibilityLabel={heading}
    aria-description={description}
    onPress={onPress}
    className={classNames(styles.row, styles.switchRow, styles.hint)}
    testID="socialNotificationsPermission"
  >
    <CustomText className={styles.heading}>{heading}</CustomText>
    <Chevron />
    <CustomText className={styles.description}>{description}</CustomText>
  </Pressable>
);
