/**
 * Telemetry for the app's makers: usage, errors, and log lines that explain them. Nothing here throws or keeps a caller
 * waiting.
 *
 * Records stay on the device until the server has received them. One may arrive twice if the page is closed before the
 * server's answer.
 */
import { describeError } from './describeError';
import { deliverTo, planDelivery } from './delivery';
import { addRecord } from './records';

type Details = Record<string, string | number | undefined>;

/** A random id for this run of the app, by which its records belong together. */
const session = Math.random().toString(36).slice(2, 12);

const user: Record<string, string> = {};

function setUser(field: string, value: string | null): void {
  if (value === null) delete user[field];
  else user[field] = value;
}

/** Long enough for the frames of a stack that matter. */
const LONGEST_TEXT = 4000;

/** Links to private lists and signed-in pages carry their key as a value of the address. */
const VALUES_IN_ADDRESSES = /([?&#][^=&#\s]+=)[^&#\s:)'"]+/g;

const publish = (_: string, value: unknown) =>
  typeof value === 'string' ? value.slice(0, LONGEST_TEXT).replace(VALUES_IN_ADDRESSES, '$1…') : value;

function record(kind: 'event' | 'error' | 'log', name: string, details: object): void {
  const known = Object.keys(user).length > 0 ? { ...details, user } : details;
  addRecord(JSON.stringify({ kind, at: new Date().toISOString(), session, name, details: known }, publish));
  planDelivery();
}

export const reports = {
  /** From now on records go to this path of the app's own server. Without one the newest stay on the device. */
  deliverTo,

  event(name: string, details: Details = {}): void {
    record('event', name, details);
  },

  /** Takes whatever was thrown. */
  error(thrown: unknown): void {
    const { name, ...details } = describeError(thrown);
    record('error', name, details);
  },

  /** A line that helps to understand a later error of the same run. */
  log(line: string): void {
    record('log', line, {});
  },

  /** Adds the user's id to every later record; null removes it. */
  setUserId(id: string | null): void {
    setUser('id', id);
  },

  /** Adds a property of the user to every later record; null removes it. */
  setUserProperty(name: string, value: string | null): void {
    setUser(name, value);
  },

  /** Hands over each error and rejection that nobody caught; returns an unsubscribe function. */
  onUncaught(listener: (thrown: unknown) => void): () => void {
    const onError = ({ error }: ErrorEvent) => {
      // An event without an error object is only a warning of the browser.
      if (error) listener(error);
    };
    const onRejection = ({ reason }: PromiseRejectionEvent) => listener(reason);
    addEventListener('error', onError);
    addEventListener('unhandledrejection', onRejection);
    return () => {
      removeEventListener('error', onError);
      removeEventListener('unhandledrejection', onRejection);
    };
  },
};
