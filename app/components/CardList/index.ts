export { CardsFlatList } from './CardsFlatList';
export type { CardsFlatListProps, ForeignHolding, ListHeaderProps } from './types';
