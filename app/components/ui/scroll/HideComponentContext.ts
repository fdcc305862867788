import { createContext, useContext } from 'react';
import type { LiveValue } from '@app/utils/liveValue';

/** Whether the tab bar is slid away. The tabs hand it to everything inside them. */
export const HideComponentContext = createContext<LiveValue<boolean> | undefined>(undefined);

export function useHideComponent(): LiveValue<boolean> {
  const hidden = useContext(HideComponentContext);
  if (!hidden) throw new Error('useHideComponent must be used within a HideComponentContext.Provider');
  return hidden;
}
