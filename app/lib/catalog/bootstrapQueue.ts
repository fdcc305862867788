import type { CategoryId } from '@formats/cardData';

/** Appends what needs an install to the queue, which installs one after another. */
export function enqueueBackgroundBootstraps(_categories: readonly CategoryId[]): void {}

/** Installs this one next, when it needs it. */
export function prioritizeCategory(_category: CategoryId): void {}

/** The user's own retry, which doesn't wait for its time. */
export function retryCategory(_category: CategoryId): void {}
