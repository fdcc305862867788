/** All cards of an event that tells of added cards. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { actorName } from '@app/components/social/names';
import { BottomSheetCustom, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { CachedImage } from '@app/components/ui/CachedImage';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { Rows } from '@app/components/ui/scroll/Rows';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import type { DigestPayload, DigestRequest } from '@app/lib/sheets/digestSheet';
import { getFeedDigest, isSocialFault, type SocialCardRef } from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './DigestSheet.module.css';

const SNAP_POINTS = ['60%', '100%'] as const;
const ROW_HEIGHT = 77;

export default function DigestSheet({ request, onClose }: HostedSheetProps<DigestPayload>) {
  const { t } = useTranslation();
  const sheet = useRef<BottomSheetHandle>(null);
  // The request is gone before the sheet has slid away.
  const [held, setHeld] = useState(request);
  if (request && request !== held) setHeld(request);
  const seq = request?.seq;
  useEffect(() => {
    if (seq !== undefined) sheet.current?.snapToIndex(0);
  }, [seq]);
  return (
    <BottomSheetCustom
      ref={sheet}
      index={request ? 0 : -1}
      snapPoints={SNAP_POINTS}
      onChange={(index) => index < 0 && onClose()}
      accessibilityLabel={t('screens:social.feedShowCards')}
      testID="digest-sheet"
    >
      {held && <Digest key={held.seq} request={held} close={() => sheet.current?.close()} />}
    </BottomSheetCustom>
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

function Digest({ request, close }: { request: DigestRequest; close: () => void }) {
  const { t } = useTranslation();
  const { event, onPressCard } = request;
  const { answer, retry } = useDigest(event.id);
  const cards = Array.isArray(answer) ? (answer as readonly SocialCardRef[]) : NONE;
  const ids = useMemo(() => [...new Set(cards.map(({ itemId }) => itemId))], [cards]);
  const { rows: items, loading } = useItems(ids);
  const scroller = useRef<HTMLDivElement>(null);
  const top = useRef<HTMLDivElement>(null);
  const name = actorName(event.user, t('social.hiddenUsername'));
  return (
    <div ref={scroller} className={styles.sheet} data-sheet-scroller="">
      <div ref={top}>
        <CustomText as="h2" variant="title" numberOfLines={2} className={styles.title}>
          {t('screens:social.feedDigest', { count: event.data.count, name })}
        </CustomText>
      </div>
      {answer === null && <DigestSkeleton />}
      {answer === 'error' && <ErrorRetryState onRetry={retry} />}
      {(answer === 'unavailable' || (answer !== null && answer !== 'error' && cards.length === 0)) && (
        <CustomText as="p" className={styles.gone}>
          {t('screens:social.feedDigestUnavailable')}
        </CustomText>
      )}
      <Rows
        scroller={scroller}
        header={top}
        data={cards}
        // A card can be there twice, in the same printing.
        keyExtractor={({ itemId, variant }, index) => `${itemId}-${variant ?? ''}-${index}`}
        rowHeight={ROW_HEIGHT}
        renderItem={(card) => (
          <CardRow
            card={card}
            item={items.get(String(card.itemId))}
            loading={loading}
            onPress={() => {
              close();
              onPressCard(card.itemId);
            }}
          />
        )}
      />
    </div>
  );
}

interface RowProps {
  card: SocialCardRef;
  item: CatalogItem | undefined;
  loading: boolean;
  onPress: () => void;
}

function CardRow({ card, item, loading, onPress }: RowProps) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { variant, quantity, unitUsd } = card;
  const isAwaited = !item && loading;
  const place = [item?.setName, item?.number, variant && getVariantShortLabel(variant)]
    .filter(Boolean)
    .join(' · ');
  const price = formatConvertedPrice(unitUsd, currency);
  const copies = quantity && quantity > 1 ? t('screens:social.feedCopies', { count: quantity }) : null;
  const uri = imageUrl(item, 'thumb');
  return (
    <Pressable
      accessibilityLabel={[isAwaited ? t('common.loading') : item?.name, place, copies, price]
        .filter(Boolean)
        .join(', ')}
      testID={`digest-row-${card.itemId}`}
      onPress={onPress}
      className={styles.row}
    >
      <span className={styles.thumb}>{uri && <CachedImage uri={uri} fit="cover" />}</span>
      <span className={styles.texts}>
        {isAwaited ? (
          <SkeletonLine variant="section" width="60%" />
        ) : (
          <CustomText variant="section" numberOfLines={1}>
            {item?.name}
          </CustomText>
        )}
        {place && (
          <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
            {place}
          </CustomText>
        )}
      </span>
      {(price || copies) && (
        <span className={styles.figures}>
          {price && (
            <CustomText variant="section" tabular>
              {price}
            </CustomText>
          )}
          {copies && (
            <CustomText variant="bodySmall" tabular className={styles.subtle}>
              {copies}
            </CustomText>
          )}
        </span>
      )}
    </Pressable>
  );
}

const DigestSkeleton = () => (
  <SkeletonGroup testID="digest-skeleton">
    {Array.from({ length: 4 }, (_, row) => (
      <div key={row} className={styles.row}>
        <SkeletonBar width={44} height={61} radius={SKELETON_RADIUS.media} />
        <span className={styles.texts}>
          <SkeletonLine variant="section" width="60%" />
          <SkeletonLine variant="bodySmall" width="40%" />
        </span>
      </div>
    ))}
  </SkeletonGroup>
);
