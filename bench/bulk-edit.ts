/*
 * Measures two kinds of work on many cards: how many components render when one more is selected,
 * and how long it takes to move 1,000 of them. Both start from a page with a generated catalog of
 * one large and one small set. For the first, a hook put in place before React loads adds up the
 * renders of each commit in a global counter, and the small set gives the figure to compare with.
 * The second is timed in the page and compared with plain frames.
 */
import type { Page } from 'playwright-core';
import { addCopies, startCollecting } from '../e2e/support/collector';
import { plainFrames } from './plain';
import { phonePage, slowDown, type Bench, type Row } from './row';

const MANY = 5000;
const FEW = 50;
const OWNED = 1500;
/**
 * The button "Move 1,000 cards" below is found by this number in words, so the two have to change
 * together.
 */
const MOVED = 1000;

/**
 * Makes 5,050 cards: 1 to 5,000 go to set 1 and 5,001 to 5,050 to set 2.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name, active) VALUES (1, 3, 'Large', 1), (2, 3, 'Small', 1);
  WITH RECURSIVE n (id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM n WHERE id < ${MANY + FEW})
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, active)
    SELECT id, 3, iif(id > ${MANY}, 2, 1), 'Card ' || id, id, 1, '["n"]', 1 FROM n;`;

/**
 * The few fields of React's internal tree that the counter reads. `alternate` is the same node in
 * the tree before, or null when it is new.
 */
interface Fiber {
  flags: number;
  alternate: Fiber | null;
  child: Fiber | null;
  sibling: Fiber | null;
  type: unknown;
}

/** Counts the components that React runs, as its own tools for developers do. */
function countRenders() {
  const PERFORMED_WORK = 1;
  // Walks down the tree that was just committed. A node counts if its type is a function and its
  // flag says that it ran; DOM elements have a string as type and add nothing themselves, but
  // their children are still visited.
  const count = (fiber: Fiber): number => {
    const former = fiber.alternate;
    let renders = Number(typeof fiber.type === 'function' && (fiber.flags & PERFORMED_WORK) > 0);
    // Children that are the same as before were reused without rendering them.
    if (!former || former.child !== fiber.child)
      for (let child = fiber.child; child; child = child.sibling) renders += count(child);
    return renders;
  };
  // React looks for this global when it loads and reports to it only if it is there by then.
  Object.assign(globalThis, {
    renders: 0,
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberUnmount() {},
      onPostCommitFiberRoot() {},
      // Runs after each commit, when `root.current` already is the new tree.
      onCommitFiberRoot(_: number, root: { current: Fiber }) {
        (globalThis as unknown as { renders: number }).renders += count(root.current);
      },
    },
  });
}

const collectorsPage = async (bench: Bench): Promise<Page> => {
  const { page } = await phonePage(bench);
  // Has to come before the app is opened, since an init script only affects pages loaded later.
  await page.addInitScript(countRenders);
  await startCollecting(page, bench.address, CARDS);
  return page;
};

/** How many components render when one more card of a set is selected. */
async function selectOne(page: Page, setId: number): Promise<number> {
  await page.evaluate((setId) => void app.navigate('Set', { setId }), setId);
  await page.getByRole('button', { name: 'Select items' }).last().tap();
  const cells = page.getByRole('button', { name: /^Card \d+/ });
  // This first tap makes the selection. The click that is counted comes afterwards, on the second
  // cell.
  await cells.first().tap();
  await page.getByRole('toolbar').getByText('1 selected').waitFor();
  // Waits until notices and pictures no longer change by themselves.
  await page.waitForTimeout(4000);
  return cells.nth(1).evaluate(async (cell: HTMLElement) => {
    const counted = globalThis as unknown as { renders: number };
    // Reset directly before the click, so that renders from opening the set don't count.
    counted.renders = 0;
    cell.click();
    // React renders after a click in a microtask. Waiting for one lets that render finish, while
    // later work, such as timers, stays out of the count.
    await null;
    return counted.renders;
  });
}

export const rows: Row[] = [
  {
    name: 'One more card selected among 5,000',
    against: 'among 50',
    unit: 'components',
    good: 1,
    async measure(bench) {
      const page = await collectorsPage(bench);
      const against = await selectOne(page, 2);
      const measured = await selectOne(page, 1);
      await page.context().close();
      return { measured, against };
    },
  },
  {
    name: '1,000 cards moved, and drawn',
    against: '30 plain frames',
    unit: 'ms',
    good: 1,
    async measure(bench) {
      const page = await collectorsPage(bench);
      await addCopies(
        page,
        Array.from({ length: OWNED }, (_, place) => ({ itemId: String(place + 1) })),
      );
      // Adds a second list to move cards to, then opens the selected one, whose falling total
      // shows below that the move is done.
      await page.evaluate(() => {
        app.store.dispatch({ type: 'ADD_LIST_SAGA', data: { name: 'Trades' } });
        const { selectedListId: listId } = app.store.getState().listReducer;
        app.navigate('CollectionList', { listId });
      });
      // Nothing can be selected before the cards are there.
      await page
        .getByRole('button', { name: /^Card \d+/ })
        .first()
        .waitFor();
      await page.getByRole('button', { name: 'Select items' }).tap();
      await page.getByText('Select all', { exact: true }).tap();
      await page.getByRole('toolbar').getByRole('button', { name: 'Edit' }).tap();
      await page.getByRole('dialog').getByText('Move', { exact: true }).first().tap();
      await page.getByRole('button', { name: /^Move 1,000 cards/ }).tap();
      const confirm = page.getByRole('alertdialog').getByRole('button', { name: 'Move' });
      await confirm.waitFor();
      // Comes before both the move and the plain frames, so that the two are timed under the same
      // conditions.
      await slowDown(page);
      const measured = await confirm.evaluate(async (move: HTMLElement, left) => {
        const start = performance.now();
        move.click();
        // The total of the list shown has to fall to 1,500 - 1,000 = 500. The wait thus covers the
        // drawing too, not just the change of the data.
        while (!document.querySelector(`[aria-label="Total Cards: ${left}"]`))
          await new Promise(requestAnimationFrame);
        return performance.now() - start;
      }, OWNED - MOVED);
      const plain = await plainFrames(page);
      await page.context().close();
      return { measured, against: 30 * plain.time };
    },
  },
];
