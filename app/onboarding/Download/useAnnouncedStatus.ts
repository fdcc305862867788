/*
 * Announces a catalogue's name and status when its phase turns to ready or error. A map made on
 * mounting holds the last phase seen per category, and each status change is compared with it, so
 * progress within a phase stays silent.
 */
import { useEffect, useEffectEvent } from 'react';
import { announce } from '@platform/announce';
import { CATEGORY_IDS, CATEGORY_REGION, type CategoryId } from '@app/lib/catalog/regions';
import { getCatalogStatus, subscribeCatalogStatus, type CategoryPhase } from '@app/lib/catalog/status';
import { useTranslation } from '@app/lib/i18n';
import { statusTextKey } from './RegionRow';

const phaseOf = (category: CategoryId) => getCatalogStatus().category[category].status;

/** Tells people who use a screen reader when a catalogue has arrived or failed; its way there would only disturb. */
export function useAnnouncedStatus(): void {
  const { t } = useTranslation();
  // An effect event sees the latest translation without being a dependency. Subscribing anew on a
  // change of language would rebuild the map below.
  const tell = useEffectEvent((category: CategoryId, phase: CategoryPhase) =>
    announce(`${t(`screens:download.region.${CATEGORY_REGION[category]}`)}: ${t(statusTextKey(phase))}`),
  );
  useEffect(() => {
    // Phases found on mounting count as known: a catalogue that is already there isn't announced.
    const seen = new Map(CATEGORY_IDS.map((category) => [category, phaseOf(category)]));
    return subscribeCatalogStatus(() => {
      for (const category of CATEGORY_IDS) {
        const phase = phaseOf(category);
        if (phase === seen.get(category)) continue;
        seen.set(category, phase);
        if (phase === 'ready' || phase === 'error') tell(category, phase);
      }
    });
  }, []);
}
