/** The steps of the start that wait until the user sees the first screen. */
import { whenIdle } from '@platform/idle';
import { splashGone } from '@platform/splash';
import { collectionLoading, incrementStartup } from '@app/actions/loginActions';
import { afterOnboarding } from '@app/lib/onboarding/state';
import { startWorkers } from '@app/store';
import NavigationService from '@app/navigation/NavigationService';
import { screenOf } from '@app/navigation/screens';
import { followState } from '@app/store/follow';
import { store, type AppState } from '@app/store/handle';
import { hadPersistedStateAtLaunch, legacyMigrationSettled } from '@app/store/persistence';
import {
  setDisplayCurrencyProperty,
  setLanguageProperty,
  setLoginMethodProperty,
  setThemeModeProperty,
} from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { retrying } from '@app/utils/retrying';

/** A step that is loaded and begun at an idle moment. */
const late =
  <Module>(
    timeout: number,
    load: () => Promise<Module>,
    start: (module: Module) => (() => void) | Promise<() => void>,
  ) =>
  () => {
    let isOver = false;
    let stop: (() => void) | undefined;
    const cancel = whenIdle(async () => {
      try {
        const module = await retrying(load);
        if (isOver) return;
        stop = await start(module);
        if (isOver) stop();
      } catch (error) {
        recordErrorOnce(error);
      }
    }, timeout);
    return () => {
      isOver = true;
      cancel();
      stop?.();
    };
  };

/** Each begins a step and returns a function that undoes it. */
const STEPS: readonly (() => () => void)[] = [
  reportAccount,
  () => whenIdle(() => store.dispatch(incrementStartup())),
  late(
    500,
    () => import('@app/lib/catalog/init'),
    async ({ initCatalog }) => {
      await initCatalog();
      return prepareScanner();
    },
  ),
  endFormerLoading,
  late(
    500,
    () => import('@app/lib/auth/authSession'),
    ({ startAuthSession }) => startAuthSession(),
  ),
  late(
    2000,
    () => import('@app/lib/toolTelemetry'),
    ({ startToolTelemetry }) => startToolTelemetry(),
  ),
  late(
    2000,
    () => import('@app/lib/push/handling'),
    ({ startNotifications }) => startNotifications(Boolean(store.getState().loginReducer.isLoggedIn)),
  ),
  late(
    2000,
    () => import('@app/lib/keepData'),
    ({ startKeepingData }) => startKeepingData(),
  ),
  late(
    500,
    () => import('@app/lib/installSource'),
    ({ startInstallSource }) => startInstallSource(!hadPersistedStateAtLaunch() && legacyMigrationSettled()),
  ),
];

export function beginStartSteps(): () => void {
  let stops: (() => void)[] | undefined = [];
  splashGone.then(startWorkers).then(() => {
    if (stops) stops = STEPS.map((begin) => begin());
  }, recordErrorOnce);
  return () => {
    stops?.forEach((stop) => stop());
    stops = undefined;
  };
}

/** Resets a loading flag that was stored because the last run ended in the middle of loading. */
function endFormerLoading() {
  if (store.getState().loginReducer.collectionLoading) store.dispatch(collectionLoading(false));
  return () => {};
}

/** Leaves the first screen time to load what it needs. */
const SCANNER_WAITS_MS = 400;

/**
 * Warms up the scanner: its vision library takes seconds to load, so that happens before it is wanted, and its screen
 * is drawn behind the others. It also takes a hundred megabytes, which people who have never scanned are spared.
 */
function prepareScanner() {
  let isOver = false;
  const prepare = async () => {
    if (isOver || store.getState().cardScannerReducer.showTooltipModal) return;
    const { preloadModel } = await import('@app/lib/cameraModel');
    await screenOf('Scanner').prepare();
    await preloadModel();
    whenIdle(() => void NavigationService.preload('ScanTab'));
  };
  const prepareWhenIdle = () => whenIdle(() => void prepare().catch(recordErrorOnce));
  afterOnboarding(() => setTimeout(prepareWhenIdle, SCANNER_WAITS_MS));
  return () => {
    isOver = true;
  };
}

/** Sends the settings that statistics are grouped by, once somebody has signed in. */
function reportAccount() {
  const report = <Value extends string>(
    select: (state: AppState) => Value | '',
    tell: (value: Value) => void,
  ) =>
    followState(
      (state) => (state.loginReducer.isLoggedIn ? select(state) : ''),
      (value) => value && tell(value),
    );
  const stops = [
    report(({ i18nReducer }) => i18nReducer.language, setLanguageProperty),
    report(({ loginReducer }) => loginReducer.lastLoginMethod, setLoginMethodProperty),
    report(({ themeReducer }) => (themeReducer.isDark ? 'dark' : 'light'), setThemeModeProperty),
    report(({ loginReducer }) => loginReducer.currency.code, setDisplayCurrencyProperty),
  ];
  return () => stops.forEach((stop) => stop());
}
