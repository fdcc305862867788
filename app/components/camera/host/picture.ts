/** The part of the camera's picture that the user sees, and where in it they have tapped. */
import { shownArea } from '@platform/camera';
import { liveValue } from '@app/utils/liveValue';
import type { Size } from '../CameraHostContext';

export function createPicture() {
  let view: HTMLVideoElement | null = null;
  const zoom = liveValue(1);
  const zoomOffset = liveValue(1);
  const cameraLayout = liveValue<Size>({ width: 0, height: 0 });
  return {
    zoom,
    zoomOffset,
    cameraLayout,
    showIn: (element: HTMLVideoElement | null) => void (view = element),

    resetZoom() {
      zoom.set(1);
      zoomOffset.set(1);
    },

    /** The place in the whole picture, in fractions, of a point in the view's own pixels. Null while there is no view. */
    placeOf({ x, y }: { x: number; y: number }) {
      if (!view) return null;
      const area = shownArea(view, zoom.value);
      return {
        x: (area.x + (x / view.clientWidth) * area.width) / view.videoWidth,
        y: (area.y + (y / view.clientHeight) * area.height) / view.videoHeight,
      };
    },
  };
}
