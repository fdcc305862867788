import { useEffect, useState, type CSSProperties, type Ref } from 'react';
import { classNames } from '@app/utils/classNames';
import styles from './Icon.module.css';
import { loadGlyphs, outlines, type GlyphName } from './outlines';

export { loadGlyphs };
export type { GlyphName };

/** Icons that are mirrored in languages that are read from right to left. */
const MIRRORED: ReadonlySet<GlyphName> = new Set<GlyphName>([
  'arrow-left',
  'arrow-right',
  'chevron-left',
  'chevron-right',
  'menu-left',
  'menu-right',
]);

interface Props {
  /** For whoever animates the icon. */
  ref?: Ref<SVGSVGElement>;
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

export function MaterialDesignIcons({
  ref,
  name,
  size = 24,
  color,
  className,
  style,
  accessibilityLabel,
}: Props) {
  return (
    <svg
      ref={ref}
      viewBox="0 0 24 24"
      width={size}
      height={size}
      className={classNames(styles.icon, MIRRORED.has(name) && styles.mirrored, className)}
      style={color ? { color, ...style } : style}
      {...(accessibilityLabel ? { role: 'img', 'aria-label': accessibilityLabel } : { 'aria-hidden': true })}
    >
      {outlines[name] ? <path d={outlines[name]} /> : <LateOutline key={name} name={name} />}
    </svg>
  );
}

/** Appears in its place as soon as its glyph is here. */
function LateOutline({ name }: { name: GlyphName }) {
  const [isHere, setHere] = useState(false);
  useEffect(() => void loadGlyphs().then(() => setHere(true)), []);
  return isHere && <path d={outlines[name]} />;
}
