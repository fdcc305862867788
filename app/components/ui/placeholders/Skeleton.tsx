/** Grey shapes in the exact size of what is loading, so that nothing jumps when it arrives. They don't move. */
import type { CSSProperties, ReactNode } from 'react';
import { CustomText, type TextVariant } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { classNames } from '@app/utils/classNames';
import styles from './Skeleton.module.css';

export const SKELETON_RADIUS = { text: 4, media: 6, block: 8, card: 12, pill: 999 } as const;

/** On the app's surfaces, or on pictures and other dark media. */
type Tone = 'surface' | 'media';

interface BarProps {
  width: CSSProperties['inlineSize'];
  height: CSSProperties['blockSize'];
  radius?: number;
  tone?: Tone;
  className?: string;
  style?: CSSProperties;
}

export const SkeletonBar = ({
  width,
  height,
  radius = SKELETON_RADIUS.text,
  tone,
  className,
  style,
}: BarProps) => (
  <div
    className={classNames(styles.bar, className)}
    style={{ inlineSize: width, blockSize: height, borderRadius: radius, ...style }}
    data-tone={tone}
  />
);

interface LineProps {
  /** The look of the text that it stands for: it takes exactly one line of that. */
  variant?: TextVariant;
  className?: string;
  width?: CSSProperties['inlineSize'];
  tone?: Tone;
}

export const SkeletonLine = ({ variant = 'bodyMedium', className, width = '100%', tone }: LineProps) => (
  <CustomText
    as="div"
    variant={variant}
    className={classNames(styles.line, className)}
    style={{ inlineSize: width }}
    data-tone={tone}
  >
    {'\u00a0'}
  </CustomText>
);

interface PillProps {
  /** A text as wide as the real one, such as "+0.00%". */
  sample: string;
  className?: string;
  tone?: Tone;
}

export const SkeletonPill = ({ sample, className, tone }: PillProps) => (
  <CustomText tabular className={classNames(styles.pill, className)} data-tone={tone}>
    {sample}
  </CustomText>
);

interface GroupProps {
  children: ReactNode;
  className?: string;
  style?: CSSProperties;
  testID?: string;
}

/** Groups placeholder shapes, so that screen readers announce the loading once and not for each shape. */
export function SkeletonGroup({ children, className, style, testID }: GroupProps) {
  const { t } = useTranslation();
  return (
    <div
      role="img"
      aria-busy
      aria-label={t('common.loading')}
      className={className}
      style={style}
      data-testid={testID}
    >
      {children}
    </div>
  );
}
