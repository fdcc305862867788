import { useLayoutEffect, useRef, type ElementType, type HTMLAttributes, type Ref } from 'react';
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
  /** Not for a text that shrinks, which measures itself. */
  ref?: Ref<HTMLElement>;
  /** The element: a heading, a paragraph. */
  as?: Tag;
  /** Without one the text looks like what it stands in. */
  variant?: TextVariant;
  /** Longer texts are cut after so many lines, with an ellipsis. */
  numberOfLines?: number;
  /**
   * Lets a line that is too long shrink to this part of its size before it takes another line or is cut. Text that the
   * user has made larger shrinks to its usual size at least.
   */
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
  numberOfLines = 0,
  minimumFontScale,
  tabular,
  className,
  style,
  ...rest
}: Props) {
  const look = {
    className: classNames(
      styles.text,
      variant && VARIANTS[variant],
      numberOfLines === 1 && styles.line,
      numberOfLines > 1 && styles.lines,
      tabular && styles.tabular,
      minimumFontScale !== undefined && styles.fitted,
      className,
    ),
    style: numberOfLines > 1 ? { ...style, WebkitLineClamp: numberOfLines } : style,
  };
  const Element = as as ElementType;
  return minimumFontScale ? (
    <FittedText {...rest} {...look} as={Element} smallest={minimumFontScale} />
  ) : (
    <Element {...rest} {...look} ref={ref} />
  );
}

interface FittedProps extends HTMLAttributes<HTMLElement> {
  as: ElementType;
  smallest: number;
}

function FittedText({ as: Element, smallest, ...rest }: FittedProps) {
  const text = useRef<HTMLElement>(null);
  useLayoutEffect(() => fitWidth(text.current!, smallest), [smallest, rest.children, rest.className]);
  return <Element {...rest} ref={text} />;
}
