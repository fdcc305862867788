/*
 * Shows the form for choosing a username in a scroller that makes room for the on-screen keyboard.
 * While the import state in the store is holding prompts, it shows nothing.
 */
import { useId, useRef } from 'react';
import { useKeyboardHeight } from '@app/components/ui/layer';
import { UsernameForm } from '@app/components/profile';
import { Scroller } from '@app/components/ui/scroll';
import { isV3ImportHoldingPrompts } from '@app/lib/v3Import/state';
import { useAppState } from '@app/store/useAppState';
import { classNames } from '@app/utils/classNames';
import styles from './auth.module.css';

/** Stands in the collection's tab until the user has a name; the other tabs can be used meanwhile. */
export default function UsernameSelection() {
  const titleId = useId();
  const isHeld = useAppState(({ tempReducer }) => isV3ImportHoldingPrompts(tempReducer.v3Import));
  const screen = useRef<HTMLDivElement>(null);
  // The height becomes the scroller's bottom margin, and the `resting` style applies just while it
  // is 0.
  const keyboardHeight = useKeyboardHeight(screen);
  // Must stay below the hooks: React needs the same hooks in the same order on each render, and
  // `isHeld` can change while the screen is mounted.
  if (isHeld) return null;
  return (
    <Scroller
      ref={screen}
      className={styles.naming}
      style={{ marginBlockEnd: keyboardHeight }}
      contentClassName={classNames(styles.namingPlace, keyboardHeight === 0 && styles.resting)}
    >
      <section aria-labelledby={titleId} className={styles.nameCard}>
        <UsernameForm titleId={titleId} onHide={() => {}} />
      </section>
    </Scroller>
  );
}
