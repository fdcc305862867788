import { useMemo } from 'react';
import { globalVersion, listMembershipVersion, listVersion } from '../changes';
import type { JoinAnswer } from './join';

/** An answer under its own name, with a way to try again after a failure. */
export type Reloadable<Name extends string, Data> = { [Field in Name]: Data } & Omit<
  JoinAnswer<Data>,
  'data'
>;

export const useNamed = <Name extends string, Data>(
  name: Name,
  { data, loading, error, reload }: JoinAnswer<Data>,
): Reloadable<Name, Data> =>
  useMemo(
    () => ({ [name]: data, loading, error, reload }) as Reloadable<Name, Data>,
    [name, data, loading, error, reload],
  );

/** Moves with every change of copies in the list, or in any list. */
export const listScopeVersion = (listId: string | null): string =>
  listId === null ? globalVersion('cells') : listVersion(listId);

/** Moves only when cards come or go. */
export const membershipScopeVersion = (listId: string | null): string =>
  listId === null ? globalVersion('ownedMembership') : listMembershipVersion(listId);
