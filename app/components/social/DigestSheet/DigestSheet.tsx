/** All cards of an event that tells of added cards. */
import { useEffect, useState } from 'react';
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
import { getFeedDigest, isSocialFault, type SocialCardRef } from '@app/services/social';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './DigestSheet.module.css';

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

type Answer = readonly SocialCardRef[] | 'unavailable' | 'error';
const NONE: readonly SocialCardRef[] = [];

/** Null until there is one. */
function useDigest(eventId: number): { answer: Answer | null; retry: () => void } {
  const [answer, setAnswer] = useState<Answer | null>(null);
  const [tries, setTries] = useState(0);
  useEffect(() => {
    let isWanted = true;
    getFeedDigest(eventId)
      .catch((error): Answer => {
        if (isSocialFault(error)) recordErrorOnce(error);
        return 'error';
      })
      .then((answer) => isWanted && setAnswer(answer));
    return () => void (isWanted = false);
  }, [eventId, tries]);
  return {
    answer,
    retry() {
      setAnswer(null);
      setTries(tries + 1);
    },
  };
}

function Digest({ request: { event, onPressCard }, close }: SheetContentProps<DigestPayload>) {
  const { t } = useTranslation();
  const { answer, retry } = useDigest(event.id);
  const cards = Array.isArray(answer) ? (answer as readonly SocialCardRef[]) : NONE;
  const name = actorName(event.user, t('social.hiddenUsername'));
  return (
    <SocialCardList
      title={t('screens:social.feedDigest', { count: event.data.count, name })}
      cards={cards}
      onPressCard={(itemId) => {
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
