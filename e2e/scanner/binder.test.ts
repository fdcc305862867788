// The browser's own camera, which films a binder page with three cards that the scanner doesn't know.
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { greyOf, hashPicture } from '../../formats/pictureHash';
import { binderPage } from '../../phone/camera/scenes';
import { HashIndex, packHashes, totalDistance } from '../../platform/vision/hashIndex';
import { fakeCamera, knownHashes, photograph } from '../support/film';
import { phonesForThisFile } from '../support/phones';
import { openScanner, UNTIL_SEEN } from '../support/scanning';

/**
 * `turnAt` spreads one full sine wave over this many pictures, so a picture 30 would look like
 * picture 0 and the film can start over without a jump.
 */
const PICTURES = 30;
/**
 * Places in `ids`, counted from 0, and not card ids. They must stay below 9, and the counts in the
 * test follow from them: nine cards less these three leave six that are recognised.
 */
const UNKNOWN = [1, 4, 7];
/** Some pictures differ so much from the hash of their card that the scanner names them only by luck. */
const MOST_OFF = 45;

const camera = fakeCamera();
/**
 * The camera has to exist first, because its arguments go to the browser. The film itself is made
 * later, in `beforeAll`, which is still before any page is opened.
 */
const phones = phonesForThisFile(...camera.args);
let ids: number[];

/** A card's picture, mirrored if the scanner mustn't recognise it. */
async function drawn(id: number, isMirrored: boolean) {
  const answer = await fetch(`${inject('address')}/stravo/storage/v1/object/public/assets/cards/${id}.webp`);
  const picture = await loadImage(Buffer.from(await answer.arrayBuffer()));
  const canvas = createCanvas(picture.width, picture.height);
  const context = canvas.getContext('2d');
  // Sends x to width - x: with a width of 100, the left edge lands at 100 and the right edge at 0.
  // Without the shift by the width, the mirrored picture would lie left of the canvas and nothing
  // of it would be seen.
  if (isMirrored) context.setTransform(-1, 0, 0, 1, picture.width, 0);
  context.drawImage(picture, 0, 0);
  return canvas;
}

const pixelsOf = (canvas: Awaited<ReturnType<typeof drawn>>) =>
  canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height);

beforeAll(async () => {
  const cards = (await knownHashes(inject('address'))).map((card) => ({ ...card, id: String(card.id) }));
  const index = new HashIndex();
  index.replace(packHashes(cards));
  ids = [];
  // `at` is a place both in `cards` and in `index`, so this relies on the packed hashes keeping
  // the order of `cards`. Steps of 50 spread the choice over the known cards, and a skipped card
  // is made up for by going on further.
  for (let at = 0; ids.length < 9; at += 50) {
    const id = Number(cards[at]!.id);
    // The user would have to say which print it is.
    if (index.reprints(at).length > 1) continue;
    const { width, height, data } = pixelsOf(await drawn(id, false));
    const hash = hashPicture(greyOf(data, width, height));
    // The limit itself still counts: a distance of 45 is taken, one of 46 is passed over.
    if (totalDistance(index.distance(hash, at)) <= MOST_OFF) ids.push(id);
  }
  // `Promise.all` keeps the order of `ids`, whichever picture arrives first, so a place in
  // `UNKNOWN` means the same card here and in the test.
  const pictures = await Promise.all(ids.map((id, at) => drawn(id, UNKNOWN.includes(at))));
  // Swings around 1, between 0.5 and 1.5: it is 1 at picture 0, nearly 1.5 at picture 7, 1 again
  // at picture 15 and nearly 0.5 at picture 22.
  const turnAt = (at: number) => 1 + Math.sin((2 * Math.PI * at) / PICTURES) / 2;
  await camera.show(
    Array.from({ length: PICTURES }, (_, at) => photograph({ cards: binderPage(pictures, turnAt(at)) })),
  );
});
afterAll(camera.remove);

test('a binder page tells which cards it does not know, and they are added by hand', async () => {
  const page = await phones.open();
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  await openScanner(page, inject('address'), ids);
  await button(/^Mode/).tap(UNTIL_SEEN);
  await page.getByRole('menuitemradio', { name: 'Binder' }).tap();
  await button('Got It').tap();

  // Paths with an empty `d` draw nothing, so they are left out of the count.
  const boxes = (colour: string) => page.locator(`svg path[style*="${colour}"]:not([d=""])`).count();
  const seen = async () => [await boxes('lime'), await boxes('rgb(255, 193, 7)')];
  // Both counts are read in one go and must be right together, so a moment with six of one colour
  // and two of the other doesn't pass.
  await expect.poll(seen, UNTIL_SEEN).toEqual([6, 3]);
  await page.getByTestId('shutter').tap();
  for (const told of ['Added 6 cards', '3 cards not recognized'])
    await page.getByText(told).first().waitFor();

  await button(/^Open scan list, 6/).tap();
  await button('Add cards by search').tap();
  const picker = page.getByRole('dialog', { name: 'Add Cards' });
  await picker.getByRole('searchbox').fill('snom');
  // The cards are named by their place from 1, so places 1, 4 and 7 are Snom 2, 5 and 8. The `\b`
  // keeps "Snom 2" from also matching a "Snom 20".
  for (const at of UNKNOWN)
    await picker.getByRole('button', { name: new RegExp(`^Snom ${at + 1}\\b`) }).tap();
  await picker.getByText('Added 3 cards').waitFor();
  await picker.getByRole('button', { name: 'Done' }).tap();
  const rows = page.getByTestId('scan-list').getByRole('button', { name: /^Snom/ });
  await expect.poll(() => rows.count()).toBe(9);
}, 240_000);
