// Tests a hook inside a component that can be rendered again, hidden and shown, as screens are.
import { Activity, useLayoutEffect } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';

export interface Followed<Input, Result> {
  /** The hook's results, one for each render. */
  readonly seen: Result[];
  show(input: Input): void;
  hide(): void;
  /** Resolves with the first result for the present input that passes the check. */
  until(isRight: (result: Result) => boolean): Promise<Result>;
}

export function follow<Input, Result>(
  useIt: (input: Input) => Result,
  first: Input,
): Followed<Input, Result> {
  const seen: Result[] = [];
  const root = createRoot(document.createElement('div'));
  let input = first;
  let shownAt = 0;
  const drawn = new EventTarget();

  function View(properties: { input: Input }) {
    const result = useIt(properties.input);
    useLayoutEffect(() => {
      seen.push(result);
      drawn.dispatchEvent(new Event('result'));
    });
    return null;
  }
  // Synchronous, as for an event of the user.
  const draw = (mode: 'visible' | 'hidden') =>
    flushSync(() =>
      root.render(
        <Activity mode={mode}>
          <View input={input} />
        </Activity>,
      ),
    );
  draw('visible');

  return {
    seen,
    show(next) {
      input = next;
      shownAt = seen.length;
      draw('visible');
    },
    hide: () => draw('hidden'),
    async until(isRight) {
      while (seen.length === shownAt || !isRight(seen.at(-1)!))
        await new Promise((resolve) => drawn.addEventListener('result', resolve, { once: true }));
      return seen.at(-1)!;
    },
  };
}
