import { memo, useLayoutEffect, useMemo, useRef, useState, type RefObject } from 'react';
import { CustomText } from '@app/components/ui/Text';
import { axisDateLabels, pointDateStyle, type AxisDateStyle, type PricePoint } from '@app/lib/market/chart';
import { ChartPath } from './ChartPath';
import { AXIS_ROW_HEIGHT, AXIS_ROW_MARGIN, CHART_HEIGHT, GESTURE_VPAD, plotOf, type Plot } from './plot';
import { Scrub } from './Scrub';
import styles from './Chart.module.css';

const WIDE = 500;
const PLACES = [0, 0.5, 1];
const MORE_PLACES = [0, 0.25, 0.5, 0.75, 1];

interface Props {
  /** In the order of time. Another list ends a scrub, so it stays the same one while its points do. */
  data: readonly PricePoint[];
  lineColor: string;
  formatValue: (value: number) => string;
  formatDate: (time: number, style: AxisDateStyle) => string;
  /** Told the place of the point under the finger, and null once it is left alone. */
  onScrubChange?: (index: number | null) => void;
  a11yLabel: string;
  height?: number;
}

/** Zero until the element has been laid out. */
function useWidth(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const box = element.current!;
    // A hidden chart has a width of 0, which must not replace the last real one.
    const measure = () => box.clientWidth && setWidth(box.clientWidth);
    const observer = new ResizeObserver(measure);
    observer.observe(box);
    measure();
    return () => observer.disconnect();
  }, [element]);
  return width;
}

/** How something's value went, with its highest, its lowest and its dates. A finger on the line reads every point. */
export const PriceChartPlot = memo(function PriceChartPlot({
  data,
  lineColor,
  formatValue,
  formatDate,
  onScrubChange,
  a11yLabel,
  height = CHART_HEIGHT,
}: Props) {
  const box = useRef<HTMLDivElement>(null);
  const width = useWidth(box);
  const plot = useMemo(() => plotOf(data, width, height), [data, width, height]);

  const labelOf = (index: number) => {
    const { timestamp, value } = data[index]!;
    const date = formatDate(timestamp, pointDateStyle(timestamp, data.at(-1)!.timestamp));
    return `${date} · ${formatValue(value)}`;
  };
  return (
    <div role="img" aria-label={a11yLabel} dir="ltr" className={styles.chart}>
      <div ref={box} className={styles.box} style={{ height: height + 2 * GESTURE_VPAD }}>
        {plot && (
          <div className={styles.plot} style={{ insetBlock: GESTURE_VPAD }}>
            <Guides plot={plot} formatValue={formatValue} />
            <ChartPath points={plot.line} color={lineColor} strokeWidth={2} />
            <Scrub plot={plot} color={lineColor} chart={box} labelOf={labelOf} onChange={onScrubChange} />
          </div>
        )}
      </div>
      {data.length > 1 && <DateAxis data={data} isWide={width >= WIDE} formatDate={formatDate} />}
    </div>
  );
});

const Guides = ({ plot: { highest, lowest }, formatValue }: { plot: Plot } & Pick<Props, 'formatValue'>) => (
  <>
    <div className={styles.guide} style={{ insetBlockStart: highest.y }}>
      <CustomText tabular>{formatValue(highest.value)}</CustomText>
    </div>
    {lowest && (
      <div data-lowest className={styles.guide} style={{ insetBlockStart: lowest.y }}>
        <CustomText tabular>{formatValue(lowest.value)}</CustomText>
      </div>
    )}
  </>
);

const DateAxis = ({ data, isWide, formatDate }: Pick<Props, 'data' | 'formatDate'> & { isWide: boolean }) => (
  <div className={styles.axis} style={{ height: AXIS_ROW_HEIGHT, marginBlockStart: AXIS_ROW_MARGIN }}>
    {axisDateLabels(data, isWide ? MORE_PLACES : PLACES, formatDate).map((label, place) => (
      // An empty label keeps its place, so that the others stay where they belong.
      <CustomText key={place}>{label}</CustomText>
    ))}
  </div>
);
