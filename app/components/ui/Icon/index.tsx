import type { CSSProperties } from 'react';
import { classNames } from '@app/utils/classNames';
import { GLYPHS, MIRRORED, type GlyphName } from './glyphs';
import styles from './Icon.module.css';

export type { GlyphName };

interface Props {
  name: GlyphName;
  /** Edge length in CSS pixels. */
  size?: number;
  /** Without one the icon has the colour of the text around it. */
  color?: string;
  className?: string;
  style?: CSSProperties;
  /** Says what the icon tells; without it the icon is only seen. */
  accessibilityLabel?: string;
}

export function MaterialDesignIcons({ name, size = 24, color, className, style, accessibilityLabel }: Props) {
  return (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      className={classNames(styles.icon, MIRRORED.has(name) && styles.mirrored, className)}
      style={color ? { color, ...style } : style}
      {...(accessibilityLabel ? { role: 'img', 'aria-label': accessibilityLabel } : { 'aria-hidden': true })}
    >
      <path d={GLYPHS[name]} />
    </svg>
  );
}
