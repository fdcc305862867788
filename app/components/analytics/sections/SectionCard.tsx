import { useId, type ReactNode } from 'react';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import styles from './sections.module.css';

interface Props {
  title: string;
  subtitle?: string;
  /** Below the content, in small. */
  note?: string;
  /** The button that leads to more of the section. It needs a label and an action. */
  actionLabel?: string;
  onAction?: () => void;
  /** Stands at the end of the title instead of an action. */
  headerAccessory?: ReactNode;
  children?: ReactNode;
}

export function SectionCard({
  title,
  subtitle,
  note,
  actionLabel,
  onAction,
  headerAccessory,
  children,
}: Props) {
  const heading = useId();
  return (
    <section aria-labelledby={heading} className={styles.card}>
      <div className={styles.header} data-testid="section-card-header">
        <CustomText as="h2" id={heading} numberOfLines={2} className={styles.title}>
          {title}
        </CustomText>
        {headerAccessory ??
          (actionLabel && onAction && (
            <Button
              compact
              className={styles.action}
              accessibilityLabel={`${actionLabel}: ${title}`}
              onPress={onAction}
            >
              {actionLabel}
            </Button>
          ))}
      </div>
      {subtitle && (
        <CustomText as="p" className={styles.subtitle}>
          {subtitle}
        </CustomText>
      )}
      {children}
      {note && (
        <CustomText as="p" className={styles.note}>
          {note}
        </CustomText>
      )}
    </section>
  );
}
