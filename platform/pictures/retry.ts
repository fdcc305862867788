/**
 * Retries pictures that failed to load, with growing delays (exponential backoff) for as long as they are visible. A
 * page can't tell a missing picture from a weak signal while the browser believes itself online.
 */
import { network } from '@platform/network';

const FIRST_DELAY_MS = 2000;
const LONGEST_DELAY_MS = 60_000;

const delays = new WeakMap<HTMLImageElement, number>();

/** Asks for a picture again that has just failed: when the network comes back, or after a while. */
export function retryPicture(picture: HTMLImageElement): void {
  const delay = delays.get(picture) ?? FIRST_DELAY_MS;
  delays.set(picture, Math.min(delay * 3, LONGEST_DELAY_MS));

  const stopWaiting = () => {
    clearTimeout(timer);
    forget();
  };
  const retry = () => {
    clearTimeout(timer);
    if (!picture.isConnected) return stopWaiting();
    // Pictures on a hidden screen wait until it is shown again.
    if (!network.online || !picture.checkVisibility()) return void (timer = setTimeout(retry, delay));
    stopWaiting();
    picture.src = String(picture.getAttribute('src'));
  };
  let timer = setTimeout(retry, delay);
  const forget = network.watch(() => network.online && retry());
}
