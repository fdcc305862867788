import type { ReactNode } from 'react';
import { CustomText } from '@app/components/ui/Text';
import styles from './Header.module.css';

interface HeaderTitleBlockProps {
  title: ReactNode;
  subtitle?: ReactNode;
  /** Before both lines: a picture or a mark. */
  leading?: ReactNode;
  /** Right after the title; it stays whole when the title is too long. */
  titleAccessory?: ReactNode;
}

/** The title of a screen, which is also its heading. */
export function HeaderTitleBlock({ title, subtitle, leading, titleAccessory }: HeaderTitleBlockProps) {
  return (
    <div className={styles.titleBlock}>
      {leading}
      <h1 className={styles.lines} tabIndex={-1}>
        <span className={styles.titleLine}>
          <CustomText
            dir="auto"
            numberOfLines={subtitle == null ? 2 : 1}
            minimumFontScale={1}
            className={styles.title}
          >
            {title}
          </CustomText>
          {titleAccessory}
        </span>
        {subtitle != null && (
          <CustomText dir="auto" numberOfLines={1} className={styles.subtitle}>
            {subtitle}
          </CustomText>
        )}
      </h1>
    </div>
  );
}
