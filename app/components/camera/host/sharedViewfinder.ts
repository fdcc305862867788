/** The one viewfinder of both tools, which changes its shape when the camera goes from one to the other. */
import { safeArea } from '@platform/safeArea';
import { windowSize } from '@platform/windowSize';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { liveValue } from '@app/utils/liveValue';
import type { ToolName } from '../CameraHostContext';
import { createViewfinder, homeFor, VIEWFINDER_COLOR } from '../Viewfinder';

/** The viewfinder's way to the other tool's frame. */
const MORPH_MS = 300;

const home = (of: ToolName) => {
  const { width, height } = windowSize.current;
  return homeFor(of, width, height, safeArea.insets);
};

export function createSharedViewfinder(onArrived: () => void) {
  const viewfinder = createViewfinder(home('scanner'));
  /** The tool whose tab is marked. */
  const toolHighlight = liveValue<ToolName>('scanner');
  let isMorphing = false;
  let stop = () => {};

  return {
    viewfinder,
    toolHighlight,
    get isMorphing() {
      return isMorphing;
    },

    /** To be called before the new tool draws. */
    leaveFor(to: ToolName) {
      const { rect, radius } = home(to);
      viewfinder.beginMorph(rect, radius);
      viewfinder.strokeColor.set(VIEWFINDER_COLOR);
      isMorphing = true;
    },

    /** The new tool draws first: two frames, so that its own outline doesn't jump into the movement. */
    moveTo(to: ToolName) {
      stop();
      let timer: ReturnType<typeof setTimeout> | undefined;
      let frame = requestAnimationFrame(() => {
        frame = requestAnimationFrame(() => {
          const { animatePolygon } = getScannerSettings();
          toolHighlight.set(to);
          viewfinder.endMorph(animatePolygon, to === 'centering' ? 1 : 0);
          timer = setTimeout(
            () => {
              isMorphing = false;
              onArrived();
            },
            animatePolygon ? MORPH_MS : 0,
          );
        });
      });
      stop = () => {
        cancelAnimationFrame(frame);
        clearTimeout(timer);
      };
    },

    stop: () => stop(),
  };
}
