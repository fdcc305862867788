/*
 * Writes points as an SVG path, a straight line for two of them and cubic curves for more, and
 * draws it.
 */
import { memo, useMemo } from 'react';
import { monotoneBeziers, type ChartPoint } from '@app/lib/market/chart';
import styles from './Chart.module.css';

interface Props {
  points: readonly ChartPoint[];
  color: string;
  strokeWidth: number;
}

/**
 * An x of 10 and a y of 3.14159 give `10.00 3.14`.
 */
const place = ({ x, y }: ChartPoint) => `${x.toFixed(2)} ${y.toFixed(2)}`;

function pathOf(points: readonly ChartPoint[]): string {
  const [first, second] = points;
  // With fewer than two points the path is empty, and `ChartPath` then draws no `svg`.
  if (!first || !second) return '';
  const way =
    points.length === 2
      ? [`L${place(second)}`]
      : monotoneBeziers(points).map(({ c1, c2, to }) => `C${place(c1)} ${place(c2)} ${place(to)}`);
  return `M${place(first)}${way.join('')}`;
}

/** The curve through the points, over the whole of what it stands in. */
export const ChartPath = memo(function ChartPath({ points, color, strokeWidth }: Props) {
  // Computed again only for another array, so points changed in place would not show.
  const path = useMemo(() => pathOf(points), [points]);
  return (
    path && (
      <svg className={styles.surface} aria-hidden>
        <path
          d={path}
          fill="none"
          stroke={color}
          strokeWidth={strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </svg>
    )
  );
});
