import { useEffect, useEffectEvent, useRef } from 'react';
import { followDrag, followPinch } from '@platform/gestures';
import { useCameraHostContext } from './CameraHostContext';
import styles from './CameraGestures.module.css';

/** A swipe up opens the list after this many pixels. */
const OPENS_LIST = 40;

interface Props {
  /** In the camera view's pixels. */
  onTap: (point: { x: number; y: number }) => void;
  onSwipeUp: () => void;
}

/** The camera's picture under the fingers: two of them change its size. Controls lie above and keep their own touches. */
export function CameraGestures({ onTap, onSwipeUp }: Props) {
  const area = useRef<HTMLDivElement>(null);
  const { device, zoom, resetBatterySaverTimer } = useCameraHostContext();
  const swipeUp = useEffectEvent(onSwipeUp);
  const beginPinch = useEffectEvent((fingers: number) => {
    if (fingers < 2 || !device) return undefined;
    resetBatterySaverTimer();
    const start = zoom.value;
    return ({ zoom: times }: { zoom: number }) =>
      zoom.set(Math.min(device.maxZoom, Math.max(device.minZoom, start * times)));
  });

  useEffect(() => {
    const element = area.current!;
    let way = 0;
    const stopDrag = followDrag(element, {
      axis: 'y',
      begin: () => void (way = 0),
      move: ({ y }) => void (way = -y),
      end: (_, isCancelled) => !isCancelled && way >= OPENS_LIST && swipeUp(),
    });
    const stopPinch = followPinch(element, { begin: (fingers) => beginPinch(fingers), wheel: true });
    return () => {
      stopDrag();
      stopPinch();
    };
  }, []);

  return (
    // A tap sets the focus, which the camera also does by itself, or closes the open list, which has a way to close of
    // its own. So screen readers need no button here.
    <div
      ref={area}
      className={styles.gestures}
      data-testid="camera-area"
      onClick={({ nativeEvent: { offsetX: x, offsetY: y } }) => onTap({ x, y })}
    />
  );
}
