/** Every way in which the user's data changes on the backend, as plain data that can wait on the device. */
import type { ChangeKind } from './kind';
import * as lists from './lists';
import * as rows from './rows';
import * as sales from './sales';
import * as watchlists from './watchlists';

export type { ChangeKind } from './kind';

const KINDS = { ...lists, ...rows, ...sales, ...watchlists };

type Kinds = typeof KINDS;

export type Change = {
  [Name in keyof Kinds]: { kind: Name; sent: Parameters<Kinds[Name]['send']>[0] };
}[keyof Kinds];

// The cast is safe, since a change is looked up by its own kind. The compiler can't tell.
export const kindOf = ({ kind }: Change) => KINDS[kind] as ChangeKind<Change['sent'], unknown>;
