interface NetworkState {
  /** Null or undefined while it isn't known. */
  readonly isConnected?: boolean | null;
  readonly isInternetReachable?: boolean | null;
}

export const isOfflineState = ({ isConnected, isInternetReachable }: NetworkState): boolean =>
  isConnected === false || isInternetReachable === false;

type Listener = (online: boolean) => void;

// Assumed until the opposite has been confirmed.
let online = true;
const listeners = new Set<{ hear: Listener }>();

export const isNetworkOnline = (): boolean => online;

export function setNetworkOnline(value: boolean): void {
  if (value === online) return;
  online = value;
  for (const { hear } of [...listeners]) hear(value);
}

/** Hears of every change. */
export function subscribeNetworkOnline(hear: Listener): { remove: () => void } {
  const entry = { hear };
  listeners.add(entry);
  return { remove: () => void listeners.delete(entry) };
}
