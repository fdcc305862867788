export { CardsFlatList } from './CardsFlatList';
export type { CardsFlatListProps, ForeignHolding, ListHeaderProps } from './types';
// For lists of other things that are searched in the same way.
export { FlatListSearchBar } from './FlatListSearchBar';
export { Toolbar } from './Toolbar';
export { useToolbarPlace } from './useToolbarPlace';
