/**
 * What is on the screen and what waits behind it. Navigators go on living behind others, so that the whole history
 * stays known; the screens inside them keep their fields and their place, and neither render nor run.
 */
import { Activity, createContext, useContext, type ReactNode } from 'react';

const ShownContext = createContext(true);

export const useShown = () => useContext(ShownContext);

/** A part can only be shown where everything around it is. */
export function Shown({ when, children }: { when: boolean; children: ReactNode }) {
  return <ShownContext value={useShown() && when}>{children}</ShownContext>;
}

export function WhileShown({ children }: { children: ReactNode }) {
  return <Activity mode={useShown() ? 'visible' : 'hidden'}>{children}</Activity>;
}
