import { useEffect, useState } from 'react';

/** True as long as something is shown, and `milliseconds` longer, for it to leave in sight. */
export function usePresence(visible: boolean, milliseconds: number): boolean {
  const [present, setPresent] = useState(visible);
  if (visible && !present) setPresent(true);
  useEffect(() => {
    if (visible || !present) return;
    const timer = setTimeout(setPresent, milliseconds, false);
    return () => clearTimeout(timer);
  }, [visible, present, milliseconds]);
  return visible || present;
}
