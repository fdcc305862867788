import { memo, useMemo } from 'react';
import { smoothLine } from '@app/lib/market/chart';
import { ChartPath } from './ChartPath';
import { heightScale } from './plot';
import styles from './Chart.module.css';

export const SPARK_WIDTH = 96;
export const SPARK_HEIGHT = 36;

const INSET = 2;
const SMOOTHING = 3;

interface Props {
  /** Evenly spaced. All of them are drawn: whoever has very many thins them first. */
  values: readonly number[];
  color: string;
  width?: number;
  height?: number;
}

/** How something moved, without any figures: what stands around it says them. */
export const IndexSparkline = memo(function IndexSparkline({
  values,
  color,
  width = SPARK_WIDTH,
  height = SPARK_HEIGHT,
}: Props) {
  const line = useMemo(() => {
    const { yOf } = heightScale(values, height, INSET);
    const points = values.map((value, index) => ({
      x: (index / (values.length - 1)) * width,
      y: yOf(value),
    }));
    return smoothLine(points, SMOOTHING);
  }, [values, width, height]);
  if (values.length < 2 || width === 0) return null;
  return (
    <div aria-hidden dir="ltr" className={styles.sparkline} style={{ width, height }}>
      <ChartPath points={line} color={color} strokeWidth={1.5} />
    </div>
  );
});
