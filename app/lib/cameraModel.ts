/**
 * The vision library of the camera tools. Both tools share it, so that a switch between them costs nothing; it takes
 * seconds to load, and is released while the app is away.
 */
import { vision } from '@platform/vision';

export interface CameraModel {
  /** The accelerators the model runs on besides the processor, for the reports. */
  readonly delegates: readonly string[];
}

let model: CameraModel | null = null;
let loading: Promise<CameraModel | null> | undefined;

export const getModelSync = (): CameraModel | null => model;

/** Null when it was released meanwhile. */
export function preloadModel(): Promise<CameraModel | null> {
  if (model) return Promise.resolve(model);
  const own: Promise<CameraModel | null> = (loading ??= vision.prepare().then(
    () => {
      if (loading !== own) return null;
      loading = undefined;
      return (model = { delegates: [] });
    },
    (error) => {
      if (loading !== own) return null;
      loading = undefined;
      throw error;
    },
  ));
  return own;
}

export function releaseAllModels(): void {
  model = null;
  loading = undefined;
  vision.release();
}
