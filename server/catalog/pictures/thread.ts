// A thread that draws pictures, one after the other.
import { parentPort } from 'node:worker_threads';
import { drawPicture, type Order } from './order.ts';

let drawn: Promise<void> = Promise.resolve();

parentPort!.on('message', ({ id, order }: { id: number; order: Order }) => {
  drawn = drawn.then(async () => {
    try {
      // Copies the picture, since memory that belongs to the canvas library can't be transferred.
      const picture = Uint8Array.from(await drawPicture(order));
      parentPort!.postMessage({ id, picture }, [picture.buffer]);
    } catch (error) {
      parentPort!.postMessage({ id, error });
    }
  });
});
