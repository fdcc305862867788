// What the phone tells the app: on a real one through the browser, on a desk through the drawn phone.
import type { Browser, BrowserContextOptions, Frame, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, inject, test } from 'vitest';
import { launch, PHONE } from '../support/browser';

/**
 * One browser serves all the tests here, and each test opens contexts of its own in it, so that
 * storage, history and emulated settings do not pass from one test to the next.
 */
let browser: Browser;

beforeAll(async () => void (browser = await launch()));
// Closes the contexts after a failed test too, so the tests themselves need no clean-up.
afterEach(async () => void (await Promise.all(browser.contexts().map((context) => context.close()))));
afterAll(() => browser.close());

/**
 * Options given here replace PHONE as a whole and are not merged with it. The drawn phone's tests
 * rely on this: they pass a viewport alone and so get a desk browser without the phone's touch and
 * scale settings.
 */
const newPage = async (options: BrowserContextOptions = PHONE) =>
  (await browser.newContext(options)).newPage();

/**
 * The path is joined straight onto the served address, so it has to begin with a slash.
 */
async function openPage(path = '/e2e/page/') {
  const page = await newPage();
  await page.goto(inject('address') + path);
  return page;
}

describe('back', () => {
  /** Opens a layer for each name. A press of Back closes the last one and adds its name to the page's title. */
  const openLayers = (page: Page | Frame, names: string[]) =>
    page.evaluate(async (names) => {
      const { back } = await platform<typeof import('@platform/back')>('back');
      document.title = '';
      for (const name of names) {
        // A layer forgets itself while it handles the press, so the next press reaches the layer
        // below. With a, b and c open, two presses make the title "c" and then "cb".
        const forget = back.on(() => {
          document.title += name;
          forget();
          // Answering true uses the press up. Otherwise the same press would go on to the older
          // layers and close them as well.
          return true;
        });
      }
    }, names);

  test('asks the newest handler first, and the next only when that one passes the press on', async () => {
    const page = await openPage();
    const asked = await page.evaluate(async () => {
      const { back } = await platform<typeof import('@platform/back')>('back');
      const asked: string[] = [];
      // The push returns the new length, which is above zero, so the handler notes its name and
      // then answers with what `uses` says.
      const handle = (name: string, uses: boolean) => back.on(() => asked.push(name) > 0 && uses);
      // The press is sent before its answer is pushed, so the names of the handlers asked stand in
      // front of the answer: "newest user true".
      const press = () => asked.push(String(device.send('back', undefined)));
      const forgetOldest = handle('oldest', false);
      const forgetUser = handle('user', true);
      handle('newest', false);
      press();
      forgetUser();
      press();
      forgetOldest();
      press();
      asked.push('return');
      // A handler that registers again keeps its place.
      const place = back.newPlace();
      // This one is registered after the place was taken and before the place is used. If only the
      // order of registering counted, "beneath" would be asked first; the expected "above beneath
      // true" shows that the place decides. "newest" is still registered, but "beneath" uses the
      // press before its turn comes.
      handle('above', false);
      back.on(() => asked.push('beneath') > 0, place);
      press();
      return asked;
    });
    expect(asked.join(' ')).toBe(
      'newest user true newest oldest false newest false return above beneath true',
    );
  });

  test('hears Escape, except where it was used already', async () => {
    const page = await openPage();
    await openLayers(page, ['a', 'b']);
    await page.keyboard.press('Escape');
    expect(await page.title()).toBe('b');
    // From here on each key press counts as used by the page. Layer a is still open, so a second
    // Escape that was heard would have made the title "ba".
    await page.evaluate(() => document.addEventListener('keydown', (event) => event.preventDefault()));
    await page.keyboard.press('Escape');
    expect(await page.title()).toBe('b');
  });

  test("hears the browser's own button, several times in a row, and then lets the user leave", async () => {
    // The first address gives the history an entry in front of the app, which the last press of
    // Back can leave to.
    const page = await openPage('/e2e/page/?before');
    await page.goto(`${inject('address')}/e2e/page/?app`);
    await openLayers(page, ['a', 'b', 'c']);
    // A tap counts as the user's own action. Browsers may pass over history entries that a page
    // added without one when Back is pressed.
    await page.touchscreen.tap(50, 50);
    for (const pressed of ['c', 'cb']) {
      await page.goBack();
      expect(await page.title()).toBe(pressed);
    }
    // Layer a is still open at this point. The reload drops the page's handlers but not the tab's
    // history, so this checks that what the earlier layers left there costs the user no extra
    // press: one closes d, the next leaves.
    await page.reload();
    await openLayers(page, ['d']);
    await page.goBack();
    expect(await page.title()).toBe('d');
    await page.goBack();
    await page.waitForURL('**/?before');
  });
});

