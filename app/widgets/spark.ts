/** Sparklines: the small charts, each an SVG document of its own. */
import { monotoneBeziers, smoothLine, type ChartPoint } from '@app/lib/market/chart';
import type { SparkSeries } from '@formats/widgetData';
import type { SvgPart } from '@platform/widgetHost';
import type { Size } from './fitting/metrics';

/** From this height on, the line is bolder and calmer. */
const TALL = 100;

const SPARK_STYLE = {
  stroke: 1.5,
  heroStroke: 2,
  fillOpacity: 0.22,
  baselineOpacity: 0.8,
  dash: '3 3',
  smooth: 3,
  heroSmooth: 6,
  smoothStep: 4,
} as const;

/** Checks a series before it is drawn, since answers of the backend and cached ones may hold anything. */
export const isDrawableSpark = (series: unknown): series is SparkSeries => {
  // Null and undefined become an empty object, which then fails the array checks instead of
  // throwing. Only the shape is checked, not the elements; short() deals with numbers that aren't
  // finite.
  const { x, y } = (series ?? {}) as Partial<SparkSeries>;
  return Array.isArray(x) && Array.isArray(y) && y.length >= 2 && x.length === y.length;
};

/**
 * Two decimals keep the document small. NaN and infinity are written as 0, because a path with
 * such a word in it can't be parsed.
 */
const short = (value: number) => String(Number.isFinite(value) ? Math.round(value * 100) / 100 : 0);
const place = ({ x, y }: ChartPoint) => `${short(x)} ${short(y)}`;

interface Spark extends Size {
  spark: SparkSeries;
  color: string;
  /** The colour of a dashed line at the level where the series begins. */
  baseline?: string;
}

/**
 * Expects a series that has passed isDrawableSpark, since an empty one has no first point to start
 * from. Both x and y are shares from 0 to 1 of the drawing.
 */
export function sparkSvg({ spark, width, height, color, baseline }: Spark): string {
  const isTall = height >= TALL;
  const stroke = isTall ? SPARK_STYLE.heroStroke : SPARK_STYLE.stroke;
  const inset = stroke / 2;
  const [right, bottom] = [width - inset, height - inset];
  // Half a stroke is kept free at each edge so that the line isn't clipped. SVG counts y
  // downwards, hence 1 - y: at 100 by 40 with a stroke of 1.5, the point (1, 1) lands at 0.75 +
  // 98.5 = 99.25 and 0.75.
  const series = spark.x.map((x, index) => ({
    x: inset + x * (width - stroke),
    y: inset + (1 - spark.y[index]!) * (height - stroke),
  }));
  const smoothing = isTall ? SPARK_STYLE.heroSmooth : SPARK_STYLE.smooth;
  const points = series.length < 3 ? series : smoothLine(series, smoothing, SPARK_STYLE.smoothStep);

  // Two points give one straight segment; curves are computed from three points on.
  const steps =
    points.length < 3
      ? points.slice(1).map((point) => ` L${place(point)}`)
      : monotoneBeziers(points).map(({ c1, c2, to }) => ` C${place(c1)} ${place(c2)} ${place(to)}`);
  const line = `M${place(points[0]!)}${steps.join('')}`;
  // Goes from the last x down to the bottom, then back to the first x; the Z added below closes
  // the area.
  const ground = [series.at(-1)!, series[0]!].map(({ x }) => ` L${place({ x, y: bottom })}`).join('');

  // Taken from the series itself rather than the smoothed points, so the dashes mark the true
  // first value.
  const level = short(series[0]!.y);
  const dashes = baseline
    ? `<line x1="${short(inset)}" y1="${level}" x2="${short(right)}" y2="${level}" stroke="${baseline}" ` +
      `stroke-width="1" stroke-opacity="${SPARK_STYLE.baselineOpacity}" stroke-dasharray="${SPARK_STYLE.dash}"/>`
    : '';
  // SVG paints in document order: dashes first, then the ground, then the line on top of both.
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${short(width)}" height="${short(height)}" ` +
    `viewBox="0 0 ${short(width)} ${short(height)}">` +
    `<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1">` +
    `<stop offset="0" stop-color="${color}" stop-opacity="${SPARK_STYLE.fillOpacity}"/>` +
    `<stop offset="1" stop-color="${color}" stop-opacity="0"/></linearGradient></defs>${dashes}` +
    `<path d="${line}${ground} Z" fill="url(#g)" stroke="none"/>` +
    `<path d="${line}" fill="none" stroke="${color}" stroke-width="${stroke}" ` +
    `stroke-linejoin="round" stroke-linecap="round"/></svg>`
  );
}

export const sparkPart = (spark: Spark, margin?: SvgPart['margin']): SvgPart => ({
  type: 'svg',
  svg: sparkSvg(spark),
  width: spark.width,
  height: spark.height,
  ...(margin && { margin }),
});
