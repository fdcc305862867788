import { lazy, Suspense, useEffect, useState } from 'react';
import { whenIdle } from '@platform/idle';
import { splashGone } from '@platform/splash';

const Prompts = lazy(() => import('./prompts'));

/** None of them is worth a slower start. */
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
