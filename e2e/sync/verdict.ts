// Checks that no change was lost that a user saw succeed. For each unit, the commands of both devices are simulated in
// every order in which they may have reached the backend. A command that the user was told had failed may have had its
// effect or not. At least one of these orders has to result in what the backend has in the end.
import type { LoggedCommand } from '../page/collector/commandLog';
import type { State } from '../page/collector/state';
import { effectOf, type Effect, type Fields } from './effects';

export interface FinishedCommand extends LoggedCommand {
  device: string;
  end: number;
}

interface Step {
  logged: FinishedCommand;
  effect: Effect;
}

/** The differences between two states, one line for each unit. */
export function differences(one: State, other: State): string[] {
  return [...new Set([...Object.keys(one), ...Object.keys(other)])].flatMap((unit) => {
    const [a, b] = [one[unit], other[unit]];
    if (!a || !b)
      return [`${unit}: ${a ? 'only in the first' : 'only in the second'} ${JSON.stringify(a ?? b)}`];
    const columns = Object.keys(a).filter((column) => a[column] !== b[column]);
    return columns.length
      ? [`${unit}: ${columns.map((name) => `${name} ${a[name]} / ${b[name]}`).join(', ')}`]
      : [];
  });
}

/** Whether the user knows that the command may have failed, from its own notice or from that of a list's creation. */
export const isExcused = ({ notices, command }: FinishedCommand): boolean =>
  notices.length > 0 || /listId":"-/i.test(JSON.stringify(command));

/** The units whose state no order of the commands explains, with their history. Each device's commands are in order. */
export function lostChanges(history: readonly FinishedCommand[], end: State): string[] {
  const units = new Set(history.flatMap(({ changes }) => changes.map(({ unit }) => unit)));
  return [...units].flatMap((unit) => {
    const steps = history.flatMap((logged): Step[] => {
      const effect = effectOf(logged, unit, history);
      if (!effect) return [];
      return [{ logged, effect: isExcused(logged) ? (fields) => [fields, ...effect(fields)] : effect }];
    });
    // The backend may have created a list although its device got no answer, and so never learnt the list's id.
    const isMade = steps.some(({ logged }) => changeOf(unit, logged)?.before === null);
    const found = end[unit] ?? null;
    if (endsOf(steps, isMade ? null : {}).some((fields) => fits(fields, found))) return [];
    return [[`${unit} is ${JSON.stringify(found ?? 'gone')} after`, ...storyOf(unit, steps)].join('\n    ')];
  });
}

const changeOf = (unit: string, { changes }: FinishedCommand) =>
  changes.find((change) => change.unit === unit);

const fits = (fields: Fields, found: State[string] | null): boolean =>
  fields && fields !== 'gone' && found
    ? Object.keys(fields).every((column) => fields[column] === found[column])
    : !found && (!fields || fields === 'gone');

/** All possible final states of a unit. Commands of one device keep their order, and so do those that didn't overlap. */
function endsOf(steps: readonly Step[], first: Fields): Fields[] {
  const devices = [...new Set(steps.map(({ logged }) => logged.device))];
  const queues = devices.map((device) => steps.filter(({ logged }) => logged.device === device));
  let ways = [{ places: devices.map(() => 0), fields: first }];
  for (let left = steps.length; left > 0; left--) {
    const longer = ways.flatMap(({ places, fields }) => {
      const next = queues.map((queue, device) => queue[places[device]!]);
      return next.flatMap((step, device) => {
        if (!step || next.some((other) => other && other.logged.end < step.logged.start)) return [];
        return step
          .effect(fields)
          .map((fields) => ({ places: places.with(device, places[device]! + 1), fields }));
      });
    });
    ways = [...new Map(longer.map((way) => [JSON.stringify(way), way])).values()];
  }
  return ways.map(({ fields }) => fields);
}

function storyOf(unit: string, steps: readonly Step[]): string[] {
  const log = steps.map(({ logged }) => logged).sort((one, other) => one.start - other.start);
  return log.map((logged) => {
    const change = changeOf(unit, logged);
    const { before = null, after = null } = change ?? {};
    const changed = Object.entries(after ?? {}).filter(([name, value]) => value !== (before?.[name] ?? null));
    const shown = after ? JSON.stringify(Object.fromEntries(changed)) : 'gone';
    const what = change ? shown : 'may have reached it unseen';
    const times = [logged.start, logged.end].map((time) => time - log[0]!.start).join(' to ');
    const outcome = isExcused(logged) ? `failed ${logged.notices.join(', ')}` : 'saved';
    return `${times} ms, ${logged.device}, ${logged.command.type}: ${what}, ${outcome}`;
  });
}
