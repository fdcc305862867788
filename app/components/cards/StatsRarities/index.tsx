import { memo } from 'react';
import type { StatsRaritiesProps, StatsRaritiesSkeletonProps } from './types';

export { countRarities, countVariants, getCollectedStats, type CollectedStats } from './counts';
export type { StatsRaritiesProps, StatsRaritiesSkeletonProps };

// eslint-disable-next-line @typescript-eslint/no-unused-vars
export const StatsRarities = memo((_: StatsRaritiesProps) => null);

// eslint-disable-next-line @typescript-eslint/no-unused-vars
export const StatsRaritiesSkeleton = (_: StatsRaritiesSkeletonProps) => null;
