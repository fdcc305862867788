import { plainFrames } from './plain';
import { median, phonePage, type Row } from './row';

/** The time from the press until the other tab's long list has been painted. */
export const row: Row = {
  name: 'Another tab with a long list',
  against: 'two plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { page } = await phonePage(bench);
    // The cards would be installed meanwhile, which is measured elsewhere.
    await page.context().route('**/data-files/**', (route) => route.abort());
    await page.goto(`${bench.address}/e2e/app/`);
    for (const tab of ['Search', 'Sets']) {
      await page.getByRole('tab', { name: tab }).click();
      await page.getByText(`Card 5 of ${tab}`).waitFor();
    }
    // Waits for the app's remaining work after its start, which isn't measured here.
    await page.waitForTimeout(3000);
    const switches = await page.evaluate(async () => {
      const tabs = ['Search', 'Sets'].map((name) =>
        document.querySelector<HTMLElement>(`[role=tab][aria-label=${name}]`)!,
      );
      const untilPainted = async (work: () => void) => {
        await new Promise((resolve) => setTimeout(resolve, 200));
        const start = performance.now();
        work();
        await new Promise(requestAnimationFrame);
        // A message that is sent in a frame's callback arrives after the frame is painted.
        await new Promise((resolve) => {
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = resolve;
          port2.postMessage(null);
        });
        return performance.now() - start;
      };
      const switches: number[] = [];
      for (let round = 0; round < 40; round++) {
        const tab = tabs[round % 2]!;
        // Moves the focus to the tab, as a tap does.
        tab.focus();
        switches.push(await untilPainted(() => tab.click()));
      }
      return switches;
    });
    const plain = await plainFrames(page);
    await page.context().close();
    return { measured: median(switches), against: 2 * plain.time };
  },
};
