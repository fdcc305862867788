/** Focusing on a point. A way of asking that keeps failing on this device is given up. */
import type { CameraSettings, OpenCamera } from '@platform/camera';
import { recordErrorOnce } from '@app/utils/logs';
import type { FocusKind } from '../CameraHostContext';

const MOST_FAILURES = 3;

export function createFocus(camera: () => OpenCamera | undefined) {
  const failures = { auto: 0, tap: 0, refocus: 0, reset: 0 };
  let requests = 0;
  /** The focus must be reset once the camera starts again, since it was closed or refused the last time. */
  let isResetDue = false;

  const usable = (kind: keyof typeof failures) => {
    const current = camera();
    return current?.device.supportsFocusMetering && failures[kind] < MOST_FAILURES ? current : undefined;
  };

  /** True once the lens has done it; undefined when a newer request has taken its place. */
  async function request(kind: keyof typeof failures, focus: CameraSettings['focus'], on: OpenCamera) {
    const own = ++requests;
    isResetDue = false;
    try {
      await on.apply({ focus: focus ?? null });
      failures[kind] = 0;
      return own === requests ? true : undefined;
    } catch (error) {
      if (own !== requests) return undefined;
      // A camera that was closed meanwhile says nothing about the next one.
      if (camera() === on) {
        failures[kind]++;
        recordErrorOnce(error);
      }
      return false;
    }
  }

  function reset() {
    const current = usable('reset');
    if (!current) {
      isResetDue ||= !camera();
      return;
    }
    void request('reset', null, current).then((done) => {
      if (done === false) isResetDue = true;
    });
  }

  return {
    /** The point as fractions of the whole picture. False: not possible now. */
    focus(
      point: { x: number; y: number },
      kind: FocusKind = 'tap',
      onSettled?: (inFocus: boolean) => void,
    ): boolean {
      const current = usable(kind);
      if (!current) return false;
      void request(kind, point, current).then((done) => done !== undefined && onSettled?.(done));
      return true;
    },
    reset,
    cameraStarted() {
      if (isResetDue) reset();
    },
  };
}
