import type { Area, Picture } from '@platform/vision';

/** One moment of the preview. */
export interface CameraFrame {
  /** Copies the part of the frame that the user sees. That is expensive, so only for a frame that will be looked at. */
  take(): Picture;
}

/** Calls the listener for every new picture that the preview shows; returns an unsubscribe function. */
export function followFrames(
  video: HTMLVideoElement,
  zoom: () => number,
  onFrame: (frame: CameraFrame) => void,
): () => void {
  const take = () => ({ image: new VideoFrame(video), area: shownArea(video, zoom()) });
  const next = () => {
    request = video.requestVideoFrameCallback(next);
    onFrame({ take });
  };
  let request = video.requestVideoFrameCallback(next);
  return () => video.cancelVideoFrameCallback(request);
}

/** The preview fills its view, so what doesn't fit is cut off on both sides; enlarging it cuts off more. */
export function shownArea(video: HTMLVideoElement, zoom: number): Area {
  const { videoWidth, videoHeight, clientWidth, clientHeight } = video;
  const scale = zoom * Math.max(clientWidth / videoWidth, clientHeight / videoHeight);
  const width = clientWidth / scale;
  const height = clientHeight / scale;
  return { x: (videoWidth - width) / 2, y: (videoHeight - height) / 2, width, height };
}
