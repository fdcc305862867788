/**
 * What a phone reports by itself and a page can't find out. The drawn phone around the app and the tests drive it
 * through the page's global `device`; abilities read it here, each behind its own interface. On a real phone
 * nobody drives it, and every ability takes what the browser knows.
 */

export interface Insets {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

/** Undefined: not driven, so the browser's own answer counts. */
export interface Facts {
  online?: boolean;
  appState?: 'active' | 'inactive' | 'background';
  keyboardHeight?: number;
  insets?: Insets;
  /** Opening an address in another app fails while this is true. */
  refusesAddresses?: boolean;
}

export interface Signals {
  /** The back button or gesture. */
  back: undefined;
  /** An address that another app, a widget or the system handed over. */
  link: string;
}

type Listener<Value> = (value: Value) => void;

const facts: Facts = {};
const watchers = new Set<() => void>();
const listeners: { [Name in keyof Signals]: Set<Listener<Signals[Name]>> } = {
  back: new Set(),
  link: new Set(),
};

export const device = {
  facts: facts as Readonly<Facts>,

  change(changes: Facts): void {
    Object.assign(facts, changes);
    for (const watcher of [...watchers]) watcher();
  },

  /** Calls the watcher after every change; returns the way out. */
  watch(watcher: () => void): () => void {
    watchers.add(watcher);
    return () => void watchers.delete(watcher);
  },

  send<Name extends keyof Signals>(name: Name, value: Signals[Name]): void {
    for (const listener of [...listeners[name]]) listener(value);
  },

  on<Name extends keyof Signals>(name: Name, listener: Listener<Signals[Name]>): () => void {
    listeners[name].add(listener);
    return () => void listeners[name].delete(listener);
  },
};

declare global {
  var device: typeof import('./index').device;
}

globalThis.device = device;
