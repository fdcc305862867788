/*
 * Runs `settleAppearance` against the simulated device and compares the store's theme with the
 * scheme set on the document, first while the device decides and then while the user does.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { device } from '@platform/device';
import { setIsDarkTheme, toggleUseSystemSettings } from '@app/actions/themeActions';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/userData/db', () => ({ openUserDataDb: () => undefined }));

const { store } = await import('@app/store');
const { settleAppearance } = await import('./appearance');

const look = () => [store.getState().themeReducer.isDark, document.documentElement.dataset.scheme];

test('the look is the device’s until the user chooses', async () => {
  device.change({ colorScheme: 'dark' });
  await settleAppearance();
  expect(look()).toEqual([true, 'dark']);
  // This doesn't last: the store's change runs `followDeviceScheme`, which finds the device still
  // dark and dispatches dark again.
  store.dispatch(setIsDarkTheme(false));
  expect(look()).toEqual([true, 'dark']);

  store.dispatch(toggleUseSystemSettings());
  store.dispatch(setIsDarkTheme(false));
  expect(look()).toEqual([false, 'light']);
  // Ends on dark, the opposite of the user's choice, so a device change that got through would
  // show.
  device.change({ colorScheme: 'light' });
  device.change({ colorScheme: 'dark' });
  expect(look()).toEqual([false, 'light']);

  store.dispatch(toggleUseSystemSettings());
  expect(look()).toEqual([true, 'dark']);
});
