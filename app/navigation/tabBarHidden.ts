import { liveValue } from '@app/utils/liveValue';

/** True while the tab bar is slid away. Lists set it as they scroll; the bar and the notices follow it. */
export const tabBarHidden = liveValue(false);
