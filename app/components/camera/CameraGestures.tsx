import { useEffect, useEffectEvent, useRef } from 'react';
import { useCameraHostContext } from './CameraHostContext';
import styles from './CameraGestures.module.css';

/** A finger that wanders less taps. */
const SLOP = 10;
/** So far up, it asks for the list. */
const OPENS_LIST = 40;

interface Props {
  onTap: (point: { x: number; y: number }) => void;
  onSwipeUp: () => void;
}

type Touch = Record<'x' | 'y' | 'startX' | 'startY', number>;

/** The camera's picture under the fingers: two of them change its size. Controls lie above and keep their own touches. */
export function CameraGestures({ onTap, onSwipeUp }: Props) {
  const area = useRef<HTMLDivElement>(null);
  const { device, zoom, zoomOffset, resetBatterySaverTimer } = useCameraHostContext();
  const tap = useEffectEvent(onTap);
  const swipeUp = useEffectEvent(onSwipeUp);
  const pinch = useEffectEvent((spread: number) => {
    const { minZoom = 1, maxZoom = 1 } = device ?? {};
    zoom.set(Math.min(maxZoom, Math.max(minZoom, zoomOffset.value * spread)));
  });
  const beginPinch = useEffectEvent(() => {
    zoomOffset.set(zoom.value);
    resetBatterySaverTimer();
  });

  useEffect(() => {
    const element = area.current!;
    const touches = new Map<number, Touch>();
    let distance = 0;
    let hasPinched = false;
    const spread = () => {
      const [a, b] = [...touches.values()];
      return Math.hypot(a!.x - b!.x, a!.y - b!.y);
    };

    const down = ({ pointerId, offsetX: x, offsetY: y }: PointerEvent) => {
      if (touches.size === 0) hasPinched = false;
      touches.set(pointerId, { x, y, startX: x, startY: y });
      element.setPointerCapture(pointerId);
      if (touches.size !== 2) return;
      hasPinched = true;
      distance = spread();
      beginPinch();
    };
    const move = ({ pointerId, offsetX, offsetY }: PointerEvent) => {
      const touch = touches.get(pointerId);
      if (!touch) return;
      [touch.x, touch.y] = [offsetX, offsetY];
      if (touches.size === 2 && distance > 0) pinch(spread() / distance);
    };
    const up = ({ pointerId, type }: PointerEvent) => {
      const touch = touches.get(pointerId);
      touches.delete(pointerId);
      if (!touch || hasPinched || type === 'pointercancel') return;
      const [across, upwards] = [Math.abs(touch.x - touch.startX), touch.startY - touch.y];
      if (Math.hypot(across, upwards) <= SLOP) tap({ x: touch.x, y: touch.y });
      else if (upwards >= OPENS_LIST && upwards > across) swipeUp();
    };

    const stop = new AbortController();
    const { signal } = stop;
    element.addEventListener('pointerdown', down, { signal });
    element.addEventListener('pointermove', move, { signal });
    element.addEventListener('pointerup', up, { signal });
    element.addEventListener('pointercancel', up, { signal });
    return () => stop.abort();
  }, []);

  return <div ref={area} className={styles.gestures} data-testid="camera-area" />;
}
