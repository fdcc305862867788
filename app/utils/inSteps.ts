/** A frame: longer steps would hold the page up, shorter ones would only add pauses. */
const STEP_MS = 16;

/**
 * Cuts a long loop into steps, with pauses between them in which the page answers fingers and draws. Each step gives as
 * many of the items as there is time for; what takes long for a single item holds the page up all the same.
 */
export async function* inSteps<Item>(items: Iterable<Item>): AsyncGenerator<Iterable<Item>, void, undefined> {
  const rest = items[Symbol.iterator]();
  let isOver = false;

  function* step() {
    const start = performance.now();
    do {
      const next = rest.next();
      if (next.done) return void (isOver = true);
      yield next.value;
    } while (performance.now() - start < STEP_MS);
  }

  for (;;) {
    yield step();
    if (isOver) return;
    await new Promise((resolve) => setTimeout(resolve));
  }
}
