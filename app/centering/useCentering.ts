import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { safeArea } from '@platform/safeArea';
import { windowSize } from '@platform/windowSize';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { useDetectionFocus } from '@app/components/camera/detectionFocus';
import { homeFor } from '@app/components/camera/Viewfinder';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { unsavedWork } from '@app/lib/unsavedWork';
import { useWhenLeft } from '@app/utils/hiddenScreens';
import { useLiveValue } from '@app/utils/liveValue';
import { createCenteringSession } from './session';
import { sweepOnce } from './sweep';

/** The tool's session, which stays while the scanner has the camera. */
export function useCentering(isCovered: boolean) {
  const host = useCameraHostContext();
  const focus = useDetectionFocus(host);
  const { mode } = useScannerSettings();
  const [session] = useState(() => createCenteringSession({ host, focus, isCovered }));
  useLayoutEffect(() => session.update({ host, focus, isCovered }));
  const review = useLiveValue(session.controller.state);
  const feedback = useLiveValue(session.feedback);
  const isActive = host.tool === 'centering';

  // Stays while other screens hide the tool, which keeps the measured card.
  const { isUnsaved } = session.controller;
  useEffect(() => void unsavedWork.add(isUnsaved), [isUnsaved]);
  useWhenLeft(() => unsavedWork.delete(isUnsaved));

  useEffect(() => void sweepOnce(), []);

  // A pending press of the shutter is cancelled by leaving the screen or choosing another mode.
  const isHere = isActive && host.focused;
  useEffect(() => session.cancelShutter, [session, mode, isHere]);

  const { viewfinder } = host;
  const { width, height } = useSyncExternalStore(windowSize.watch, () => windowSize.current);
  const insets = useSyncExternalStore(safeArea.watch, () => safeArea.insets);
  useLayoutEffect(() => {
    if (!isActive) return;
    const { rect, radius } = homeFor('centering', width, height, insets);
    viewfinder.setHome(rect, radius, { animate: false, moveCorners: !session.isTracking.value });
  }, [session, viewfinder, isActive, width, height, insets]);

  const measures = isActive && host.isActive && review.isLive && !isCovered;
  useEffect(() => {
    if (measures) return;
    session.rest();
    // A pending press would only time out while the user is busy with something else.
    session.cancelShutter();
  }, [session, measures]);

  return { host, focus, session, review, feedback, isActive, measures };
}

export type Centering = ReturnType<typeof useCentering>;
