import { startTransition, useEffect, useState } from 'react';
import { liveValue, type LiveValue } from '@app/utils/liveValue';

/** In pixels a millisecond; beyond it nobody can read a card. */
const READABLE = 2;
/** Without another movement for this long, the list stands still. */
const STILL = 60;

export interface Flight {
  readonly isOn: LiveValue<boolean>;
  /** To be told of every movement. */
  follow(offset: number): void;
}

/** Tells when a list flies by too fast for anyone to read it. */
export function createFlight(): Flight {
  const isOn = liveValue(false);
  let before = { offset: 0, time: 0 };
  let timer: ReturnType<typeof setTimeout>;
  return {
    isOn,
    follow(offset) {
      const time = performance.now();
      isOn.set(Math.abs(offset - before.offset) > READABLE * (time - before.time));
      before = { offset, time };
      clearTimeout(timer);
      if (isOn.value) timer = setTimeout(() => isOn.set(false), STILL);
    },
  };
}

/** False for what has come during a flight, until that is over. */
export function useLanded({ isOn }: Flight): boolean {
  const [landed, setLanded] = useState(!isOn.value);
  useEffect(() => {
    if (landed) return;
    const land = () => {
      if (!isOn.value) startTransition(() => setLanded(true));
    };
    land();
    return isOn.watch(land);
  }, [landed, isOn]);
  return landed;
}
