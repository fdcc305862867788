/*
 * Sums up the possible trades in one pressable row that opens the full list. It takes its friends
 * from the same hook as that list, so both leave out people the user no longer follows. The row
 * stays collapsed while the answer is pending and after a failure, since the hook then gives an
 * empty list.
 */
import { useNavigation } from '@react-navigation/core';
import { Collapsible } from '@app/components/ui/Collapsible';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './trades.module.css';
import { useTradeFriends } from './useTradeFriends';

/** A link from the feed to the friends whom the user could trade with. Renders nothing if there are none. */
export function TradesRow() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { friends } = useTradeFriends();
  // Counts friends, not cards. A friend with cards in both directions counts in both numbers, so
  // the two can add up to more than there are friends.
  const have = friends.filter(({ theyHave }) => theyHave > 0).length;
  const want = friends.filter(({ theyWant }) => theyWant > 0).length;
  const title = t('screens:trades.rowTitle');
  // The second text depends on whether the first is there: with 2 and 1 both parts are joined,
  // with 0 and 1 `rowWantOnly` stands alone.
  const line = [
    have > 0 && t('screens:trades.rowHave', { count: have }),
    want > 0 && t(have > 0 ? 'screens:trades.rowWant' : 'screens:trades.rowWantOnly', { count: want }),
  ]
    .filter(Boolean)
    .join(' · ');
  return (
    <Collapsible expanded={friends.length > 0}>
      {friends.length > 0 && (
        <Pressable
          accessibilityLabel={[title, line].filter(Boolean).join(', ')}
          className={styles.card}
          testID="trades-row"
          onPress={() => navigate('Trades')}
        >
          <span className={styles.badge}>
            <MaterialDesignIcons name="swap-horizontal" size={22} />
          </span>
          <span className={styles.texts}>
            <CustomText numberOfLines={1} className={styles.cardTitle}>
              {title}
            </CustomText>
            <CustomText numberOfLines={2} className={styles.subtle}>
              {line}
            </CustomText>
          </span>
          <MaterialDesignIcons name="chevron-right" size={22} className={styles.chevron} />
        </Pressable>
      )}
    </Collapsible>
  );
}
