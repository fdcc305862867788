/** Everything that can be dispatched, by its type. A new action or command only needs its creator in this folder. */
import type * as collection from './collectionActions';
import type { DeleteSaleCommand, EditSaleCommand, ReturnSaleCommand, SellRowCommand } from './commandTypes';
import type * as language from './languageActions';
import type * as login from './loginActions';
import type * as review from './reviewActions';
import type * as scanner from './scannerActions';
import type * as temp from './tempActions';
import type * as theme from './themeActions';

/** The actions that the creators of a module return. */
type Made<Module> = {
  [Name in keyof Module]: Module[Name] extends (...args: never[]) => infer Action
    ? Extract<Action, { type: string }>
    : never;
}[keyof Module];

export type AppAction =
  | Made<typeof collection>
  | Made<typeof language>
  | Made<typeof login>
  | Made<typeof review>
  | Made<typeof scanner>
  | Made<typeof temp>
  | Made<typeof theme>
  | SellRowCommand
  | EditSaleCommand
  | ReturnSaleCommand
  | DeleteSaleCommand;
