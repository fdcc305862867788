/** How pages write files: by themselves, or where the browser lets only workers write, through one of those. */
import type { Answer, Step } from './messages';
import { hasWritableFiles, replaceFile, type Produce } from './replace';
import { begin } from './worker';

export const writePieces = (path: string, produce: Produce): Promise<void> =>
  (hasWritableFiles() ? replaceFile : replaceByWorker)(path, produce);

async function replaceByWorker(path: string, produce: Produce): Promise<void> {
  const { port, failure } = begin({ write: path });
  let isOver = false;
  const ask = (step: Step) => {
    const answered = new Promise<void>((resolve, reject) => {
      // Each step takes over the port's handler, so a step sent before the last one is answered
      // would leave that one waiting forever.
      port.onmessage = ({ data: answer }: MessageEvent<Answer>) => {
        if (answer === 'done') return resolve();
        // After an error the worker closes its port, and would never answer an 'abort'.
        isOver = true;
        reject(answer.error);
      };
    });
    port.postMessage(step);
    return Promise.race([answered, failure]);
  };
  try {
    await produce((piece) => ask({ piece }));
    await ask('close');
  } catch (error) {
    // If `produce` itself threw, the worker still waits for a step. It answers 'abort' with an
    // error, after discarding the unfinished file.
    if (!isOver) await ask('abort').catch(() => {});
    throw error;
  } finally {
    port.close();
  }
}
