import { memo } from 'react';
import type { ListRowProps } from './types';

export const ListRow = memo(({ card }: ListRowProps) => <div>{card.name}</div>);
