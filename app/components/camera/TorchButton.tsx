import { useTranslation } from '@app/lib/i18n';
import { CameraActionButton } from './CameraActionBar';
import { useCameraHostContext } from './CameraHostContext';

/** Stands only where the camera has a light. */
export function TorchButton() {
  const { t } = useTranslation();
  const { device, useTorch: isOn, setUseTorch, resetBatterySaverTimer } = useCameraHostContext();
  if (!device?.hasTorch) return null;
  return (
    <CameraActionButton
      icon={isOn ? 'flashlight' : 'flashlight-off'}
      accessibilityLabel={t(`components.torch.${isOn ? 'turnOff' : 'turnOn'}`)}
      aria-pressed={isOn}
      onPress={() => {
        resetBatterySaverTimer();
        setUseTorch(!isOn);
      }}
    />
  );
}
