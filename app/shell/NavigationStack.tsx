/**
 * The app's screens from the outermost in: the first run, the first download, and then the tabs with the screens that
 * stand above them.
 */
import { useEffect, useRef, useState } from 'react';
import { back } from '@platform/back';
import { whenIdle } from '@platform/idle';
import { BaseNavigationContainer, findFocusedRoute, type NavigationState } from '@react-navigation/core';
import { runColdStartGate } from '@app/lib/biometricLock';
import { useCatalogReady } from '@app/lib/catalog/catalogReset';
import { CatalogSync } from '@app/lib/catalog/updates/CatalogSync';
import { useTranslation } from '@app/lib/i18n';
import { useNetworkStatus } from '@app/lib/network';
import { flushAfterOnboarding, useOnboardingDone } from '@app/lib/onboarding/state';
import { ExchangeRateSync } from '@app/shell/ExchangeRateSync';
import { hideSplashNow } from '@app/shell/splash';
import { markStartup, scheduleStartupReport } from '@app/shell/startup';
import { persistor } from '@app/store/persistence';
import { useAppState } from '@app/store/useAppState';
import { logScreenView } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { openPendingLink, startReceivingLinks } from '@app/navigation/incomingLinks';
import { navigationRef } from '@app/navigation/navigationRef';
import { buildNavStateStamp, persistNavState, readRestorableNavState } from '@app/navigation/navState';
import { ABOVE_TABS } from '@app/navigation/routes';
import { optionsOf, screenOf } from '@app/navigation/screens';
import { BottomTabsNavigator } from '@app/navigation/tabs';
import { firstScreenDrawn } from '@app/navigation/toolkit/screen';
import { createStackNavigator } from '@app/navigation/toolkit/stack';
import { flushWidgetLink } from '@app/navigation/widgetLinks';

/** Changes of the store are saved from this moment at the latest, even if the first screen never comes. */
const SAVING_STARTS_MS = 3000;

// Runs as the module loads, before `App` is first drawn; `openPendingLink` follows once the tabs
// are up.
startReceivingLinks();

/**
 * Both the timer below and the idle callback in `onReady` call `resumePersistence`. The flag lets
 * whichever comes first resume the persistor and turns the other into a no-op.
 */
let isSaving = false;
function resumePersistence(): void {
  if (isSaving) return;
  isSaving = true;
  persistor.resume();
}
setTimeout(resumePersistence, SAVING_STARTS_MS);

const Root = createStackNavigator();
const OWN_FRAME = { headerShown: false, hasOwnMain: true };

/** The pager of the first run names its pages itself. */
const shouldLogScreen = (name: string): boolean => name !== 'Onboarding';

async function finishStart() {
  try {
    // The splash stays until the gate has finished and the first screen is drawn. Both run at
    // once, so the wait is as long as the slower one, not their sum.
    await Promise.all([runColdStartGate(), firstScreenDrawn]);
    markStartup('screenInteractive');
    hideSplashNow();
    flushWidgetLink();
    scheduleStartupReport();
  } catch (error) {
    recordErrorOnce(error);
  }
}

/**
 * Returns whether there was a screen to go back to. The check for readiness comes first, since the
 * ref can't answer before the container has mounted a navigator.
 */
function goBack() {
  if (!navigationRef.isReady() || !navigationRef.canGoBack()) return false;
  navigationRef.goBack();
  return true;
}

export function App() {
  const { t } = useTranslation();
  const isOnboardingDone = useOnboardingDone();
  const isCatalogReady = useCatalogReady();
  // The two flags choose one group of screens at a time. With the first run done but no catalog,
  // for example, `isUp` is false and only the download screen is declared; once the catalog is
  // ready, the tabs take its place.
  const isUp = isOnboardingDone && isCatalogReady;
  const isLoggedIn = useAppState(({ loginReducer }) => Boolean(loginReducer.isLoggedIn));
  const hasUsername = useAppState(({ loginReducer }) => Boolean(loginReducer.username));
  // The same stamp goes into reading the saved navigation state and into storing it, which ties
  // that state to the login and to having a username.
  const stamp = buildNavStateStamp({ isLoggedIn, hasUsername });
  // Read once, at the first render, because the container takes its initial state only then. If
  // the app isn't up at that moment nothing is restored, not even when `isUp` turns true later.
  const [initialState] = useState(() => (isUp ? readRestorableNavState(stamp) : undefined));
  const lastScreen = useRef<string>(undefined);
  useNetworkStatus();

  useEffect(() => back.on(goBack), []);

  // Runs at mount when the app is already up, otherwise at the moment the first run and the
  // download are both done.
  useEffect(() => {
    if (!isUp) return;
    flushAfterOnboarding();
    openPendingLink();
    flushWidgetLink();
  }, [isUp]);

  function noteScreen(state: NavigationState | undefined) {
    // Looks through the nested navigators to the innermost focused screen, so a switch of tabs
    // counts as a new screen too.
    const name = state && findFocusedRoute(state)?.name;
    // A state change that keeps the same screen, such as new params, isn't logged again.
    if (name && name !== lastScreen.current && shouldLogScreen(name))
      whenIdle(() => logScreenView(name), 500);
    // Set for screens that aren't logged as well, so going from Contact to Onboarding and back to
    // Contact logs Contact twice.
    lastScreen.current = name;
  }

  return (
    <BaseNavigationContainer
      ref={navigationRef}
      initialState={initialState}
      onReady={() => {
        void finishStart();
        whenIdle(resumePersistence, 500);
        // `onStateChange` isn't called for the initial state, so the first screen is noted here.
        noteScreen(navigationRef.getRootState());
      }}
      onStateChange={(state) => {
        noteScreen(state);
        persistNavState(state, stamp);
      }}
    >
      <Root.Navigator>
        {!isOnboardingDone && (
          <>
            <Root.Screen name="Onboarding" component={screenOf('Onboarding')} options={OWN_FRAME} />
            <Root.Screen name="Contact" component={screenOf('Contact')} options={optionsOf('Contact', t)} />
          </>
        )}
        {isOnboardingDone && !isCatalogReady && (
          <Root.Screen
            name="Download Database"
            component={screenOf('Download Database')}
            options={OWN_FRAME}
          />
        )}
        {isUp && <Root.Screen name="Tabs" component={BottomTabsNavigator} options={OWN_FRAME} />}
        {isUp &&
          ABOVE_TABS.map((name) => (
            <Root.Screen key={name} name={name} component={screenOf(name)} options={optionsOf(name, t)} />
          ))}
      </Root.Navigator>
      {isUp && <CatalogSync />}
      {isUp && <ExchangeRateSync />}
    </BaseNavigationContainer>
  );
}
