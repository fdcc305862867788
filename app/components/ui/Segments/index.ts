export { SegmentedControl, TRACK_PADDING, type SegmentItem } from './SegmentedControl';
export { SegmentedTabs } from './SegmentedTabs';
export { ToggleButtonGroup, type ToggleOption, type ToggleValue } from './ToggleButtonGroup';
export { SEGMENT_PRESSED_OPACITY, SEGMENT_SPRING } from './motion';
