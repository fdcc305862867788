/*
 * Checks leaveSheets with two fake sheets that write to one array, so that the order of closing
 * and navigating can be compared.
 */
import { expect, test } from 'vitest';
import { leaveQuestion, leaveSheets, noteOpenSheet } from './leave';

test('sheets make way for another page at once, or once the user agrees to lose what was typed', () => {
  const done: string[] = [];
  const opening = (name: string, hasInput: boolean) =>
    noteOpenSheet({ hasInput: () => hasInput, close: () => done.push(`${name} closed`) });
  const forgetFilter = opening('filter', false);
  leaveSheets(() => done.push('card'));
  expect(done.splice(0)).toEqual(['filter closed', 'card']);

  const forgetEntry = opening('entry', true);
  leaveSheets(() => done.push('card'));
  // Replaces the waiting 'card', which therefore never runs.
  leaveSheets(() => done.push('set'));
  expect(done).toEqual([]);
  leaveQuestion.value!();
  // The filter closes again because its fake close doesn't unregister it.
  expect(done.splice(0)).toEqual(['filter closed', 'entry closed', 'set']);
  expect(leaveQuestion.value).toBeNull();

  forgetFilter();
  forgetEntry();
  leaveSheets(() => done.push('card'));
  expect(done).toEqual(['card']);
});
