import { useLayoutEffect, useRef, type MouseEventHandler, type ReactNode } from 'react';
import styles from './overlay.module.css';

interface Props {
  /** A list covers part of the controls. Fingers reach the others, while keys and screen readers stay in the list. */
  isBehindList: boolean;
  /** None of the controls can be used. */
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
  return (
    <div
      {...rest}
      ref={controls}
      aria-hidden={isBehindList || undefined}
      className={styles.controls}
      data-over-camera=""
    />
  );
}
