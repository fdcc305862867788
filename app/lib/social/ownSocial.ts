/**
 * What the signed-in user has settled about their public profile. Nothing of it can be changed yet, so every profile is
 * public and nothing on it is hidden.
 */
import { useSyncExternalStore } from 'react';
import { liveValue } from '@app/utils/liveValue';

export interface OwnSocial {
  isPrivate: boolean;
  /** Opens a private profile to whoever has it. */
  privateLinkKey: string | null;
  /** Hidden from others after reports. */
  modHideUsername: boolean;
  modHideAvatar: boolean;
}

const UNTOUCHED: OwnSocial = {
  isPrivate: false,
  privateLinkKey: null,
  modHideUsername: false,
  modHideAvatar: false,
};

const bound = liveValue<{ uid: string; own: OwnSocial } | null>(null);

export const ownSocialUid = (): string | null => bound.value?.uid ?? null;
export const getOwnSocial = (): OwnSocial | null => bound.value?.own ?? null;
export const useOwnSocial = (): OwnSocial | null => useSyncExternalStore(bound.watch, getOwnSocial);

/** False when the settings couldn't be had. */
export async function loadOwnSocial(uid: string): Promise<boolean> {
  if (ownSocialUid() !== uid) bound.set({ uid, own: UNTOUCHED });
  return true;
}

/** For what the backend knows already. */
export function setOwnSocialLocal(patch: Partial<OwnSocial>): void {
  if (bound.value) bound.set({ ...bound.value, own: { ...bound.value.own, ...patch } });
}
