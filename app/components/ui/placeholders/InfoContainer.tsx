import type { HTMLAttributes, ReactNode } from 'react';
import { CustomText } from '@app/components/ui/Text';
import { classNames } from '@app/utils/classNames';
import styles from './placeholders.module.css';

interface Props extends Omit<HTMLAttributes<HTMLElement>, 'title'> {
  title?: string;
  /** At the end of the title's row. */
  titleRight?: ReactNode;
  titleMarginBottom?: number;
}

/** The card that frames a section of a detail or statistics screen. */
export const InfoContainer = ({
  title,
  titleRight,
  titleMarginBottom = 8,
  className,
  children,
  ...rest
}: Props) => (
  <section {...rest} className={classNames(styles.info, className)}>
    {title && (
      <div className={styles.infoTitle} style={{ marginBlockEnd: titleMarginBottom }}>
        <CustomText as="h2" variant="title">
          {title}
        </CustomText>
        {titleRight}
      </div>
    )}
    {children}
  </section>
);
