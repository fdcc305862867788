/*
 * Puts the camera's screen together and decides what fills it: a notice when something has to be
 * settled first, else the preview with the tools laid over it. The list provider stands outside
 * that choice, so it stays mounted while notices and camera take turns. The tools share one host
 * through context, and the host's current tool decides which layer is visible; the other is
 * hidden, not unmounted.
 */
import { Suspense, useState } from 'react';
import { CameraHostContext } from '@app/components/camera/CameraHostContext';
import { CameraNotFound, CameraPermissionCheck } from '@app/components/camera/CameraMissing';
import { CameraView } from '@app/components/camera/CameraView';
import { ScannerTooltipModal } from '@app/components/camera/ScannerTooltipModal';
import { ToolRequestConsumer } from '@app/components/camera/ToolRequestConsumer';
import { useCameraHost } from '@app/components/camera/useCameraHost';
import { Viewfinder } from '@app/components/camera/Viewfinder';
import { SpokenTitle } from '@app/components/ui/Header';
import { useTranslation } from '@app/lib/i18n';
import { ScanListProvider } from '@app/lib/scanList';
import { ForceDark } from '@app/theme';
import { lazyComponent } from '@app/utils/lazyComponent';
import styles from './ScannerScreen.module.css';
import { ScannerTool } from './tool';

/**
 * The module is loaded when the tool is first rendered, which Face puts off until someone chooses
 * it.
 */
const CenteringTool = lazyComponent(() => import('@app/centering/CenteringTool'));

/** The camera's screen. */
export default function ScannerScreen() {
  return (
    <ForceDark>
      <div className={styles.screen}>
        <ScanListProvider>
          <Face />
        </ScanListProvider>
      </div>
    </ForceDark>
  );
}

function Face() {
  const { t } = useTranslation();
  // The viewfinder waits for the first preview. After that it shows unless the active registration
  // turns it off with an explicit false; a missing registration or value leaves it on.
  const { value: host, activeReg, cameraProps, showTooltipModal, previewEverStarted } = useCameraHost();
  // The centering tool stays mounted after its first use, so that a measured card is kept.
  const [hasCentering, setHasCentering] = useState(false);
  // Set during render, so React renders again before it goes on to the children. The second check
  // keeps this from looping, and nothing sets the flag back.
  if (host.tool === 'centering' && !hasCentering) setHasCentering(true);
  // The order counts: the first of these that applies replaces the whole camera view, including
  // both tool layers.
  if (showTooltipModal) return <ScannerTooltipModal hasPermission={host.hasPermission} />;
  if (!host.hasPermission) return <CameraPermissionCheck />;
  if (!host.device) return <CameraNotFound />;
  return (
    <CameraHostContext value={host}>
      <SpokenTitle>{t('navigation.tabs.scan')}</SpokenTitle>
      <ToolRequestConsumer />
      <CameraView {...cameraProps} />
      {previewEverStarted && activeReg?.viewfinderVisible !== false && (
        <Viewfinder controller={host.viewfinder}>{activeReg?.viewfinderExtras}</Viewfinder>
      )}
      <div className={styles.layer} hidden={host.tool !== 'scanner'}>
        <ScannerTool />
      </div>
      {hasCentering && (
        <div className={styles.layer} hidden={host.tool !== 'centering'}>
          <Suspense>
            <CenteringTool />
          </Suspense>
        </div>
      )}
    </CameraHostContext>
  );
}
