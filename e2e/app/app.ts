// The whole app for journeys and measurements, started as usual, but with simple stand-ins for some of its screens. The
// global `app` gives access to what can't be reached through the screens. Switches in the address: `?real-card` and
// `?real-scanner` keep the app's own screens, `?news` adds two announcements, `?opinions` allows the prompt for a
// review, and `?first-run` begins with the first run.
import { CATEGORY_IDS } from '@formats/cardData';
import { CATALOG_SCHEMA_VERSION } from '@formats/catalogSchema';
import { device } from '@platform/device';
import { keyValueStore, loadKeyValues } from '@platform/keyValue';
import { openDatabase } from '@platform/sqlite';
import type { Announcement } from '@app/lib/announcements';
import { DB_NAME, SCHEMA_SQL } from '@app/lib/catalog/db/schema';
import { start } from '../../app/start/start';
import { darkCamera } from './camera';

const NEWS: readonly Announcement[] = ['sentimentLoveIt', 'sentimentItsOk'].map((title) => ({
  id: title,
  icon: 'crop-free',
  titleKey: `components.reviewPrompt.${title}`,
  bodyKey: 'components.regionSelector.hint',
  cta: { tool: 'centering', route: 'Scanner' },
}));

/** Pretends that all cards were downloaded and, without `?first-run`, that the first run is over. */
async function prepareTabs() {
  const values = keyValueStore();
  // An installed catalogue without tables counts as lost, and would be fetched again.
  if (!values.has('catalog.bootstrapped')) await makeEmptyCatalogue();
  const versions = CATEGORY_IDS.map((category) => [category, CATALOG_SCHEMA_VERSION]);
  values.set('catalog.bootstrapped', JSON.stringify(Object.fromEntries(versions)));
  if (!location.search.includes('first-run')) values.set('onboarding.v4Done', '1');
}

async function makeEmptyCatalogue() {
  const catalogue = await openDatabase(DB_NAME);
  await catalogue.script(SCHEMA_SQL);
  await catalogue.close();
}

async function openApp() {
  // Loaded first, since other modules read stored values while they are imported.
  await loadKeyValues();
  await prepareTabs();
  const [
    { SCREENS },
    screens,
    notices,
    { store },
    { default: NavigationService, navigationRef },
    { completeFlow },
    { openQuickAddSheet },
    { openScanList },
    { ensureItems },
    { ANNOUNCEMENTS },
    { setReviewOptOut },
    { forgetCatalogImports },
    { markBootstrapped },
    { hasUnsettledWrites },
  ] = await Promise.all([
    import('@app/navigation/screens'),
    import('./screens'),
    import('@app/lib/notices'),
    import('@app/store/handle'),
    import('@app/navigation/NavigationService'),
    import('@app/onboarding/finishStep'),
    import('@app/lib/sheets/quickAdd'),
    import('@app/lib/scanList'),
    import('@app/lib/catalog/itemCache'),
    import('@app/lib/announcements'),
    import('@app/actions/reviewActions'),
    import('@app/lib/catalog/catalogReset'),
    import('@app/lib/catalog/status'),
    import('@app/store/sync/pending'),
  ]);
  const header = { headerShown: false };
  const isRealScanner = location.search.includes('real-scanner');
  if (isRealScanner) device.change({ camera: darkCamera });
  for (const name of ['Sets', 'Search', 'Scanner', 'SocialHome'] as const) {
    if (name === 'Scanner' && isRealScanner) continue;
    Object.assign(SCREENS[name], { header, load: async () => ({ default: screens.LongList }) });
  }
  if (!location.search.includes('real-card'))
    Object.assign(SCREENS.Card, { header, load: async () => ({ default: screens.Detail }) });
  const app = {
    ...notices,
    drawn: screens.drawn,
    store,
    hasUnsettledWrites,
    navigationRef,
    // Typed loosely, since journeys also try screens that don't exist.
    navigate: NavigationService.navigate as (name: string, params?: object) => boolean,
    openQuickAddSheet,
    /** Simulates that the camera has detected cards. Each is a list of candidates. */
    async scan(cards: readonly (readonly number[])[], isPage = false) {
      const list = await openScanList();
      await ensureItems(cards.flat());
      const groups = cards.map((group) => group.map((id) => ({ id: String(id) })));
      list.handleNewMatches(groups, isPage ? { batch: list.beginBatch(), rescannable: false } : {});
    },
    /** Simulates that the catalogue's file was damaged and deleted. */
    loseCards: forgetCatalogImports,
    /** Simulates that all cards have been downloaded again. */
    regainCards: () => CATEGORY_IDS.forEach((id) => markBootstrapped(id, CATALOG_SCHEMA_VERSION)),
    finishFirstRun: () =>
      completeFlow({ dispatch: store.dispatch, store, languageStepShown: false, flow: { push() {} } }),
  };
  globalThis.app = app;
  await start();
  // The prompt for a review would otherwise open in the middle of a journey.
  const isAsked = location.search.includes('opinions') || store.getState().reviewReducer.hasOptedOut;
  if (!isAsked) store.dispatch(setReviewOptOut());
  // Added after the start, since a new installation marks all existing announcements as read.
  if (location.search.includes('news')) (ANNOUNCEMENTS as Announcement[]).push(...NEWS);
  return app;
}

declare global {
  var app: Awaited<ReturnType<typeof openApp>>;
}

void openApp();
