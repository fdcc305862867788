/** The head of the sheets that lie over the camera: what they hold, and what can be done with it. */
import type { ReactNode } from 'react';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './SheetHeader.module.css';

interface HeaderProps {
  title?: string;
  /** Beside the title, also when it is 0. */
  count?: number | string;
  /** Buttons at the row's end. */
  actions?: ReactNode;
  /** Says the title again when it changes. */
  liveTitle?: boolean;
  children?: ReactNode;
}

export const SheetHeader = ({ title, count, actions, liveTitle, children }: HeaderProps) => (
  <div className={styles.header}>
    <div className={styles.row}>
      <div className={styles.title} aria-live={liveTitle ? 'polite' : undefined}>
        {title && (
          <CustomText
            as="h2"
            numberOfLines={2}
            minimumFontScale={0.8}
            aria-label={count === undefined ? title : `${title}, ${count}`}
          >
            {title}
          </CustomText>
        )}
        {count !== undefined && (
          <CustomText tabular aria-hidden className={styles.count}>
            {count}
          </CustomText>
        )}
      </div>
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
    {children}
  </div>
);

interface ButtonProps extends Pick<PressableProps, 'onPress' | 'disabled' | 'testID'> {
  icon?: GlyphName;
  label?: string;
  accessibilityLabel: string;
  /** Which of icon and label is shown on phones, where there is no room for both. */
  phoneShows?: 'icon' | 'label';
  tone?: 'neutral' | 'primary' | 'danger';
  /** For a button that opens a menu. */
  expanded?: boolean;
}

export const SheetHeaderButton = ({
  icon,
  label,
  phoneShows,
  tone = 'neutral',
  expanded,
  ...rest
}: ButtonProps) => (
  <Pressable
    {...rest}
    aria-expanded={expanded}
    className={styles.button}
    data-tone={tone}
    data-phone={icon && label ? phoneShows : undefined}
  >
    {icon && <MaterialDesignIcons name={icon} size={18} />}
    {label && <span>{label}</span>}
  </Pressable>
);

/** For keys and screen readers alone: a finger pulls the sheet down. */
export function SheetCloseButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <span className={styles.close}>
      <SheetHeaderButton icon="close" accessibilityLabel={t('buttons.close')} onPress={onPress} />
    </span>
  );
}

export const SheetHeaderSubtext = ({ children }: { children: ReactNode }) => (
  <CustomText numberOfLines={2} className={styles.subtext}>
    {children}
  </CustomText>
);
