import { createHiddenFlag } from '@app/components/ui/scroll/HideComponentContext';

/** The bar and the notices follow it. */
export const tabBarHidden = createHiddenFlag();
