import { useSyncExternalStore } from 'react';
import { keyboard } from '@platform/keyboard';

/** How much of the page's lower end the keyboard covers, in CSS pixels. */
export const useKeyboardHeight = (): number => useSyncExternalStore(keyboard.watch, () => keyboard.height);
