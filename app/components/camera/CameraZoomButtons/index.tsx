import { useEffect, useRef, useSyncExternalStore } from 'react';
import { safeArea } from '@platform/safeArea';
import { Pressable } from '@app/components/ui/Pressable';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useCameraHostContext } from '../CameraHostContext';
import { zoomChipsBottom } from '../scannerLayout';
import styles from './CameraZoomButtons.module.css';
import { glide } from './glide';
import { zoomReadout, zoomStops } from './stops';

interface Props {
  /** Offers the widest picture that the camera has. */
  wide?: boolean;
}

/** Leads the picture to the usual sizes, and tells its size while fingers change it. */
export function CameraZoomButtons({ wide }: Props) {
  const { t } = useTranslation();
  const { device, zoom, resetBatterySaverTimer } = useCameraHostContext();
  const { bottom } = useSyncExternalStore(safeArea.watch, () => safeArea.insets);
  const stops = zoomStops(device?.maxZoom, wide ? device?.minZoom : undefined);
  /** The stop that the picture is on its way to: the ones that it passes don't light up. */
  const pressed = useRef<number>(undefined);
  const stop = useRef(() => {});
  useEffect(() => () => stop.current(), []);

  // The snapshot is a text, so that React renders only when the button's label changes.
  const shown = useSyncExternalStore(zoom.watch, () => {
    const { stop: lit, live } = zoomReadout(pressed.current ?? zoom.value, stops);
    return `${lit}:${live ?? ''}`;
  });
  const [lit, live] = shown.split(':');
  if (stops.length < 2) return null;

  function press(factor: number) {
    resetBatterySaverTimer();
    stop.current();
    pressed.current = factor;
    stop.current = glide(zoom, factor, () => (pressed.current = undefined));
  }

  return (
    <div className={styles.stops} style={{ insetBlockEnd: zoomChipsBottom(bottom) }}>
      {stops.map((factor, at) => {
        const isLit = at === Number(lit);
        const text = formatLocaleNumber(isLit && live ? Number(live) : factor, { maximumFractionDigits: 1 });
        return (
          <Pressable
            key={factor}
            dir="ltr"
            aria-pressed={isLit}
            accessibilityLabel={t('components.cameraZoom.a11y', {
              value: formatLocaleNumber(factor, { maximumFractionDigits: 1 }),
            })}
            className={styles.stop}
            onPress={() => press(factor)}
          >
            {`${text}×`}
          </Pressable>
        );
      })}
    </div>
  );
}
