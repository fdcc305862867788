import { phonePage, type Row } from './row';

const LIMIT_KB = 250;

export const row: Row = {
  name: 'Script before the first screen, compressed',
  against: 'what a phone may load',
  unit: 'KB',
  good: 1,
  async measure(bench) {
    const { page, session } = await phonePage(bench);
    await session.send('Network.enable');
    const scripts = new Set<string>();
    let bytes = 0;
    session.on('Network.responseReceived', ({ requestId, response }) => {
      if (response.mimeType === 'text/javascript') scripts.add(requestId);
    });
    session.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
      if (scripts.has(requestId)) bytes += encodedDataLength;
    });
    await page.goto(bench.address);
    await page.waitForSelector('#splash', { state: 'detached' });
    await page.context().close();
    return { measured: bytes / 1000, against: LIMIT_KB };
  },
};
