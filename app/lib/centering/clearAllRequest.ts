/** Any screen may have all results deleted. The centering tool does it itself while it is there, since it may hold one. */
import { recordErrorOnce } from '@app/utils/logs';
import { clearAll } from './storage';

type Handler = () => void | Promise<void>;
let handler: Handler | undefined;

/** Returns a function that ends it. */
export function registerClearAllHandler(own: Handler): () => void {
  handler = own;
  return () => {
    if (handler === own) handler = undefined;
  };
}

export async function requestClearAll(): Promise<void> {
  await (handler ? handler() : clearAll().catch(recordErrorOnce));
}
