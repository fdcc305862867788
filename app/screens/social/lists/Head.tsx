/** The header above another collector's cards: the owner, the number and worth of the cards, and what is missing. */
import type { ReactNode } from 'react';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { displayName } from '@app/components/social/names';
import { Button } from '@app/components/ui/Button';
import { SKELETON_RADIUS, SkeletonBar, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { PAGE_LIMIT, type More } from '@app/lib/social/sharedPages';
import type { UserCard } from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import styles from './lists.module.css';

/**
 * The loaded row and its skeleton share this size, so the name beside the picture doesn't shift
 * when the owner arrives.
 */
const AVATAR = 32;

interface OwnerProps {
  /**
   * Kept to three fields so that a full profile and the owner sent along with a watchlist both
   * fit.
   */
  owner: Pick<UserCard, 'username' | 'usernameHidden' | 'avatar'>;
  onPress: () => void;
  testID?: string;
}

export function OwnerRow({ owner, onPress, testID }: OwnerProps) {
  const { t } = useTranslation();
  // Affects the style alone, as the text comes from `displayName`. A missing or empty username is
  // drawn as subtly as a withheld one.
  const isHidden = owner.usernameHidden || !owner.username;
  return (
    <Pressable
      aria-description={t('screens:publicList.ownerHint')}
      className={styles.owner}
      onPress={onPress}
      testID={testID}
    >
      <AvatarBasic photoURL={owner.avatar} size={AVATAR} />
      <CustomText dir="auto" numberOfLines={1} data-subtle={isHidden || undefined}>
        {displayName(owner, t)}
      </CustomText>
    </Pressable>
  );
}

interface TitleProps {
  /** Null when the owner gave none, or moderators withhold it. */
  name: string | null;
  untitled: string;
}

/**
 * Just null or undefined brings in the fallback, because of `??`. An empty string would be shown
 * as it is, and in the normal style.
 */
export const Title = ({ name, untitled }: TitleProps) => (
  <CustomText
    as="h2"
    dir="auto"
    numberOfLines={2}
    className={styles.title}
    data-subtle={name === null || undefined}
  >
    {name ?? untitled}
  </CustomText>
);

interface FiguresProps {
  /**
   * The screens pass the count that the list itself states, not the number of entries loaded so
   * far.
   */
  count: number;
  /** Null where the owner keeps values to themselves. */
  totalUsd: number | null;
  /** Not all cards and prices are loaded, so the worth may be higher. */
  partial: boolean;
}

export function Figures({ count, totalUsd, partial }: FiguresProps) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Null is tested explicitly because 0 is a real total that must still be formatted. If
  // formatting yields nothing, the worth is left out just as when it is withheld, and the count
  // stands alone.
  const value = totalUsd === null ? null : formatConvertedPrice(totalUsd, currency);
  return (
    <div className={styles.figures}>
      <CustomText>{t('screens:profile.listCards', { count })}</CustomText>
      {value && (
        <CustomText tabular className={styles.value} data-testid="public-list-value">
          {partial ? t('screens:publicList.valueMore', { value }) : value}
        </CustomText>
      )}
    </div>
  );
}

interface MissingProps {
  more: More;
  /**
   * Counted in pages, not in entries. The message multiplies it by the page size: 20 pages of 50
   * entries would read as 1,000.
   */
  maxPages: number;
  /** The message for when a page couldn't be loaded. */
  failed: string;
  /**
   * Both screens pass the `retry` of `useShared` here. It starts a new request and shows the
   * loading state meanwhile, so what was already loaded gives way; it doesn't fetch the failed
   * page alone.
   */
  onRetryMore: () => void;
}

/**
 * Two states have something to say, 'capped' and 'failed'. With any other, such as 'done', nothing
 * is rendered.
 */
export function Missing({ more, maxPages, failed, onRetryMore }: MissingProps) {
  const { t } = useTranslation();
  // This end comes from the page limit and not from a fault, so the note names the number of
  // entries and offers no button.
  if (more === 'capped')
    return (
      <CustomText as="p" variant="bodySmall" className={styles.note} data-testid="public-list-capped">
        {t('screens:publicList.capped', { count: formatLocaleNumber(maxPages * PAGE_LIMIT) })}
      </CustomText>
    );
  return (
    more === 'failed' && (
      <div className={styles.failed} role="status" data-testid="public-list-partial">
        <CustomText variant="bodySmall">{failed}</CustomText>
        <Button compact testID="public-list-retry-more" onPress={onRetryMore}>
          {t('social.retry')}
        </Button>
      </div>
    )
  );
}

/** A placeholder for the header: the owner's row, followed by the children. */
export const HeadSkeleton = ({ children }: { children: ReactNode }) => (
  <div className={styles.head}>
    <div className={styles.owner}>
      <SkeletonBar width={AVATAR} height={AVATAR} radius={SKELETON_RADIUS.pill} />
      <SkeletonLine width={100} />
    </div>
    {children}
  </div>
);
