/** Guides the user who holds a card before the camera: by its outline, a hint, and how far the measuring has come. */
import type { Quad } from '@platform/vision';
import { R } from '@platform/vision/centering';
import type { CameraHost } from '@app/components/camera/CameraHostContext';
import type { DetectionFocus } from '@app/components/camera/detectionFocus';
import { VIEWFINDER_COLOR } from '@app/components/camera/Viewfinder';
import { HOLDING } from '@app/lib/centering/capture';
import {
  createHintFilter,
  hintFor,
  initialProgressState,
  liveProgress,
} from '@app/lib/centering/liveFeedback';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { PaperThemeDark } from '@app/theme';
import { liveValue } from '@app/utils/liveValue';
import type { FeedbackState } from './feedback';
import type { LiveStatus } from './measuring';

interface Camera {
  readonly host: CameraHost;
  readonly focus: DetectionFocus;
}

const QUIET = { hint: null, isHolding: false };

export function createGuidance(feedback: FeedbackState, camera: () => Camera, isActive: () => boolean) {
  /** How far the measuring of the card has come, from 0 to 1. */
  const progress = liveValue(0);
  /** Whether the viewfinder follows a card. */
  const isTracking = liveValue(false);
  const hints = createHintFilter();
  let hold = initialProgressState;
  /** How many pictures of the present hold were good ones. */
  let good = 0;

  const animate = () => getScannerSettings().animatePolygon;

  return {
    progress,
    isTracking,

    follow({ capture, corners }: LiveStatus) {
      const { host, focus } = camera();
      const isHolding = capture.state === HOLDING;
      hold = liveProgress(hold, capture);
      progress.set(hold.peak);
      feedback.change({ isHolding, hint: hints.next(corners && hintFor(capture.hintReason)) });

      const { width, height } = host.cameraLayout.value;
      const outline = corners?.map(([x, y]) => [x * width, y * height]) as unknown as Quad | undefined;
      const isStuck = isHolding && capture.hintReason === R.blurred && capture.good <= good;
      good = isHolding ? capture.good : 0;
      focus.observe(outline ? [outline] : [], isStuck);
      isTracking.set(outline !== undefined);
      host.viewfinder.strokeColor.set(isHolding ? PaperThemeDark.colors.primary : VIEWFINDER_COLOR);
      if (!outline) return host.viewfinder.goHome({ animate: animate() });
      host.markDetection();
      host.viewfinder.follow(outline, { animate: animate() });
    },

    /** The camera shows nothing of a card any more. */
    rest() {
      const { host, focus } = camera();
      hints.reset();
      hold = initialProgressState;
      good = 0;
      progress.set(0);
      isTracking.set(false);
      feedback.change(QUIET);
      focus.clear();
      if (!isActive()) return;
      host.viewfinder.strokeColor.set(VIEWFINDER_COLOR);
      host.viewfinder.goHome({ animate: animate() });
    },
  };
}
