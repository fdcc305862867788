import { useMemo } from 'react';
import { globalVersion, listMembershipVersion, listVersion } from '../changes';
import { useUserDataVersion, type JoinAnswer } from './join';

/** An answer under its own name, with a way to try again after a failure. */
export type Reloadable<Name extends string, Data> = { [Field in Name]: Data } & Omit<
  JoinAnswer<Data>,
  'data'
>;

export const useNamed = <Name extends string, Data>(
  name: Name,
  { data, loading, error, isSettled, reload }: JoinAnswer<Data>,
): Reloadable<Name, Data> =>
  useMemo(
    () => ({ [name]: data, loading, error, isSettled, reload }) as Reloadable<Name, Data>,
    [name, data, loading, error, isSettled, reload],
  );

/** A version that changes with the copies in the list, or in any list. */
export const useScopeVersion = (listId: string | null, enabled = true): string =>
  useUserDataVersion(() => {
    if (!enabled) return 'off';
    return listId === null ? globalVersion('cells') : listVersion(listId);
  });

/** A version that changes only when cards are added or removed. */
export const useScopeMembershipVersion = (listId: string | null): string =>
  useUserDataVersion(() =>
    listId === null ? globalVersion('ownedMembership') : listMembershipVersion(listId),
  );
