import { useEffect, useState, useSyncExternalStore } from 'react';
import { useIsFocused } from '@react-navigation/core';
import { createCameraHost } from './host/cameraHost';

/** The camera screen's camera. Behind other screens it is closed, and comes back as it was. */
export function useCameraHost() {
  const [host] = useState(createCameraHost);
  const isFocused = useIsFocused();
  useEffect(() => host.run(), [host]);
  useEffect(() => {
    host.setInFront(isFocused);
    return () => host.setInFront(false);
  }, [host, isFocused]);
  const state = useSyncExternalStore(host.watch, () => host.state);
  return { ...state, cameraProps: { host } };
}
