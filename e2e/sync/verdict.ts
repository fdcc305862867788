// Whether the changes that a user saw done are still there in the end. For each thing the commands of both devices are
// played through in every order in which they can have come to the backend. Those that the user was told had failed
// may have done their work or not; all others have. One of these orders must leave the thing as the backend has it.
import type { Deed } from '../page/collector/diary';
import type { State } from '../page/collector/state';
import { effectOf, type Effect, type Fields } from './effects';

export interface Done extends Deed {
  device: string;
  end: number;
}

interface Step {
  deed: Done;
  effect: Effect;
}

/** What differs between two states, one line for each thing. */
export function differences(one: State, other: State): string[] {
  return [...new Set([...Object.keys(one), ...Object.keys(other)])].flatMap((thing) => {
    const [a, b] = [one[thing], other[thing]];
    if (!a || !b)
      return [`${thing}: ${a ? 'only in the first' : 'only in the second'} ${JSON.stringify(a ?? b)}`];
    const columns = Object.keys(a).filter((column) => a[column] !== b[column]);
    return columns.length
      ? [`${thing}: ${columns.map((name) => `${name} ${a[name]} / ${b[name]}`).join(', ')}`]
      : [];
  });
}

/** The user knows that it may not be saved: from a notice of its own, or from that of the list that it was about. */
export const isExcused = ({ notices, isHushed, isSilenced, command }: Done): boolean =>
  notices.length > 0 || isHushed || isSilenced || /listId":"-/i.test(JSON.stringify(command));

/** The things that aren't as the commands can have left them, each with its story. Every device's are in their order. */
export function lostChanges(history: readonly Done[], end: State): string[] {
  const things = new Set(history.flatMap(({ claims }) => claims.map(({ thing }) => thing)));
  return [...things].flatMap((thing) => {
    const steps = history.flatMap((deed): Step[] => {
      const effect = effectOf(deed, thing, history);
      if (!effect) return [];
      return [{ deed, effect: isExcused(deed) ? (fields) => [fields, ...effect(fields)] : effect }];
    });
    // A list may come from a command that failed in its device's eyes, and so never learnt its id.
    const isMade = steps.some(({ deed }) => claimOn(thing, deed)?.before === null);
    const found = end[thing] ?? null;
    if (endsOf(steps, isMade ? null : {}).some((fields) => fits(fields, found))) return [];
    return [
      [`${thing} is ${JSON.stringify(found ?? 'gone')} after`, ...storyOf(thing, steps)].join('\n    '),
    ];
  });
}

const claimOn = (thing: string, { claims }: Done) => claims.find((claim) => claim.thing === thing);

const fits = (fields: Fields, found: State[string] | null): boolean =>
  fields && fields !== 'gone' && found
    ? Object.keys(fields).every((column) => fields[column] === found[column])
    : !found && (!fields || fields === 'gone');

/** All that can have become of a thing. A device keeps its order, and what ended before another's began came first. */
function endsOf(steps: readonly Step[], first: Fields): Fields[] {
  const devices = [...new Set(steps.map(({ deed }) => deed.device))];
  const queues = devices.map((device) => steps.filter(({ deed }) => deed.device === device));
  let ways = [{ places: devices.map(() => 0), fields: first }];
  for (let left = steps.length; left > 0; left--) {
    const longer = ways.flatMap(({ places, fields }) => {
      const next = queues.map((queue, device) => queue[places[device]!]);
      return next.flatMap((step, device) => {
        if (!step || next.some((other) => other && other.deed.end < step.deed.start)) return [];
        return step
          .effect(fields)
          .map((fields) => ({ places: places.with(device, places[device]! + 1), fields }));
      });
    });
    ways = [...new Map(longer.map((way) => [JSON.stringify(way), way])).values()];
  }
  return ways.map(({ fields }) => fields);
}

function storyOf(thing: string, steps: readonly Step[]): string[] {
  const deeds = steps.map(({ deed }) => deed).sort((one, other) => one.start - other.start);
  return deeds.map((deed) => {
    const claim = claimOn(thing, deed);
    const { before = null, after = null } = claim ?? {};
    const changed = Object.entries(after ?? {}).filter(([name, value]) => value !== (before?.[name] ?? null));
    const shown = after ? JSON.stringify(Object.fromEntries(changed)) : 'gone';
    const what = claim ? shown : 'may have reached it unseen';
    const times = [deed.start, deed.end].map((time) => time - deeds[0]!.start).join(' to ');
    const outcome = isExcused(deed) ? `failed ${deed.notices.join(', ')}` : 'saved';
    return `${times} ms, ${deed.device}, ${deed.command.type}: ${what}, ${outcome}`;
  });
}