describe('the launch', () => {
  const LINK = 'https://cards.example/card/7';

  // An address counts as a link only when it is not the start page and the app was not restored:
  // "/card/1" with `restored` set gives no link, while "/card/1?k=2" without it does. A link
  // handed over by the device counts in both cases.
  test.each([
    { began: 'at its start page', path: '/', launch: {}, restored: false, link: undefined },
    { began: 'by an address', path: '/card/1?k=2', launch: {}, restored: false, link: '/card/1?k=2' },
    { began: 'restored', path: '/card/1', launch: { restored: true }, restored: true, link: undefined },
    { began: 'by a widget', path: '/', launch: { link: LINK }, restored: false, link: LINK },
    {
      began: 'restored by a link',
      path: '/',
      launch: { restored: true, link: LINK },
      restored: true,
      link: LINK,
    },
  ])('is known when the app began $began', async ({ path, launch, restored, link }) => {
    const page = await newPage();
    // An init script runs before the page's own scripts, so the device's launch facts are there
    // when the app first looks for them.
    await page.addInitScript((launch) => void (globalThis.deviceAtStart = { launch }), launch);
    await page.goto(`${inject('address')}/e2e/page/`);
    const record = await page.evaluate(async (path) => {
      // Swaps the address without loading anything, and does so before `launch` and `links` are
      // asked for, so that they find the case's path as the one the app began with.
      history.replaceState(null, '', path);
      const { launch } = await platform<typeof import('@platform/launch')>('launch');
      const { links } = await platform<typeof import('@platform/links')>('links');
      return [launch.restored, launch.link, links.first];
    }, path);
    // A path is completed with the served address, a full link stays as it is because the base is
    // then ignored, and undefined stays undefined.
    const address = link && new URL(link, inject('address')).href;
    expect(record).toEqual([restored, address, address]);
  });

  test('by an address is not repeated by starting again, once that is open', async () => {
    const page = await openPage();
    const paths = await page.evaluate(async () => {
      const { links } = await platform<typeof import('@platform/links')>('links');
      history.replaceState({ backSteps: 0 }, '', '/u/mira/l/4?k=secret');
      // Both addresses are read before the first is forgotten. Forgetting the foreign card leaves
      // the path alone; forgetting the page's own address turns it into "/", so a new start would
      // not open the link again.
      return ['https://cards.example/card/7', location.href].map((opened) => {
        links.forget(opened);
        return location.pathname + location.search;
      });
    });
    expect(paths).toEqual(['/u/mira/l/4?k=secret', '/']);
  });

  test('is followed by later links, each heard once by everyone who listens at the start', async () => {
    const page = await openPage();
    const heard = await page.evaluate(async () => {
      const { links } = await platform<typeof import('@platform/links')>('links');
      // Nobody listens yet, so this link has to be kept until someone does.
      device.send('link', 'early');
      const heard: string[] = [];
      links.on((address) => heard.push(`1 ${address}`));
      const forget = links.on((address) => heard.push(`2 ${address}`));
      // Both listeners were added in the same turn, and both must have heard "early" by the time
      // this wait ends, or "late" would come before it in the list.
      await Promise.resolve();
      device.send('link', 'late');
      forget();
      device.send('link', 'last');
      return heard;
    });
    expect(heard).toEqual(['1 early', '2 early', '1 late', '2 late', '1 last']);
  });
});

