/*
 * Prepares what the first screen needs and then renders the app into the root element. Work that
 * must be finished is awaited; loading that merely helps is started and left to itself.
 */
import { createRoot } from 'react-dom/client';
import { rootElement, splashGone } from '@platform/splash';
import { loadGlyphs } from '@app/components/ui/Icon';
import { keepFocus } from '@app/components/ui/layer';
import { ANNOUNCEMENTS, seedAnnouncementsForInstall } from '@app/lib/announcements';
import { onBootstrapTiming } from '@app/lib/catalog/bootstrap/timing';
import { formatLocaleNumber, setQuantityFormatter } from '@app/lib/i18n';
import { prepareStartTab } from '@app/navigation/tabs';
import { isOnboardingDone } from '@app/lib/onboarding/state';
import { prefetchNotificationAskable } from '@app/lib/onboarding/notificationAsk';
import { countOwned } from '@app/lib/userData/changes';
import { hadPersistedStateAtLaunch } from '@app/store/persistence';
import { logCatalogBootstrapTiming } from '@app/utils/analytics';
import { settleAppearance } from './appearance';
import { EntryPoint } from './EntryPoint';
import { markStartup } from './startup';

/** Draws the app under the splash, which stays until the first screen can be used. */
export async function showApp(): Promise<void> {
  markStartup('rehydrated');
  // Has to come before the render, because the announcement modal picks from the unread ones as
  // soon as it mounts.
  seedAnnouncementsForInstall(hadPersistedStateAtLaunch(), ANNOUNCEMENTS);
  setQuantityFormatter(formatLocaleNumber);
  onBootstrapTiming(logCatalogBootstrapTiming);
  // After the onboarding, the start tab and the icons load right away. A new user's icons wait
  // until the splash has gone, and the notification check is fetched ahead instead.
  if (isOnboardingDone()) {
    void prepareStartTab();
    void loadGlyphs();
  } else {
    prefetchNotificationAskable();
    void splashGone.then(loadGlyphs);
  }
  // The first screen marks what the user owns.
  await Promise.all([settleAppearance(), countOwned()]);
  const root = rootElement();
  // Set up before the first render, so it is in place when the first elements appear.
  keepFocus(root);
  createRoot(root).render(<EntryPoint />);
}
