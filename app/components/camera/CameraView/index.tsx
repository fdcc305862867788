/*
 * Gives the camera host a video element to show its picture in while mounted, reports the
 * element's size to the host's layout value and scales the element with the zoom, all without
 * rendering again.
 */
import { useLayoutEffect, useRef } from 'react';
import type { useCameraHost } from '../useCameraHost';
import styles from './CameraView.module.css';

/** The camera's picture, which fills its place. */
export function CameraView({ host }: ReturnType<typeof useCameraHost>['cameraProps']) {
  const video = useRef<HTMLVideoElement>(null);
  useLayoutEffect(() => {
    const element = video.current!;
    const { zoom, cameraLayout } = host.state.value;
    const enlarge = () => (element.style.scale = String(zoom.value));
    const measure = () => cameraLayout.set({ width: element.clientWidth, height: element.clientHeight });
    const size = new ResizeObserver(measure);
    size.observe(element);
    // The observer reports only later, so size and scale are set by hand before the host gets the
    // element.
    measure();
    enlarge();
    const stop = zoom.watch(enlarge);
    host.showIn(element);
    return () => {
      host.showIn(null);
      size.disconnect();
      stop();
    };
  }, [host]);
  return (
    <div className={styles.camera}>
      <video ref={video} className={styles.picture} muted playsInline disablePictureInPicture />
    </div>
  );
}
