/** The pictures over the first pages. They take the colours of the scheme, and stand still for who wants no movement. */
import type { CSSProperties, ReactNode } from 'react';
import styles from './drawings.module.css';

/**
 * All pictures share this 240 by 140 grid, and the coordinates below refer to it.
 */
const Drawing = ({ children }: { children: ReactNode }) => (
  <svg viewBox="0 0 240 140" className={styles.drawing} aria-hidden>
    {children}
  </svg>
);

interface CardProps {
  /** Degrees from upright. */
  turn?: number;
  /**
   * The fill of the picture area, on which the children are drawn.
   */
  sky: string;
  children: ReactNode;
}

/**
 * Every card has the same place, x 84 to 156 around the middle at 120, and differs by its turn,
 * which the stylesheet gets as --turn. Children use the coordinates of the whole drawing and have
 * to stay within the sky, x 91 to 149 and y 21 to 69, as nothing clips them here.
 */
const Card = ({ turn = 0, sky, children }: CardProps) => (
  <g className={styles.card} style={{ '--turn': `${turn}deg` } as CSSProperties}>
    <rect x="84" y="14" width="72" height="102" rx="9" className={styles.face} />
    <rect x="91" y="21" width="58" height="48" rx="4" fill={sky} />
    {children}
    <rect x="91" y="77" width="36" height="7" rx="3.5" className={styles.name} />
    <rect x="91" y="91" width="58" height="4" rx="2" className={styles.line} />
    <rect x="91" y="100" width="42" height="4" rx="2" className={styles.line} />
  </g>
);

/**
 * The outline ends on the sky's lower edge, y 69, and repeats its corner radius of 4, so the two
 * shapes close flush.
 */
const Mountains = () => (
  <>
    <circle cx="134" cy="34" r="6" className={styles.sun} />
    <path d="M91 65V56l17-19 14 16 8-8 19 19v1a4 4 0 0 1-4 4H95a4 4 0 0 1-4-4z" className={styles.near} />
  </>
);

/**
 * Four arcs of 14.5 make up the sky's width of 58, alternately crest and trough. The lower corners
 * follow the sky's, as with the mountains.
 */
const Waves = () => (
  <>
    <circle cx="120" cy="42" r="10" className={styles.sun} />
    <path
      d="M91 52q7-6 14.5 0t14.5 0 14.5 0 14.5 0v13a4 4 0 0 1-4 4H95a4 4 0 0 1-4-4z"
      className={styles.near}
    />
  </>
);

/**
 * Drawn around the origin, so that a transform can place and scale it: on a card at 120, 45, the
 * middle of the sky, and on the pack further down.
 */
const STAR = 'M0-12 3.5-4.2 12-3.3 5.6 2.4 7.4 10.7 0 6.4-7.4 10.7-5.6 2.4-12-3.3-3.5-4.2z';

const Star = () => <path d={STAR} transform="translate(120 45) scale(1.3)" className={styles.star} />;

const SPARKLE = 'M0-7Q1-1 7 0 1 1 0 7-1 1-7 0-1-1 0-7z';

/**
 * The x value serves as the key, so it has to differ within one picture. Each sparkle starts 1.3
 * seconds after the one before: 0, 1.3, 2.6.
 */
const Sparkles = ({ at }: { at: readonly (readonly [x: number, y: number, size: number])[] }) =>
  at.map(([x, y, size], index) => (
    <g key={x} transform={`translate(${x} ${y}) scale(${size})`}>
      <path d={SPARKLE} className={styles.sparkle} style={{ animationDelay: `${index * 1.3}s` }} />
    </g>
  ));

/**
 * SVG paints in order: the two cards turned by 24 degrees come first, so the upright one lies in
 * front.
 */
export const HandOfCards = () => (
  <Drawing>
    <Card turn={-24} sky="#7fc8e8">
      <Waves />
    </Card>
    <Card turn={24} sky="#f3a683">
      <Mountains />
    </Card>
    <Card sky="#26a69a">
      <Star />
    </Card>
    <Sparkles
      at={[
        [30, 30, 1],
        [206, 20, 1.3],
        [222, 66, 0.7],
      ]}
    />
  </Drawing>
);

/**
 * The cards come before the pack, which is thus painted over their lower parts: its zigzag edge
 * runs between y 72 and 78, while the cards reach down to about 116.
 */
export const OpenedPack = () => (
  <Drawing>
    <g className={styles.rising}>
      <Card turn={6} sky="#7fc8e8">
        <Waves />
      </Card>
      <Card turn={-5} sky="#f3a683">
        <Star />
      </Card>
    </g>
    <path
      d="M70 72l10 6 10-6 10 6 10-6 10 6 10-6 10 6 10-6 10 6 10-6v62a6 6 0 0 1-6 6H76a6 6 0 0 1-6-6z"
      className={styles.pack}
    />
    <path d="M70 88v12l100-20V68z" className={styles.shine} />
    <path d={STAR} transform="translate(120 112) scale(1.3)" className={styles.star} />
    <Sparkles
      at={[
        [44, 40, 1.2],
        [190, 24, 1],
        [206, 74, 0.8],
      ]}
    />
  </Drawing>
);
