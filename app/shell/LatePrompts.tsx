import { Suspense, useEffect, useState } from 'react';
import { whenIdle } from '@platform/idle';
import { splashGone } from '@platform/splash';
import { lazyComponent } from '@app/utils/lazyComponent';

const Prompts = lazyComponent(() => import('./prompts'));

/** Loads the prompts at an idle moment after the start, which none of them may slow down. */
export function LatePrompts() {
  const [isTime, setTime] = useState(false);
  useEffect(() => void splashGone.then(() => whenIdle(() => setTime(true), 2000)), []);
  return (
    isTime && (
      <Suspense>
        <Prompts />
      </Suspense>
    )
  );
}
