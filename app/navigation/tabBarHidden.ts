import { createHiddenFlag } from '@app/components/ui/scroll/HideComponentContext';

/** Whether the tab bar is hidden. The bar and the notices above it move with this. */
export const tabBarHidden = createHiddenFlag();
