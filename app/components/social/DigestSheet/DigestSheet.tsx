/** All cards of an event that tells of added cards. */
import { useCallback } from 'react';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { actorName } from '@app/components/social/names';
import { CARD_SHEET_PLACES, SocialCardList } from '@app/components/social/SocialCardList';
import { SocialCardRowSkeleton } from '@app/components/social/SocialCardRow';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { SkeletonGroup } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import type { DigestPayload } from '@app/lib/sheets/digestSheet';
import { useRead } from '@app/lib/social/useDiscoverRead';
import { getFeedDigest, type SocialCardRef } from '@app/services/social';
import styles from './DigestSheet.module.css';

/**
 * The default export is what the lazy import in index.ts loads. Digest goes in as a component, not
 * as an element, so its hooks, and with them the reading of the cards, start only where
 * HostedSheet renders it.
 */
export default function DigestSheet(props: HostedSheetProps<DigestPayload>) {
  const { t } = useTranslation();
  return (
    <HostedSheet
      {...props}
      Content={Digest}
      snapPoints={CARD_SHEET_PLACES}
      accessibilityLabel={t('screens:social.feedShowCards')}
      testID="digest-sheet"
    />
  );
}

/**
 * One shared array, so that the list gets the same reference at each render that has no cards.
 */
const NONE: readonly SocialCardRef[] = [];
const nobody = () => [];

/**
 * The answer decides what stands in the list: null shows the skeleton, 'error' the retry, and
 * 'unavailable' or an empty array the text that the cards are gone.
 */
function Digest({ request: { event, onPressCard }, close }: SheetContentProps<DigestPayload>) {
  const { t } = useTranslation();
  // Keeps its identity while the event's id stays the same, even if the event object is a new one.
  const read = useCallback(() => getFeedDigest(event.id), [event.id]);
  const { answer, retry } = useRead(read, nobody);
  // Only an array passes this test; null and the two strings fall back to NONE.
  const cards = answer instanceof Object ? answer : NONE;
  const name = actorName(event.user, t('social.hiddenUsername'));
  // The count comes from the event, not from the cards read, so the title is complete while they
  // load and may differ from the number of rows.
  return (
    <SocialCardList
      title={t('screens:social.feedDigest', { count: event.data.count, name })}
      cards={cards}
      onPressCard={(itemId) => {
        // The sheet is told to close before the opener's handler gets the card.
        close();
        onPressCard(itemId);
      }}
    >
      {answer === null && (
        <SkeletonGroup testID="digest-skeleton">
          <SocialCardRowSkeleton />
          <SocialCardRowSkeleton />
          <SocialCardRowSkeleton />
          <SocialCardRowSkeleton />
        </SkeletonGroup>
      )}
      {answer === 'error' && <ErrorRetryState onRetry={retry} />}
      {(answer === 'unavailable' || (answer !== null && answer !== 'error' && cards.length === 0)) && (
        <CustomText as="p" className={styles.gone}>
          {t('screens:social.feedDigestUnavailable')}
        </CustomText>
      )}
    </SocialCardList>
  );
}