test("a real phone's keyboard, insets, orientation and colour scheme are told as they change", async () => {
  const page = await openPage();
  // Page scale and safe area insets are set over the browser's own protocol, in a session tied to
  // this page.
  const phone = await page.context().newCDPSession(page);
  await page.evaluate(async () => {
    const { keyboard } = await platform<typeof import('@platform/keyboard')>('keyboard');
    const { safeArea } = await platform<typeof import('@platform/safeArea')>('safeArea');
    const { orientation } = await platform<typeof import('@platform/orientation')>('orientation');
    const { colorScheme } = await platform<typeof import('@platform/colorScheme')>('colorScheme');
    const tell = () => {
      const { top, bottom } = safeArea.insets;
      document.title = [keyboard.height, top, bottom, orientation.current, colorScheme.current].join(' ');
    };
    // One function serves all four watchers and reads everything anew, so the title shows the full
    // state whichever of them called.
    for (const ability of [keyboard, safeArea, orientation, colorScheme]) ability.watch(tell);
    tell();
  });
  // Changes reach the page a little later than the command that causes them, hence the polling.
  const told = (text: string) => expect.poll(() => page.title()).toBe(text);
  await told('0 0 0 portrait light');

  // Zooming in makes the visible part smaller too.
  await phone.send('Emulation.setPageScaleFactor', { pageScaleFactor: 2 });
  // Zooming alone should leave the title as it was, which would prove nothing. The change to dark
  // makes the page tell its state again while zoomed, and the keyboard's height must still be 0
  // then.
  await page.emulateMedia({ colorScheme: 'dark' });
  await told('0 0 0 portrait dark');
  await phone.send('Emulation.setPageScaleFactor', { pageScaleFactor: 1 });

  // No browser on a desk has a keyboard on its screen.
  await page.evaluate(() => {
    // An own property hides the real height, so the visible part seems 280 pixels shorter than the
    // window. It has to be configurable, or it could not be deleted again below.
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - 280, configurable: true });
    visualViewport!.dispatchEvent(new Event('resize'));
  });
  await told('280 0 0 portrait dark');
  await page.evaluate(() => {
    // Deleting the own property uncovers the browser's real height again, and the keyboard's
    // height returns to 0.
    Reflect.deleteProperty(visualViewport!, 'height');
    visualViewport!.dispatchEvent(new Event('resize'));
  });
  await told('0 0 0 portrait dark');

  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: 30, bottom: 20 } });
  await page.setViewportSize({ width: 844, height: 390 });
  await told('0 30 20 landscape dark');
});

