import { memo } from 'react';
import type { GridCellProps } from './types';

export const GridCell = memo(({ card }: GridCellProps) => <div>{card.name}</div>);
