/** Hands the one camera from tool to tool. The model is exchanged once the old tool has done with its last frame. */

const DRAIN_TIMEOUT_MS = 2000;
const DRAIN_POLL_MS = 16;

/** The tool that has the camera. It is told when it loses it, and may still be busy with a frame then. */
interface Holder {
  onDeactivate(): void;
  frameInFlight(): boolean;
}

interface ToolSwitchHost<ToolName> {
  getTool(): ToolName;
  isAllowed(tool: ToolName): boolean;
  /** From here on, results of the other tool don't count. */
  setActiveToolSync(tool: ToolName): void;
  getRegistration(tool: ToolName): Holder | undefined;
  commit(tool: ToolName): void;
  resetBatterySaverTimer(): void;
  swapModel(tool: ToolName): void;
}

export interface ToolSwitcher<ToolName> {
  /** False when the camera can't change hands now. */
  switchTool(tool: ToolName): boolean;
  /** The old tool is still busy with a frame. */
  isDraining(): boolean;
  dispose(): void;
}

export function createToolSwitcher<ToolName>(host: ToolSwitchHost<ToolName>): ToolSwitcher<ToolName> {
  let isSwitching = false;
  let isDisposed = false;
  let poll: ReturnType<typeof setTimeout> | undefined;
  let draining = false;

  function drain(tool: ToolName, isBusy: () => boolean) {
    clearTimeout(poll);
    draining = true;
    const began = Date.now();
    const step = () => {
      if (isBusy() && Date.now() - began < DRAIN_TIMEOUT_MS) {
        poll = setTimeout(step, DRAIN_POLL_MS);
        return;
      }
      draining = false;
      host.swapModel(tool);
    };
    step();
  }

  return {
    switchTool(tool) {
      const old = host.getTool();
      if (isDisposed || isSwitching || tool === old || !host.isAllowed(tool)) return false;
      const registration = host.getRegistration(old);
      isSwitching = true;
      try {
        host.setActiveToolSync(tool);
        registration?.onDeactivate();
        host.commit(tool);
        host.resetBatterySaverTimer();
      } finally {
        isSwitching = false;
      }
      drain(tool, () => registration?.frameInFlight() ?? false);
      return true;
    },
    isDraining: () => draining,
    dispose() {
      isDisposed = true;
      clearTimeout(poll);
      draining = false;
    },
  };
}
