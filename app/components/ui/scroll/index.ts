export { HideComponentContext, useHideComponent } from './HideComponentContext';
export { FlatList, ScrollView, SectionList, type FlatListProps } from './HideTabBarView';
export { Scroller, type ScrollerProps, type ScrollPosition } from './Scroller';
export { useScrollToTop } from './useScrollToTop';
