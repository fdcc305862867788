/*
 * Fills the shared intro page with the scanner's texts, in one of two variants. With permission,
 * the button and going back both just close it. Without permission, the page adds a reason for the
 * request, the button asks for access before closing, and no back handler is passed.
 */
import { camera } from '@platform/camera';
import { toggleTooltipModal } from '@app/actions/scannerActions';
import { useTranslation } from '@app/lib/i18n';
import { useAppDispatch } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import { ToolIntro } from './ToolIntro';

/** Introduces the scanner before the browser asks for access to the camera. */
export function ScannerTooltipModal({ hasPermission }: { hasPermission: boolean }) {
  const { t } = useTranslation();
  const text = (key: string) => t(`components.scannerTooltip.${key}`);
  const dispatch = useAppDispatch();
  const close = () => void dispatch(toggleTooltipModal(false));

  async function start() {
    // Whatever the user answers, the camera's own screen goes on from there.
    if (!hasPermission) await camera.requestPermission().catch(recordErrorOnce);
    // Also reached when the request rejects, since the catch above records the error and lets the
    // function go on.
    close();
  }

  return (
    <ToolIntro
      icon="line-scan"
      title={text('title')}
      pitch={text('scanDescription')}
      tips={[
        { icon: 'flash-outline', text: text('onDevice') },
        { icon: 'lightbulb-on-outline', text: text('tips') },
        { icon: 'target', text: text('moveCamera') },
      ]}
      rationale={hasPermission ? undefined : text('cameraRationale')}
      action={{
        icon: hasPermission ? 'check' : 'camera-outline',
        label: text(hasPermission ? 'startButton' : 'continueButton'),
        onPress: () => void start(),
      }}
      onBack={hasPermission ? close : undefined}
    />
  );
}