describe('the drawn phone', () => {
  async function openPhone(viewport = { width: 1280, height: 800 }) {
    const page = await newPage({ viewport });
    await page.goto(`${inject('address')}/phone/?open=/e2e/page/`);
    // The first frame is the page itself, the second the app drawn inside it.
    const app = page.frames()[1]!;
    await app.waitForFunction(() => 'platform' in globalThis);
    return { page, app };
  }

  const start = (app: Frame) => app.evaluate(() => platform('device'));
  /** Does what makes the app load again, and waits until it has. */
  const reload = async (app: Frame, work: () => Promise<void>) => {
    // The wait for the navigation begins before the work that causes it; the other way round, a
    // quick reload could be missed.
    await Promise.all([app.waitForNavigation(), work()]);
    await app.waitForFunction(() => 'platform' in globalThis);
  };
  const facts = (app: Frame) => app.evaluate(() => device.facts);

  test('keeps its switches while the app starts again, and gives them up in a narrow window', async () => {
    const { page, app } = await openPhone();
    await page.getByLabel('Network').uncheck();
    await start(app);
    expect(await facts(app)).toMatchObject({ online: false, appState: 'active', keyboardHeight: 0 });
    await page.getByLabel('Keyboard').check();
    await page.getByLabel('Dark theme').press('Space');
    await page.getByLabel('Other apps refuse addresses').check();
    // Loads just the app's frame again. The switches belong to the page around it, and the app
    // must find them as they were left.
    await reload(app, () => app.evaluate(() => location.reload()));
    await start(app);
    const switched = { online: false, keyboardHeight: 300, colorScheme: 'dark', refusesAddresses: true };
    expect(await facts(app)).toMatchObject(switched);

    await page.setViewportSize({ width: 390, height: 700 });
    // The app now has the whole 390 by 700 window, not the 844 pixels of height that the drawn
    // phone's screen has.
    expect(await app.evaluate(() => [innerWidth, innerHeight])).toEqual([390, 700]);
    // The page around the app hears of its new width a moment later.
    const driven = async () => Object.values(await facts(app)).filter((value) => value !== undefined);
    await expect.poll(driven).toEqual([]);
    await expect.poll(() => page.getByLabel('Network').isVisible()).toBe(false);
    await page.setViewportSize({ width: 800, height: 500 });
    await expect.poll(() => facts(app)).toMatchObject(switched);
  });

  test('always shows the whole phone, whose screen keeps its true measures', async () => {
    // The window is lower than the phone's 844 pixels, so the phone must be drawn smaller while
    // the app still measures 390 by 844.
    const { page, app } = await openPhone({ width: 1024, height: 500 });
    await start(app);
    const measures = () => app.evaluate(() => [innerWidth, innerHeight]);
    expect(await measures()).toEqual([390, 844]);
    await page.getByLabel('Turned').check();
    await expect.poll(measures).toEqual([844, 390]);
    expect((await facts(app)).orientation).toBe('landscape');
    await app.evaluate(async () => {
      const { orientation } = await platform<typeof import('@platform/orientation')>('orientation');
      await orientation.lockUpright();
    });
    await expect.poll(measures).toEqual([390, 844]);
    expect((await facts(app)).orientation).toBe('portrait');
    await expect
      .poll(async () => {
        // The box is measured as drawn. It is wider than high although the screen is upright
        // again: the lock turns the app's picture, while the phone stays on its side.
        const box = (await page.locator('.phone').boundingBox())!;
        return box.width > box.height && box.x >= 0 && box.x + box.width < 1024 && box.y >= 0;
      })
      .toBe(true);
  });

  test('goes back as a phone does: keyboard, app, home screen', async () => {
    const { page, app } = await openPhone();
    await app.evaluate(async () => {
      const { back } = await platform<typeof import('@platform/back')>('back');
      const forget = back.on(() => {
        document.title = 'pressed';
        forget();
        return true;
      });
    });
    const back = page.getByRole('button', { name: 'Back' });
    await page.getByLabel('Keyboard').check();
    await back.click();
    // The title is still the page's own, so the first press put the keyboard away without reaching
    // the app's handler.
    expect(await app.title()).toBe('Platform');
    expect((await facts(app)).keyboardHeight).toBe(0);
    await back.click();
    expect(await app.title()).toBe('pressed');
    expect((await facts(app)).appState).toBe('active');
    // The handler forgot itself on the press before, so no one in the app uses this one and the
    // phone shows its home screen.
    await back.click();
    expect((await facts(app)).appState).toBe('background');
    await page.getByRole('button', { name: 'Varnelle' }).click();
    expect((await facts(app)).appState).toBe('active');
  });

  test('types into the app, which can put the keyboard away', async () => {
    const { page, app } = await openPhone();
    await start(app);
    await app.evaluate(() => document.body.append(document.createElement('input')));
    await app.locator('input').click();
    await page.getByLabel('Keyboard').check();
    // Ticking the switch took the focus into the page around the app, so the field needs it back
    // before the keys are pressed.
    await app.locator('input').focus();
    // The third key erases the x, which leaves "a7".
    for (const key of ['a', 'x', '⌫', '7'])
      await page.locator('.keys').getByText(key, { exact: true }).click();
    expect(await app.locator('input').inputValue()).toBe('a7');
    await app.evaluate(async () => {
      const { keyboard } = await platform<typeof import('@platform/keyboard')>('keyboard');
      keyboard.dismiss();
    });
    expect(await page.getByLabel('Keyboard').isChecked()).toBe(false);
    expect(await app.evaluate(() => document.activeElement === document.body)).toBe(true);
  });

  test('hands links over, to start the app or later, and restores it after a kill', async () => {
    const { page, app } = await openPhone();
    const open = async (link: string) => {
      await page.getByLabel('Open a link').fill(link);
      await page.keyboard.press('Enter');
    };
    const read = () =>
      app.evaluate(async () => {
        const { links } = await platform<typeof import('@platform/links')>('links');
        const { launch } = await platform<typeof import('@platform/launch')>('launch');
        links.on((address) => (document.title = address));
        return { restored: launch.restored, link: links.first };
      });
    // Opened before the app has asked for its links, so it arrives as the link that started the
    // app.
    await open('/card/7');
    expect(await read()).toEqual({ restored: false, link: `${inject('address')}/card/7` });
    await page.getByLabel('App in the background').check();
    // This time the app is running: the link goes to the listener that `read` added, and brings
    // the app to the front.
    await open('varnelle-widget://list/3');
    expect(await app.title()).toBe('varnelle-widget://list/3');
    expect((await facts(app)).appState).toBe('active');

    await reload(app, () => page.getByRole('button', { name: 'Kill' }).click());
    expect(await read()).toEqual({ restored: true, link: undefined });
    // An ordinary reload is neither a restoring nor a link from the device, so the page's own
    // address counts as the link again.
    await reload(app, () => app.evaluate(() => location.reload()));
    expect(await read()).toEqual({ restored: false, link: `${inject('address')}/e2e/page/` });
  });
});
