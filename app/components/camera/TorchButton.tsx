/*
 * Switches the camera's light on a press and, where the device lists torch strengths, opens a
 * brightness slider on a long press. Whether the light is on and how bright it is belong to the
 * camera host; only the wish to see the slider is kept here. Each of these actions also resets the
 * host's battery saver timer.
 */
import { useEffect, useState, type CSSProperties } from 'react';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { useTranslation } from '@app/lib/i18n';
import { CameraActionButton } from './CameraActionBar';
import { useCameraHostContext } from './CameraHostContext';
import styles from './TorchButton.module.css';

/** The slider goes when nobody has touched it for so long. */
const SLIDER_STAYS_MS = 3000;

/** Stands only where the camera has a light. Where that can be dimmed, a long press shows how bright it is. */
export function TorchButton() {
  const { t } = useTranslation();
  const host = useCameraHostContext();
  const { device, useTorch: isOn, setUseTorch, torchStrength: level, resetBatterySaverTimer } = host;
  const [isAsked, setAsked] = useState(false);
  // The slider needs the light on as well, so it also hides when something else turns the light
  // off.
  const showsSlider = isAsked && isOn;
  useEffect(() => {
    if (!showsSlider) return;
    // A change of level runs the effect again and starts the wait anew, so the slider stays open
    // while it is dragged.
    const timer = setTimeout(setAsked, SLIDER_STAYS_MS, false);
    return () => clearTimeout(timer);
  }, [showsSlider, level]);

  const canDim = Boolean(device?.torchStrengths);
  const longPress = useLongPress(
    canDim
      ? () => {
          resetBatterySaverTimer();
          setUseTorch(true);
          setAsked(true);
        }
      : undefined,
  );
  // This return has to stay below the hooks, which React needs in the same order on every render.
  if (!device?.hasTorch) return null;
  return (
    <div className={styles.place} style={{ '--level': level } as CSSProperties}>
      {canDim && (
        <div className={styles.panel} data-shown={showsSlider ? '' : undefined} inert={!showsSlider}>
          <input
            type="range"
            min={0}
            max={100}
            step={1}
            value={Math.round(level * 100)}
            aria-label={t('components.torch.brightness')}
            className={styles.slider}
            onChange={({ target }) => {
              resetBatterySaverTimer();
              // The slider counts in percent, the host in shares: 37 is committed as 0.37.
              host.commitTorchStrength(Number(target.value) / 100);
            }}
          />
        </div>
      )}
      <CameraActionButton
        {...longPress}
        icon={isOn ? 'flashlight' : 'flashlight-off'}
        accessibilityLabel={t(`components.torch.${isOn ? 'turnOff' : 'turnOn'}`)}
        aria-description={canDim ? t('components.torch.longPressHint') : undefined}
        onPress={() => {
          resetBatterySaverTimer();
          setUseTorch(!isOn);
          setAsked(false);
        }}
      />
      {canDim && isOn && <span aria-hidden className={styles.gauge} />}
    </div>
  );
}
