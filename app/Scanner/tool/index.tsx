/*
 * Lays the shutter controls, the list of scanned cards and the dialogs over the camera, and hands
 * their events to the functions from useScanning. A tap on the picture sets the focus or closes
 * the list. The list is moved through its ref and reports back through onOpenChange, which sets
 * isListOpen for the overlay and the tap handler.
 */
import { useEffect, useRef, useState } from 'react';
import { CameraGestures } from '@app/components/camera/CameraGestures';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import type { BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { SCANNER_MODE } from '@app/config/scannerSettings';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { BinderCardSheet } from '../binder/BinderCardSheet';
import { BinderOnboarding } from '../binder/BinderOnboarding';
import { dismissBinderOnboarding, useBinderOnboardingWanted } from '../binder/binderOnboarding';
import { ScanListAddCardsModal } from '../list/AddCards';
import { ScannedCardsSheet } from '../list/ScannedCardsSheet';
import { MultiMatchModal } from '../MultiMatchModal';
import { ScannerCameraOverlay } from '../overlay';
import styles from './ScannerTool.module.css';
import { useScanning } from './useScanning';

/** The scanner, over the camera's picture. */
export function ScannerTool() {
  const host = useCameraHostContext();
  const { flash, focus, isLoading, requestTapMatch, scanPhoto, forget } = useScanning();
  const isBinder = useScannerSettings().mode === SCANNER_MODE.binder;
  // The hook has to stay left of the &&: behind isBinder it would be skipped in other modes, and
  // React needs the same hooks in each render.
  const showsIntro = useBinderOnboardingWanted() && isBinder;
  const list = useRef<BottomSheetHandle>(null);
  const [isListOpen, setListOpen] = useState(false);
  const [isAdding, setAdding] = useState(false);
  const openList = () => list.current?.snapToIndex(0);

  const isActive = host.tool === 'scanner';
  // Closing is a call on the ref, which React fills only on commit, so it has to wait for an
  // effect. Switching to another tool thus puts an open list away.
  useEffect(() => {
    if (!isActive) list.current?.close();
  }, [isActive]);

  return (
    <>
      <CameraGestures
        onTap={(point) => {
          host.resetBatterySaverTimer();
          // While the list is open, a tap only closes it and leaves the focus alone.
          if (isListOpen) list.current?.close();
          else focus.tap(point);
        }}
        onSwipeUp={openList}
      />
      <div ref={flash} className={styles.flash} />
      <ScannerCameraOverlay
        isListOpen={isListOpen}
        isCovered={showsIntro}
        isLoading={isLoading}
        onShutter={requestTapMatch}
        onPhoto={() => void scanPhoto()}
        onOpenList={openList}
        onForget={forget}
      />
      <ScannedCardsSheet
        ref={list}
        onOpenChange={setListOpen}
        onClose={() => list.current?.close()}
        onAddCards={() => setAdding(true)}
      />
      <ScanListAddCardsModal visible={isAdding} onClose={() => setAdding(false)} />
      {isBinder && <BinderCardSheet />}
      <MultiMatchModal onForget={forget} />
      {showsIntro && (
        <BinderOnboarding
          onDismiss={() => {
            dismissBinderOnboarding();
            host.resetBatterySaverTimer();
          }}
        />
      )}
    </>
  );
}
