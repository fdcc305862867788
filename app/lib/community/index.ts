/** Statistics of what all collectors together own, watch and add. */
export * from './constants';
export { communityStore } from './files';
export { cardLabels, labelText, pctBucket, setLabel, type CommunityLabel } from './labels';
export { useCommunityIndex, useCommunityIndexes, useCommunitySort, useRareCardKeep } from './hooks';
export {
  communityIndexOf,
  communityScore,
  isRareOrAbove,
  weeklyFresh,
  type CommunityIndex,
  type CommunityMetric,
  type CommunityRank,
} from './ranking';
export * from './strips';
