import { useLayoutEffect, useRef, type MouseEventHandler, type ReactNode } from 'react';
import styles from './overlay.module.css';

interface Props {
  /** A list is open before them. Fingers still reach what it leaves free; keys and readers are in the list. */
  isBehindList: boolean;
  /** Nothing of them answers. */
  inert?: boolean;
  onClick?: MouseEventHandler;
  children: ReactNode;
}

/** The buttons that a tool lays over the camera's picture. */
export function CameraControls({ isBehindList, ...rest }: Props) {
  const controls = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!isBehindList) return;
    const element = controls.current!;
    const reached = [...element.querySelectorAll<HTMLElement>('button, input')].filter(
      ({ tabIndex }) => tabIndex === 0,
    );
    for (const control of reached) control.tabIndex = -1;
    return () => {
      for (const control of reached) control.removeAttribute('tabindex');
    };
  }, [isBehindList]);
  return <div {...rest} ref={controls} aria-hidden={isBehindList || undefined} className={styles.controls} />;
}
