export { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine, SkeletonPill } from './Skeleton';
export { Divider } from './Divider';
export { InfoContainer } from './InfoContainer';
export { ProgressBar } from './ProgressBar';
export { ProgressTrack } from './ProgressTrack';
