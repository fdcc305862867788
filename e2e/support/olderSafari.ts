// Makes Chromium like Safari up to version 18, in which only workers can write files, by synchronous access.
import type { Page } from 'playwright-core';

const WITHOUT_WRITABLE_FILES = 'delete FileSystemFileHandle.prototype.createWritable;';

export async function writeByWorkersOnly(page: Page): Promise<void> {
  await page.addInitScript(WITHOUT_WRITABLE_FILES);
  await page.route('**/assets/download.worker-*.js', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: `${WITHOUT_WRITABLE_FILES}${await response.text()}` });
  });
}
