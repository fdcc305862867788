// A thread that draws pictures, one after the other.
import { parentPort } from 'node:worker_threads';
import { drawPicture, type Order } from './order.ts';

let drawn: Promise<void> = Promise.resolve();

parentPort!.on('message', ({ id, order }: { id: number; order: Order }) => {
  drawn = drawn.then(async () => {
    try {
      // A copy, since a picture's own memory belongs to the canvas library.
      const picture = Uint8Array.from(await drawPicture(order));
      parentPort!.postMessage({ id, picture }, [picture.buffer]);
    } catch (error) {
      parentPort!.postMessage({ id, error });
    }
  });
});
