/**
 * The workers that carry out commands beside the screens. Each runs on its own: one that fails takes nobody along.
 */
import type { SagaIterator } from 'redux-saga';
import { spawn, takeEvery } from 'redux-saga/effects';
import { regionRootSaga } from './regionWorker';
import { reviewDoNotPromptWorker } from './reviewWorker';
import { safeWorker, type Worker } from './safeWorker';

/** These run as long as the app does. */
const ROOTS: readonly (() => SagaIterator)[] = [regionRootSaga];

/**
 * Every action of a type starts its worker, however many still run. Those that answer through a callback tell of their
 * failures there; all others need `safeWorker`.
 */
const ROUTES: Readonly<Record<string, Worker>> = {
  SET_HAS_RATED: safeWorker(reviewDoNotPromptWorker),
  SET_REVIEW_OPT_OUT: safeWorker(reviewDoNotPromptWorker),
};

function* route(type: string, worker: Worker): SagaIterator {
  yield takeEvery(type, worker);
}

export function* watch(): SagaIterator {
  for (const root of ROOTS) yield spawn(root);
  for (const [type, worker] of Object.entries(ROUTES)) yield spawn(route, type, worker);
}
