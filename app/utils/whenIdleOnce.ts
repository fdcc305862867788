import { whenIdle } from '@platform/idle';

/** Several calls of `ask` before the next idle moment run the work once. */
export function whenIdleOnce(work: () => void, timeout: number) {
  let cancel: (() => void) | undefined;
  return {
    ask() {
      cancel ??= whenIdle(() => {
        cancel = undefined;
        work();
      }, timeout);
    },
    cancel() {
      cancel?.();
      cancel = undefined;
    },
  };
}
