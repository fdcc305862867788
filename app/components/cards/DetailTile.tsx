import { memo } from 'react';
import type { DetailTileProps } from './types';

export const DetailTile = memo(({ card }: DetailTileProps) => <div>{card.name}</div>);
