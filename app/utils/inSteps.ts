/** A frame: longer steps would hold the page up, shorter ones would only add pauses. */
const STEP_MS = 16;

/**
 * The items of a long loop one after the other, with pauses in which the page answers fingers and draws. What takes long
 * for a single item holds it up all the same.
 */
export async function* inSteps<Item>(items: Iterable<Item>): AsyncGenerator<Item, void, undefined> {
  let start = performance.now();
  for (const item of items) {
    yield item;
    if (performance.now() - start < STEP_MS) continue;
    await new Promise((resolve) => setTimeout(resolve));
    start = performance.now();
  }
}
