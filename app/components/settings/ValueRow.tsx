/*
 * Draws the rows of a settings card that show text or lead on, while switches and dividers come
 * from settingsRows. ValueRow picks its element by whether it got a handler, and NavRow is the
 * compact form with an icon, which LinkRow narrows to three props. None of them keeps state: what
 * they show and what a press does come from the parent through props.
 */
import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { Chevron, ROW_ICON_SIZE } from './settingsRows';
import styles from './settings.module.css';

interface ValueRowProps {
  heading: string;
  value?: string;
  /** A second line beneath the value. */
  detail?: string;
  /** Without one the row only tells. */
  onPress?: () => void;
  /**
   * Replaces the whole spoken text, so value and detail are no longer read out unless it contains
   * them.
   */
  accessibilityLabel?: string;
  testID?: string;
}

export function ValueRow({ heading, value, detail, onPress, accessibilityLabel, testID }: ValueRowProps) {
  // Joins the parts that are there: "Zoom", "2x" and "Back camera" become "Zoom: 2x, Back camera",
  // and without the value "Zoom, Back camera". An empty value or detail is skipped like a missing
  // one, but an empty accessibilityLabel still wins, since ?? gives way only to null and
  // undefined.
  const spoken = accessibilityLabel ?? `${heading}${value ? `: ${value}` : ''}${detail ? `, ${detail}` : ''}`;
  const content = (
    <span className={styles.texts}>
      <CustomText className={styles.heading}>{heading}</CustomText>
      {(value || detail) && (
        <span className={styles.values}>
          {value && (
            <CustomText numberOfLines={3} minimumFontScale={0.8} className={styles.value}>
              {value}
            </CustomText>
          )}
          {detail && (
            <CustomText numberOfLines={2} minimumFontScale={1} className={styles.detail}>
              {detail}
            </CustomText>
          )}
        </span>
      )}
    </span>
  );
  // A plain div needs the group role for its aria-label to count, and takes the test id as a data
  // attribute.
  if (!onPress)
    return (
      <div role="group" aria-label={spoken} className={styles.row} data-testid={testID}>
        {content}
      </div>
    );
  return (
    <Pressable accessibilityLabel={spoken} onPress={onPress} className={styles.row} testID={testID}>
      {content}
      <Chevron />
    </Pressable>
  );
}

interface NavRowProps {
  icon: GlyphName;
  label: string;
  onPress: () => void;
  /**
   * Stands between the label and the chevron.
   */
  trailing?: ReactNode;
  /** Says that another screen opens. */
  chevron?: boolean;
  /** Tints the icon and the words. */
  color?: string;
  /**
   * Reaches Pressable through the rest props, together with onPress and testID.
   */
  accessibilityLabel?: string;
  testID?: string;
}

/** A row that leads on, for cards without room of their own. */
export const NavRow = ({ icon, label, trailing, chevron = true, color, ...rest }: NavRowProps) => (
  <Pressable {...rest} className={styles.navRow}>
    <MaterialDesignIcons name={icon} size={ROW_ICON_SIZE} color={color} />
    <CustomText className={styles.label} style={{ color }}>
      {label}
    </CustomText>
    {trailing}
    {chevron && <Chevron />}
  </Pressable>
);

/** One that leads to another screen and tells nothing else. */
export const LinkRow = (props: Pick<NavRowProps, 'icon' | 'label' | 'onPress'>) => <NavRow {...props} />;

/** A setting that this device can't offer, and why. */
export const UnusableRow = ({ heading, reason }: { heading: string; reason: string }) => (
  <div
    role="group"
    aria-disabled
    aria-label={`${heading}, ${reason}`}
    className={`${styles.row} ${styles.unusable}`}
  >
    <CustomText className={styles.heading}>{heading}</CustomText>
    <CustomText className={styles.description}>{reason}</CustomText>
  </div>
);
