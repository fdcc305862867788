/** The model that finds cards, a hundred megabytes that both tools share. */
import { getModelSync, preloadModel } from '@app/lib/cameraModel';
import { recordErrorOnce } from '@app/utils/logs';

export function createModelLoader(onChange: () => void) {
  let hasFailed = false;
  return {
    get hasFailed() {
      return hasFailed;
    },
    async load() {
      if (getModelSync()) return;
      try {
        await preloadModel();
      } catch (error) {
        recordErrorOnce(error);
        hasFailed = true;
      }
      onChange();
    },
    /** Another attempt begins. */
    forgetFailure: () => void (hasFailed = false),
  };
}
