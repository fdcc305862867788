import { memo, type ReactNode } from 'react';

/**
 * Keeps showing what it showed last once `live` is false. Owners often clear their data to close a dialog, which would
 * otherwise lose its texts while it fades.
 */
export const Still = memo(
  ({ children }: { live: boolean; children: ReactNode }) => children,
  (_, next) => !next.live,
);
Still.displayName = 'Still';
