/*
 * Types what page and worker exchange, paired by `number`.
 */
import type { Tasks } from './tasks';

export type Order = {
  /**
   * One variant per task, so `task` fixes the type of `with`.
   */
  [Name in keyof Tasks]: { number: number; task: Name; with: Parameters<Tasks[Name]> };
}[keyof Tasks];

export type Answer = { number: number; result: unknown } | { number: number; error: unknown };
