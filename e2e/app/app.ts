// The whole app, started as always, with simple screens where the product's own may change or don't exist yet. What
// journeys and measurements do from outside the screens, they do through `app`. With `?real-card` cards are the product's, with
// `?real-scanner` the camera's screen is. With `?news` there are two new things to tell of, and only with `?opinions` the
// app asks how it is liked.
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
  // Everything else reads stored values as it loads.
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
    // The journeys also try what isn't there.
    navigate: NavigationService.navigate as (name: string, params?: object) => boolean,
    openQuickAddSheet,
    /** The camera has seen these cards, each of which may be one of several. */
    async scan(cards: readonly (readonly number[])[], isPage = false) {
      const list = await openScanList();
      await ensureItems(cards.flat());
      const groups = cards.map((group) => group.map((id) => ({ id: String(id) })));
      list.handleNewMatches(groups, isPage ? { batch: list.beginBatch(), rescannable: false } : {});
    },
    /** Pretends that the catalogue's file has turned out to be broken. */
    loseCards: forgetCatalogImports,
    /** Pretends that all cards are there again. */
    regainCards: () => CATEGORY_IDS.forEach((id) => markBootstrapped(id, CATALOG_SCHEMA_VERSION)),
    finishFirstRun: () =>
      completeFlow({ dispatch: store.dispatch, store, languageStepShown: false, flow: { push() {} } }),
  };
  globalThis.app = app;
  await start();
  // Whoever gets on well with the app is asked how they like it, in the middle of what a journey does next.
  const isAsked = location.search.includes('opinions') || store.getState().reviewReducer.hasOptedOut;
  if (!isAsked) store.dispatch(setReviewOptOut());
  // Later than a new installation takes what it finds for known.
  if (location.search.includes('news')) (ANNOUNCEMENTS as Announcement[]).push(...NEWS);
  return app;
}

declare global {
  var app: Awaited<ReturnType<typeof openApp>>;
}

void openApp();
