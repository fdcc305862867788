/** Remembers on which day the backend last heard that the user was here, since once a day is enough. */
import { keyValueStore } from '@platform/keyValue';

const PREFIX = 'activity.lastActiveDay.';

const utcDay = (at: number) => new Date(at).toISOString().slice(0, 10);

export const isActivityReportDue = (userId: string, now: number): boolean =>
  keyValueStore().getText(PREFIX + userId) !== utcDay(now);

export const markActivityReported = (userId: string, now: number): void =>
  keyValueStore().set(PREFIX + userId, utcDay(now));
