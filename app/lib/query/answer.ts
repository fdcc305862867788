/** The core of all hooks that read for a screen: when they load, and which answers are stale. */
import { startTransition, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { recordErrorOnce } from '@app/utils/logs';

type List = readonly unknown[];

const areSame = (one: List, other: List) =>
  one.length === other.length && one.every((element, place) => Object.is(element, other[place]));

interface Question {
  inputs: List;
  /** Questions with the same line wait for each other. */
  line: List;
  isOver: boolean;
  /** In milliseconds since the epoch; undefined until then, and after a failure. */
  answeredAt?: number;
}

interface Answer<Data> {
  key: List;
  inputs: List;
  data: Data;
  failed: boolean;
}

export interface ReadOptions<Data> {
  /**
   * How old an answer may be, in milliseconds, when the user comes back to the screen; an older one is read again while
   * it is shown. By default it lasts until an input changes.
   */
  maxAge?: number | (() => number);
  /** Gets what a failed read has thrown, in the place of the crash reports. */
  onError?: (error: unknown) => void;
  /** Changes when the user demands a new answer, as with a pull. That doesn't wait for the one that is under way. */
  demand?: unknown;
  /** An answer that the device has kept, and when it was given. Only the first counts. */
  seed?: { value: Data; at: number } | null;
}

/**
 * Loads when any of the inputs changes, and keeps the last answer until the next one has come. The key tells what the
 * data belongs to: inputs that aren't part of it, such as a version of the catalogue, renew the data behind the scenes.
 * A failure is reported, and empties only what the key has no data for yet. What takes long can ask whether anybody still
 * wants it.
 *
 * Inputs may change faster than answers come, as while a large collection is loaded. So a key has one question at a time:
 * its answer is shown even if it was overtaken, and then the newest inputs are asked about.
 */
export function useAnswer<Data>(
  load: (isWanted: () => boolean) => Promise<Data>,
  empty: Data,
  key: List,
  inputs: List,
  { maxAge = Infinity, onError = recordErrorOnce, demand, seed }: ReadOptions<Data> = {},
) {
  const [answer, setAnswer] = useState<Answer<Data> | undefined>(
    seed ? { key, inputs, data: seed.value, failed: false } : undefined,
  );
  const [retries, setRetries] = useState(0);
  const last = useRef<Question | undefined>(
    seed ? { inputs: [...inputs, retries, demand], line: [], isOver: true, answeredAt: seed.at } : undefined,
  );

  const isStale = useEffectEvent((answeredAt: number) => {
    const lifetime = typeof maxAge === 'function' ? maxAge() : maxAge;
    return Date.now() - answeredAt >= lifetime;
  });
  // Runs whenever the screen comes to the front, before the effect that asks. A hidden screen wants no answer: when it
  // comes back it asks again, unless it has a good one and nothing has changed.
  useEffect(() => {
    const answeredAt = last.current?.answeredAt;
    if (answeredAt !== undefined && isStale(answeredAt)) last.current = undefined;
    return () => {
      if (last.current?.answeredAt === undefined) last.current = undefined;
    };
  }, []);

  // After every render, comparing by itself: a list kept as state would cost the screen a second render for each key typed.
  useEffect(() => {
    const asked = [...inputs, retries, demand];
    const line = [...key, retries, demand];
    if (last.current && areSame(last.current.inputs, asked)) return;
    // The render that shows its answer asks again.
    if (last.current && !last.current.isOver && areSame(last.current.line, line)) return;
    const question: Question = { inputs: asked, line, isOver: false };
    last.current = question;
    const isWanted = () => last.current === question;
    void (async () => {
      try {
        const data = await load(isWanted);
        if (!isWanted()) return;
        question.isOver = true;
        question.answeredAt = Date.now();
        startTransition(() => setAnswer({ key, inputs, data, failed: false }));
      } catch (error) {
        onError(error);
        if (!isWanted()) return;
        question.isOver = true;
        startTransition(() =>
          setAnswer((shown) =>
            shown && areSame(shown.key, key) ? { ...shown } : { key, inputs, data: empty, failed: true },
          ),
        );
      }
    })();
  });

  const retry = useCallback(() => {
    setAnswer((shown) => (shown?.failed ? undefined : shown));
    setRetries((count) => count + 1);
  }, []);

  /** For what the user has done to the data since it was read. */
  const change = useCallback(
    (change: (data: Data) => Data) =>
      setAnswer((shown) => (shown && !shown.failed ? { ...shown, data: change(shown.data) } : shown)),
    [],
  );
  return {
    answer,
    isCurrent: answer !== undefined && areSame(answer.key, key),
    isSettled: answer !== undefined && areSame(answer.inputs, inputs),
    retry,
    change,
  };
}

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;

/**
 * For screens without an error message, on which a failure would look like an empty answer. They go on waiting, and the
 * question is retried until there is an answer.
 */
export function usePatientAnswer<Data>(...question: Parameters<typeof useAnswer<Data>>) {
  const { answer, isCurrent, retry } = useAnswer(...question);
  const isFailed = answer?.failed === true;
  const pause = useRef(FIRST_PAUSE_MS);
  useEffect(() => {
    if (isFailed) {
      const timer = setTimeout(retry, pause.current);
      pause.current = Math.min(2 * pause.current, LONGEST_PAUSE_MS);
      return () => clearTimeout(timer);
    }
    if (isCurrent) pause.current = FIRST_PAUSE_MS;
  }, [isFailed, isCurrent, retry]);
  return isFailed ? { answer: undefined, isCurrent: false } : { answer, isCurrent };
}
