// Draws a component that does nothing but call a hook, as screens do: it renders anew, is hidden, and comes back.
import { Activity, useLayoutEffect } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';

export interface Followed<Input, Result> {
  /** The hook's results, one for each render. */
  readonly seen: Result[];
  show(input: Input): void;
  hide(): void;
  /** The last result since the input was shown, once it is as wished. */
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
  // At once, as after a tap or a key.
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
