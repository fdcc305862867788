/**
 * The library looks like a promise that is fulfilled with itself, so whoever awaits it, or a module that hands it out
 * under its own name, waits for ever.
 */
import * as module from '@techstark/opencv-js';

const { default: library } = module as unknown as { default: typeof module & { then?: unknown } };
delete library.then;

export { library };
