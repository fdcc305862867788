/*
 * Mounts the self-opening prompts together. The password dialog and the review prompt are there
 * from the start and check the onboarding themselves; the other three mount only when the
 * onboarding is done and the catalog is ready, so their hooks don't run earlier.
 */
import { useCatalogReady } from '@app/lib/catalog/catalogReset';
import { useOnboardingDone } from '@app/lib/onboarding/state';
import { AnnouncementModal } from './AnnouncementModal';
import { LegacyPasswordLinkDialog } from './LegacyPasswordLinkDialog';
import { RegionHintHost } from './RegionHintHost';
import { ReviewPrompt } from './ReviewPrompt';
import { V3ImportOverlay } from './V3ImportOverlay';

/** The prompts that open by themselves, whatever screen is in front. */
export default function Prompts() {
  const isOnboardingDone = useOnboardingDone();
  const isCatalogReady = useCatalogReady();
  return (
    <>
      <LegacyPasswordLinkDialog />
      <ReviewPrompt />
      {isOnboardingDone && isCatalogReady && (
        <>
          <V3ImportOverlay />
          <AnnouncementModal />
          <RegionHintHost />
        </>
      )}
    </>
  );
}
