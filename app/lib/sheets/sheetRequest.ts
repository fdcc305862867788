/**
 * Sheets that stand once beside the tabs are opened from any screen by a request. A screen marks its requests with a
 * token of its own, so that it never closes or changes what another has opened since.
 */
import { useSyncExternalStore } from 'react';
import { createSignal } from '@platform/signal';

export type SheetRequest<Payload> = Payload & {
  /** Counts the openings: the same number means that an open sheet was given new values. */
  readonly seq: number;
};

export interface SheetRequestStore<Payload extends { owner?: unknown }> {
  /** Replaces what is open, whoever opened it. */
  open(payload: Payload): void;
  /** Without an owner, closes whatever is open. */
  close(owner?: unknown): void;
  update(owner: unknown, patch: Partial<Payload>): void;
  get(): SheetRequest<Payload> | null;
  subscribe(listener: () => void): () => void;
  useRequest(): SheetRequest<Payload> | null;
}

export function createSheetRequestStore<Payload extends { owner?: unknown }>(): SheetRequestStore<Payload> {
  let request: SheetRequest<Payload> | null = null;
  let openings = 0;
  const changed = createSignal();

  function replace(next: SheetRequest<Payload> | null) {
    request = next;
    changed.emit();
  }

  const get = () => request;
  const { subscribe } = changed;

  return {
    open: (payload) => replace({ ...payload, seq: ++openings }),
    close(owner) {
      if (request && (owner === undefined || request.owner === owner)) replace(null);
    },
    update(owner, patch) {
      if (request && request.owner === owner) replace({ ...request, ...patch, seq: request.seq });
    },
    get,
    subscribe,
    useRequest: () => useSyncExternalStore(subscribe, get),
  };
}
