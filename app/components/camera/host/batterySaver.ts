import { liveValue, type LiveValue } from '@app/utils/liveValue';
import type { IdleState } from '../CameraHostContext';

/** So long after the last card or touch, the camera looks at fewer frames, at fewer still, and then rests. */
const IDLE_AFTER_MS = [30_000, 60_000, 120_000];
const CHECK_EVERY_MS = 5000;

interface BatterySaver {
  readonly idleState: LiveValue<IdleState>;
  /** To be called for every touch and every card in view: the time until the camera rests begins anew. */
  wake(): void;
  /** To be called when the camera starts and stops: only while it runs does anyone miss a card. */
  watch(isRunning: boolean): void;
}

export function createBatterySaver(): BatterySaver {
  const idleState = liveValue<IdleState>(0);
  let lastSign = Date.now();
  let checks: ReturnType<typeof setInterval> | undefined;
  const check = () => {
    const quiet = Date.now() - lastSign;
    idleState.set(IDLE_AFTER_MS.filter((limit) => quiet >= limit).length as IdleState);
  };
  function wake() {
    lastSign = Date.now();
    idleState.set(0);
  }
  return {
    idleState,
    wake,
    watch(isRunning) {
      clearInterval(checks);
      checks = isRunning ? setInterval(check, CHECK_EVERY_MS) : undefined;
      // However long a dialog has kept the camera off, it has its full time again.
      if (isRunning) wake();
    },
  };
}

export const framesPerSecond = (idle: IdleState, highFps: boolean): number =>
  idle === 0 ? (highFps ? 60 : 30) : idle === 1 ? 30 : 15;
