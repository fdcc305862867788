// The browser's own camera, which films a card in a slightly moving hand.
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { listen } from '../support/byKeyboard';
import { fakeCamera, inHand, knownCards, photograph, type KnownCard } from '../support/film';
import { phonesForThisFile } from '../support/phones';
import { startScanning, UNTIL_SEEN } from '../support/scanning';

const PICTURES = 30;

const camera = fakeCamera();
const phones = phonesForThisFile(...camera.args);
let card: KnownCard;
let other: KnownCard;

beforeAll(async () => {
  [card, other] = (await knownCards(inject('address'), 2)) as [KnownCard, KnownCard];
  // The hand's movement is given as a share of the film, from 0 up to 29/30. It never reaches 1,
  // which would repeat the first picture.
  const moment = (at: number) => ({ cards: [inHand(card.picture, at / PICTURES)], clutter: 4 });
  await camera.show(Array.from({ length: PICTURES }, (_, at) => photograph(moment(at))));
});
afterAll(camera.remove);

test('a card held to the camera is in the list once, however long it is held', async () => {
  const page = await phones.open();
  // Comes before the scanner starts, since the end of the test expects the full record of what was
  // told about the card.
  await listen(page);
  // Slows the page's time down: the scanner forgets a card after two seconds, too short for a busy machine.
  await page.addInitScript(() => {
    // The original is kept because the replacement calls it; calling `Date.now` by name there
    // would call itself without end.
    const now = Date.now;
    const start = now();
    // Twenty times slower: after 40 real seconds the page's clock has moved on by 2. The script is
    // added before `startScanning`, because it takes effect only on pages that load afterwards.
    Date.now = () => start + (now() - start) / 20;
  });
  await startScanning(page, inject('address'), [card.id]);

  const filmed = () =>
    page
      .locator('video')
      .evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames);
  // The video may have been running for a while, so the frames are counted from here and not from
  // zero.
  const before = await filmed();
  // More than 120 further frames, four times the length of the film, give the scanner many chances
  // to add the same card again.
  await expect.poll(filmed, UNTIL_SEEN).toBeGreaterThan(before + 4 * PICTURES);
  await page.getByRole('button', { name: /^Open scan list/ }).tap();
  const rows = page.getByTestId('scan-list').getByRole('button', { name: /^Snom/ });
  // `count()` doesn't wait, and would give 0 if the list had not been drawn yet. Once a row is
  // there, the count is read a single time, so a second row fails the test at once.
  await rows.first().waitFor();
  expect(await rows.count()).toBe(1);
  // Other messages are left out, and the whole list is compared, so a card that is announced twice
  // would fail as well.
  const named = () => page.evaluate(() => told.filter((words) => words.startsWith('Snom')));
  await expect.poll(named).toEqual(['Snom 1 added']);
}, 240_000);

test('a card in a photo of the library joins the one before the camera', async () => {
  const page = await phones.open();
  await startScanning(page, inject('address'), [card.id, other.id]);
  // Begins to wait before the tap and is awaited only after it. Started later, it could miss the
  // event; awaited here, it would hold up the tap that causes the event.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Scan from photo' }).tap();
  const photo = photograph({ cards: [inHand(other.picture, 0)], clutter: 0 });
  await (await chooser).setFiles({ name: 'binder.jpg', mimeType: 'image/jpeg', buffer: photo });
  await page.getByRole('button', { name: 'Use photo' }).tap();
  // The camera may name its own card right after it, so only the list shows it for certain.
  await page.getByRole('button', { name: /^Open scan list/ }).tap();
  await page
    .getByTestId('scan-list')
    .getByRole('button', { name: /^Snom 2/ })
    .waitFor(UNTIL_SEEN);
}, 240_000);
