import { useLayoutEffect, useRef, type HTMLAttributes, type Ref } from 'react';
import { classNames } from '@app/utils/classNames';
import { fitWidth } from './fitWidth';
import styles from './Text.module.css';

export type TextVariant = keyof typeof VARIANTS;

/** The type scale, from the largest figure to the smallest note. */
const VARIANTS = {
  display: styles.display,
  headline: styles.headline,
  title: styles.title,
  section: styles.section,
  bodyLarge: styles.bodyLarge,
  bodyMedium: styles.bodyMedium,
  bodySmall: styles.bodySmall,
  label: styles.label,
  caption: styles.caption,
};

type Tag = 'span' | 'p' | 'div' | 'h1' | 'h2' | 'h3' | 'h4' | 'strong' | 'label' | 'legend' | 'time';

interface Props extends HTMLAttributes<HTMLElement> {
  ref?: Ref<HTMLElement>;
  /** What the text is: a heading, a paragraph. */
  as?: Tag;
  /** Without one the text looks like what it stands in. */
  variant?: TextVariant;
  /** More is cut, with an ellipsis. */
  numberOfLines?: number;
  /** Lets a line that is too long shrink to this part of its size before it is cut. */
  minimumFontScale?: number;
  /** Figures of one width, for columns and for numbers that change. */
  tabular?: boolean;
  htmlFor?: string;
}

/** Every text of the app. Its look can be changed by any class of the caller's. */
export function CustomText({
  ref,
  as = 'span',
  variant,
  numberOfLines,
  minimumFontScale,
  tabular,
  className,
  style,
  ...rest
}: Props) {
  const own = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (minimumFontScale && own.current) return fitWidth(own.current, minimumFontScale);
  }, [minimumFontScale, rest.children, variant, className]);

  const classes = classNames(
    styles.text,
    variant && VARIANTS[variant],
    numberOfLines ? (numberOfLines === 1 ? styles.line : styles.lines) : undefined,
    tabular && styles.tabular,
    className,
  );
  // The tags differ in nothing that is used here.
  const Tag = as as 'label';
  return (
    <Tag
      {...rest}
      ref={(element: HTMLElement | null) => {
        own.current = element;
        if (typeof ref === 'function') return ref(element);
        if (ref) ref.current = element;
      }}
      className={classes}
      style={numberOfLines && numberOfLines > 1 ? { ...style, WebkitLineClamp: numberOfLines } : style}
    />
  );
}
