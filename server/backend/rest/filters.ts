// Translates the filters in a request's query string into SQL: `id=eq.7`, `or=(price.gt.5,and(price.eq.5,id.gt.7))`.
import { Refusal } from './refusal.ts';
import type { Columns } from './schema.ts';
import { quote, type Parameters } from './statement.ts';

const COMPARISONS: Record<string, string> = { eq: '=', neq: '<>', gt: '>', gte: '>=', lt: '<', lte: '<=' };

/**
 * The most comparisons in one request, since each is made for every row. The app needs a handful; a list of values counts
 * as one.
 */
const MOST_COMPARISONS = 30;

export function columnOf(name: string, columns: Columns): string {
  if (columns.has(name)) return quote(name);
  throw new Refusal(400, '42703', `column ${name} does not exist`);
}

/** The condition of one filter: a column with its operator and value, or a group of conditions. */
export function conditionOf(name: string, value: string, columns: Columns, parameters: Parameters): string {
  const isGroup = /^(not\.)?(and|or)$/.test(name);
  const text = isGroup ? name + value : `${name}.${value}`;
  let at = 0;

  /** Reads what the pattern matches at the current position, and moves past it. */
  const take = (pattern: RegExp): RegExpExecArray | null => {
    pattern.lastIndex = at;
    const match = pattern.exec(text);
    if (match) at = pattern.lastIndex;
    return match;
  };
  const expect = (pattern: RegExp): RegExpExecArray => {
    const match = take(pattern);
    if (match) return match;
    throw new Refusal(400, 'PGRST100', `"failed to parse filter (${value})"`, `unexpected text at ${at + 1}`);
  };

  const condition = (): string => {
    const group = take(/(not\.)?(and|or)\(/y);
    if (!group) return comparison();
    const [, not, joint] = group;
    const conditions = [condition()];
    while (take(/,/y)) conditions.push(condition());
    expect(/\)/y);
    return `${not ? 'not ' : ''}(${conditions.join(` ${joint} `)})`;
  };

  const comparison = (): string => {
    if (++parameters.comparisons > MOST_COMPARISONS) {
      throw new Refusal(400, '54000', `A request may have ${MOST_COMPARISONS} conditions at most`);
    }
    const column = expect(/([^.,()]+)\./y)[1]!;
    const left = columnOf(column, columns);
    const not = take(/not\./y) ? 'not ' : '';
    const operator = expect(/(eq|neq|gte?|lte?|is|in)\./y)[1]!;
    if (operator === 'is') {
      const state = expect(/(null|not_null|true|false|unknown)(?=[,)]|$)/y)[1]!;
      return `${not}${left} is ${state.replace('_', ' ')}`;
    }
    // Values are passed as text and cast to the column's type.
    const right = (text: string) => `cast(${parameters.add(text)}::text as ${columns.get(column)})`;
    if (operator !== 'in') return `${not}${left} ${COMPARISONS[operator]} ${right(single())}`;
    expect(/\(/y);
    if (take(/\)/y)) return `${not}false`;
    const choices = [right(inGroup())];
    while (take(/,/y)) choices.push(right(inGroup()));
    expect(/\)/y);
    return `${not}${left} in (${choices.join(', ')})`;
  };

  // Outside a group, the value is the rest of the text, whatever characters it contains.
  const single = () => (isGroup ? inGroup() : expect(/.*/sy)[0]);
  const inGroup = () => {
    const quoted = take(/"((?:[^"\\]|\\.)*)"(?=[,)])/sy);
    return quoted ? quoted[1]!.replace(/\\(.)/gs, '$1') : expect(/[^,)]*/y)[0];
  };

  const whole = condition();
  expect(/$/y);
  return whole;
}
