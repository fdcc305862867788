import { createContext } from 'react';

/** Called by cells when one of their buttons is used. */
export const ResultsEngagedContext = createContext<() => void>(() => {});
