/** A feed event: the collector, what they did, and below it the items that it is about. */
import { memo, useMemo, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { ListImage } from '@app/components/lists/ListImage';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { actorName, listName } from '@app/components/social/names';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { SKELETON_RADIUS, SkeletonBar, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useItem, useItems, useSet } from '@app/lib/catalog/hooks';
import { imageUrl, resolveStoredImageUrl } from '@app/lib/catalog/images';
import { getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import {
  convertUsd,
  formatConvertedPrice,
  formatLocaleNumber,
  useTranslation,
  type Translate,
} from '@app/lib/i18n';
import type { DigestEvent } from '@app/lib/sheets/digestSheet';
import type { FeedItem } from '@app/services/social';
import type { AppState } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';
import { formatTimestampDay } from '@app/utils/calendarDates';
import styles from './feed.module.css';

/**
 * Picks the member of the FeedItem union that has the given kind. The card tests item.kind before
 * it renders a body, so each body component receives data already narrowed to its own event and
 * needs no check of its own.
 */
type Of<Kind extends FeedItem['kind']> = Extract<FeedItem, { kind: Kind }>;
type Currency = AppState['loginReducer']['currency'];

const AVATAR = 36;
/**
 * Caps the pictures of a digest and also sets how many placeholder bars the skeleton draws in the
 * body, so a change here moves both together.
 */
const MOST_PICTURES = 3;
const WHOLE = { maximumFractionDigits: 0 } as const;

/** An amount in US dollars without cents, as the user reads it. */
function formatWholePrice(usd: number, currency: Currency): string | null {
  // The rounding comes after the conversion, so the result is whole in the user's currency and not
  // merely in dollars: a converted amount of 1234.5 becomes 1235, with the symbol in front. When
  // the conversion yields null, null is passed on and the caller has to choose a text without an
  // amount.
  const amount = convertUsd(usd, currency);
  return amount === null ? null : currency.symbol + formatLocaleNumber(Math.round(amount), WHOLE);
}

/**
 * Every case returns and there is no default, so under strict null checks a new kind of feed event
 * fails to compile here until it gets a headline. It also needs a body line in FeedItemCard, which
 * the compiler does not ask for.
 */
function headlineOf(item: FeedItem, currency: Currency, t: Translate): string {
  // The translated text is handed to actorName as the wording for a user whose name isn't to be
  // shown.
  const name = actorName(item.user, t('social.hiddenUsername'));
  switch (item.kind) {
    case 'digest':
      return t('screens:social.feedDigest', { count: item.data.count, name });
    case 'big_pull':
      return t('screens:social.feedBigPull', { name });
    case 'set_completed':
      return t('screens:social.feedSetCompleted', { name });
    case 'new_list':
      return t('screens:social.feedNewList', { count: item.data.lists.length, name });
    case 'milestone': {
      // Null when the step can't be converted to the user's currency; the headline then uses a
      // sentence that names no value.
      const value = formatWholePrice(item.data.stepUsd, currency);
      return value
        ? t('screens:social.feedMilestone', { name, value })
        : t('screens:social.feedMilestoneNoValue', { name });
    }
  }
}

interface Props {
  item: FeedItem;
  /** Whether the card shows its date, because the heading above it doesn't tell the day. */
  showDate: boolean;
  /**
   * Must keep its identity between renders, or the memo around the card has no effect.
   */
  onOpenDigest: (event: DigestEvent) => void;
}

/**
 * Memoized with React's shallow comparison, so a card in a long list renders again for new props
 * only when item, showDate or onOpenDigest is a different value. Changes of currency or language
 * still reach it through the hooks inside.
 */
export const FeedItemCard = memo(function FeedItemCard({ item, showDate, onOpenDigest }: Props) {
  const { t, currentLanguage } = useTranslation();
  const { navigate } = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { user } = item;
  // Used three times: as the visible title, in the label of the profile button, and in the label
  // of the digest body, so that what is read aloud matches what is seen.
  const headline = headlineOf(item, currency, t);
  // Null leaves the date out of both the caption and the label. The label joins what remains, so
  // it is "headline, date" with a date and just "headline" without one, with no trailing comma.
  const date = showDate ? formatTimestampDay(item.at, currentLanguage) : null;
  return (
    <article className={styles.card}>
      <Pressable
        accessibilityLabel={[headline, date].filter(Boolean).join(', ')}
        aria-description={t('screens:social.feedOpenProfileHint')}
        testID={`feed-actor-${item.id}`}
        onPress={() => navigate('Profile', { userId: user.userId })}
        className={styles.actor}
      >
        <AvatarBasic photoURL={user.avatar} size={AVATAR} />
        <span className={styles.texts}>
          <CustomText variant="section">{headline}</CustomText>
          {date && (
            <CustomText variant="caption" numberOfLines={1} className={styles.subtle}>
              {date}
            </CustomText>
          )}
        </span>
        {item.kind === 'milestone' && (
          <MaterialDesignIcons name="trophy-outline" size={22} color="var(--primary)" />
        )}
      </Pressable>
      {item.kind === 'digest' && (
        <DigestBody item={item} headline={headline} onPress={() => onOpenDigest(item)} />
      )}
      {item.kind === 'big_pull' && <BigPullBody item={item} currency={currency} />}
      {item.kind === 'set_completed' && <SetBody item={item} />}
      {item.kind === 'new_list' && <ListsBody item={item} />}
    </article>
  );
});

interface BodyProps {
  /**
   * Needed only for its id, which makes the test id unique per event.
   */
  item: FeedItem;
  /** The label for screen readers. Without it they read the texts inside. */
  label?: string;
  onPress: () => void;
  children: ReactNode;
}

/**
 * The pressable lower part of a card, shared by the digest, big pull and set bodies. It is a
 * sibling of the profile button and not nested in it, so a press on one doesn't trigger the other.
 * New lists don't use it, since there each list is a target of its own.
 */
const Body = ({ item, label, onPress, children }: BodyProps) => (
  <Pressable
    accessibilityLabel={label}
    testID={`feed-body-${item.id}`}
    onPress={onPress}
    className={styles.body}
  >
    {children}
  </Pressable>
);

interface DigestProps {
  item: Of<'digest'>;
  headline: string;
  onPress: () => void;
}

function DigestBody({ item, headline, onPress }: DigestProps) {
  const { t } = useTranslation();
  // The count is compared with the pictures shown, not with the length of top. A count of 12 with
  // three pictures adds the "see all" tile; a count of 2 with two pictures doesn't.
  const { count, top } = item.data;
  // Memoized so that useItems gets the same array as long as top is the same. Five entries in top
  // give three ids, and fewer than three give as many as there are. The thumbs are keyed by
  // position, so an id that occurs twice still gets two thumbs.
  const ids = useMemo(() => top.slice(0, MOST_PICTURES).map(({ itemId }) => itemId), [top]);
  // The rows are keyed by strings while the event holds the ids in another form, hence the
  // String(id) in the lookup below.
  const { rows } = useItems(ids);
  return (
    <Body item={item} label={`${headline}, ${t('screens:social.feedShowCards')}`} onPress={onPress}>
      {ids.map((id, place) => (
        <Thumb key={place} uri={imageUrl(rows.get(String(id)), 'thumb')} />
      ))}
      {count > ids.length && (
        <span className={`${styles.thumb} ${styles.all}`}>
          <CustomText numberOfLines={2}>{t('screens:social.feedSeeAll')}</CustomText>
        </span>
      )}
    </Body>
  );
}

/**
 * The frame is rendered even without an address, so a picture that is missing or not yet known
 * leaves its place empty instead of shifting its neighbours.
 */
const Thumb = ({ uri, large }: { uri: string | null; large?: boolean }) => (
  <span className={styles.thumb} data-large={large}>
    {uri && <CachedImage uri={uri} fit="cover" />}
  </span>
);

function BigPullBody({ item, currency }: { item: Of<'big_pull'>; currency: Currency }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { itemId, variant, unitUsd } = item.data;
  // Renamed to card because item is already the feed event here.
  const { item: card, loading } = useItem(itemId);
  // Joins only the parts that exist: a set "Harbor" and number "12" without a variant give "Harbor
  // · 12". Until the card is there, the variant label alone can remain, and with nothing at all
  // the line is left out.
  const place = [card?.setName, card?.number, variant && getVariantShortLabel(variant)]
    .filter(Boolean)
    .join(' · ');
  // Comes from the event and not from the catalog card, so the price can be shown while the card
  // is still loading.
  const price = formatConvertedPrice(unitUsd, currency);
  return (
    <Body
      item={item}
      label={[loading ? t('common.loading') : card?.name, place, price].filter(Boolean).join(', ')}
      onPress={() => navigate('Card', { itemId: String(itemId) })}
    >
      <Thumb uri={imageUrl(card, 'thumb')} large />
      <span className={styles.texts}>
        {loading ? (
          <SkeletonLine variant="section" width="70%" />
        ) : (
          <CustomText variant="section" numberOfLines={2}>
            {card?.name}
          </CustomText>
        )}
        {place && (
          <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
            {place}
          </CustomText>
        )}
        {price && (
          <CustomText variant="section" tabular numberOfLines={1}>
            {price}
          </CustomText>
        )}
      </span>
    </Body>
  );
}

function SetBody({ item }: { item: Of<'set_completed'> }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { setId } = item.data;
  const { set, loading } = useSet(setId);
  // A set that is already there is shown even while loading is true; the placeholder stands in
  // only when there is nothing to show. If loading ends without a set, the label is undefined and
  // the logo frame stays empty.
  const isAwaited = !set && loading;
  const logo = resolveStoredImageUrl(set?.logo);
  return (
    <Body
      item={item}
      label={isAwaited ? t('common.loading') : set?.name}
      onPress={() => navigate('Set', { setId })}
    >
      <span className={styles.logo}>{logo && <CachedImage uri={logo} />}</span>
      <span className={styles.texts}>
        {isAwaited ? (
          <SkeletonLine variant="section" width="60%" />
        ) : (
          <CustomText variant="section" numberOfLines={2}>
            {set?.name}
          </CustomText>
        )}
      </span>
    </Body>
  );
}

function ListsBody({ item: { data, user } }: { item: Of<'new_list'> }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  // The username goes into the route below only when there is one and it isn't hidden. Otherwise
  // the spread adds no key at all, and the list screen is opened with the ids alone.
  const { userId, username, usernameHidden } = user;
  return (
    <div className={styles.lists}>
      {data.lists.map((list) => {
        const { id, textHidden, cardCount, image } = list;
        // The fallback applies to null and undefined only, because of the ??. A list with
        // textHidden still shows a title here, but in the subtle style.
        const title = listName(list) ?? t('screens:profile.untitledList');
        const cards = t('screens:profile.listCards', { count: cardCount });
        return (
          <Pressable
            key={id}
            accessibilityLabel={`${title}, ${cards}`}
            testID={`feed-list-${id}`}
            onPress={() =>
              navigate('PublicList', {
                listId: id,
                userId,
                ...(username && !usernameHidden && { username }),
              })
            }
            className={styles.list}
          >
            <ListImage imageUrl={image} size={60} />
            <span className={styles.texts}>
              <CustomText
                dir="auto"
                variant="section"
                numberOfLines={1}
                className={textHidden ? styles.subtle : undefined}
              >
                {title}
              </CustomText>
              <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
                {cards}
              </CustomText>
            </span>
          </Pressable>
        );
      })}
    </div>
  );
}

/**
 * Uses the same card, actor and body classes and the same avatar size as the real card, so that
 * little moves when the events replace it.
 */
export const FeedItemCardSkeleton = () => (
  <div className={styles.card} data-testid="feed-card-skeleton">
    <div className={styles.actor}>
      <SkeletonBar width={AVATAR} height={AVATAR} radius={SKELETON_RADIUS.pill} />
      <SkeletonLine variant="section" width="70%" />
    </div>
    <div className={styles.body}>
      {Array.from({ length: MOST_PICTURES }, (_, place) => (
        <SkeletonBar key={place} width={56} height={78} radius={SKELETON_RADIUS.media} />
      ))}
    </div>
  </div>
);
