import type { CardsFlatListProps } from './types';

// eslint-disable-next-line @typescript-eslint/no-unused-vars
export const CardsFlatList = (_: CardsFlatListProps) => null;
