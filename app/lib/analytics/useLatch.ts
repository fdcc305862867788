import { useState } from 'react';

const seen = new Map<string, unknown>();

/**
 * The live answer, or while it is unknown (null) the last one that anybody saw under the key, so that nothing vanishes
 * and returns whenever rows load again. Answers count as new when they are another object: keep a list that hasn't
 * changed.
 */
export function useLatch<Answer>(key: string | null, live: Answer | null, fallback: Answer): Answer {
  const remembered = () => (key !== null && seen.has(key) ? (seen.get(key) as Answer) : undefined);
  const [own, setOwn] = useState<Answer>(() => live ?? remembered() ?? fallback);
  if (live === null) return remembered() ?? own;
  if (!Object.is(live, own)) setOwn(live);
  if (key !== null) seen.set(key, live);
  return live;
}
