import { liveValue } from '@app/utils/liveValue';

/**
 * The address of the picture that is shown large right now, so that the place it was opened from stays empty meanwhile.
 */
export const liftedPicture = liveValue<string | undefined>(undefined);
