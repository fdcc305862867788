import { useState } from 'react';

/** For a dialog that begins anew each time: `opening` is its key, and 0 as long as nobody has needed it. */
export function useOpenings() {
  const [opening, setOpening] = useState(0);
  const [visible, setVisible] = useState(false);
  return {
    opening,
    visible,
    open() {
      setOpening(opening + 1);
      setVisible(true);
    },
    close: () => setVisible(false),
  };
}
