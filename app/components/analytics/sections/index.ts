/** The building blocks of every tab and section of the analyses. */
export { AnalyticsItemRow } from './AnalyticsItemRow';
export { RankedBars, RankedBarsSkeleton, type RankedBarRow } from './RankedBars';
export { SectionCard } from './SectionCard';
export { StackedBar, type StackedSegment } from './StackedBar';
export { default as analyticsStyles } from './analytics.module.css';
