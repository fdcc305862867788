/** The one drawing that all charts share. */
export { ChartMessage } from './ChartMessage';
export { ChartPath } from './ChartPath';
export { ChartTimeframeRow, TIMEFRAME_CHIP_HIT_SLOP } from './ChartTimeframeRow';
export { IndexSparkline, SPARK_HEIGHT, SPARK_WIDTH } from './IndexSparkline';
export { levelsOf } from './levelsOf';
export { AXIS_ROW_HEIGHT, AXIS_ROW_MARGIN, CHART_HEIGHT, chartBoxHeight, GESTURE_VPAD } from './plot';
export { PriceChartPlot } from './PriceChartPlot';
export { useChartFormat } from './useChartFormat';
