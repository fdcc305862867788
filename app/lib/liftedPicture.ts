import { liveValue } from '@app/utils/liveValue';

/** The address of the picture that is shown large right now: where it came from its place is empty meanwhile. */
export const liftedPicture = liveValue<string | undefined>(undefined);
