/** Which tool has the camera, and how it goes to the other one. */
import { liveValue } from '@app/utils/liveValue';
import { nextActivationGen, TOOL_INDEX } from '../activationGen';
import type { CameraToolRegistration, ToolName } from '../CameraHostContext';
import { createToolSwitcher } from '../toolSwitch';
import { isEqual } from './isEqual';

interface Listeners {
  /** Called once the camera is the other tool's. */
  onSwitch: (to: ToolName) => void;
  /** A tool has come, gone or told something new. */
  onChange: () => void;
  wake: () => void;
  loadModel: () => void;
}

export function createActiveTool({ onSwitch, onChange, wake, loadModel }: Listeners) {
  let name: ToolName = 'scanner';
  let generation = nextActivationGen();
  const registrations = new Map<ToolName, CameraToolRegistration>();
  let isPhotoJobRunning = false;
  const activeToolSync = liveValue<number>(TOOL_INDEX.scanner);
  const activationGenSync = liveValue(generation);

  const switcher = createToolSwitcher<ToolName>({
    getTool: () => name,
    isAllowed: () =>
      !isPhotoJobRunning &&
      ![...registrations.values()].some((registration) => registration.photoJobRunning()),
    setActiveToolSync: (to) => activeToolSync.set(TOOL_INDEX[to]),
    getRegistration: (of) => registrations.get(of),
    commit(to) {
      generation = nextActivationGen();
      activationGenSync.set(generation);
      name = to;
      onSwitch(to);
    },
    resetBatterySaverTimer: wake,
    // Scanner and centering tool share one detection model.
    swapModel: loadModel,
  });

  return {
    get name() {
      return name;
    },
    /** Another number for each time that a tool gets the camera. */
    get generation() {
      return generation;
    },
    /** Undefined right after a switch, when the new tool hasn't registered yet. */
    get registration() {
      return registrations.get(name);
    },
    activeToolSync,
    activationGenSync,
    switchTo: switcher.switchTool,
    isDraining: switcher.isDraining,
    isRegistered: (of: ToolName) => registrations.has(of),

    register(of: ToolName, registration: CameraToolRegistration | null) {
      const known = registrations.get(of);
      if (!registration) registrations.delete(of);
      else if (known && isSameRegistration(known, registration)) return;
      else registrations.set(of, registration);
      if (known || registration) onChange();
    },

    setPhotoJobRunning: (isRunning: boolean) => void (isPhotoJobRunning = isRunning),

    /** Whether the camera screen is there at all. */
    setPresent: (isPresent: boolean) => activeToolSync.set(isPresent ? TOOL_INDEX[name] : -1),
  };
}

/** A tool tells anew after each of its renders, mostly the same. */
const isSameRegistration = (a: CameraToolRegistration, b: CameraToolRegistration) =>
  isEqual({ viewfinderExtras: undefined, ...a }, { viewfinderExtras: undefined, ...b });
