/*
 * Shows what an import brought over, from two independent sources. The counts arrive with the
 * navigation as a route parameter and may be missing; the single cards are fetched for the
 * signed-in user and may fail to load, which leaves the counts in place. While the screen is
 * mounted, the store is told that the summary is open. The fetched rows are split by their reason
 * into two groups, and an empty group is left out.
 */
import { useNavigation, useRoute } from '@react-navigation/core';
import { useEffect } from 'react';
import { setV3Import } from '@app/actions/tempActions';
import { Button } from '@app/components/ui/Button';
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Spinner } from '@app/components/ui/Spinner';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useReloadableQuery } from '@app/lib/query';
import { isNetworkFailure } from '@app/lib/supabase';
import { fetchV3ImportDetails, type V3ImportDetail } from '@app/services/migrateLegacyData';
import type { V3MigrationSummary } from '@app/store/slices/temp';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './V3ImportSummary.module.css';

/**
 * Pairs a text key with the summary field it labels, in the order shown. The `satisfies` clause
 * checks the field names against the summary type, while `as const` keeps them literal so that
 * `summary[field]` stays typed. A count of zero gets no line.
 */
const COUNTS = [
  ['summaryLists', 'lists'],
  ['summaryCopies', 'copies'],
  ['summaryWishlist', 'wishlistEntries'],
  ['summaryParked', 'parked'],
  ['summarySkippedEmpty', 'listsSkippedEmpty'],
] as const satisfies [string, keyof V3MigrationSummary][];

/** The result of the import from the older account: what was taken over, and what wasn't. */
export default function V3ImportSummary() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const dispatch = useAppDispatch();
  // The cast checks nothing at run time. The screen can be opened without parameters, so `summary`
  // stays optional and the counts are then left out.
  const { summary } = (useRoute().params ?? {}) as { summary?: V3MigrationSummary };
  // Also serves as the key of `Details`: a change of account mounts it afresh, so one user's rows
  // are never kept for another. Without a user the details are left out.
  const userId = useAppState(({ loginReducer }) => loginReducer.uid);
  useEffect(() => {
    // One action both clears the waiting summary and marks this one as open, so the store never
    // holds only half of the change.
    dispatch(setV3Import({ pendingSummary: null, summaryOpen: true }));
    // Only the open mark is taken back on leaving. `void` is there because an effect's cleanup
    // shouldn't return a value.
    return () => void dispatch(setV3Import({ summaryOpen: false }));
  }, [dispatch]);
  const text = (name: string) => t(`components.v3Import.${name}`);

  return (
    <HeaderShadowScrollView contentClassName={styles.page}>
      <CustomText as="p">{text('summaryText')}</CustomText>
      {summary && (
        <dl className={styles.counts}>
          {COUNTS.map(
            ([label, field]) =>
              summary[field] > 0 && (
                <div key={field}>
                  <dt>{text(label)}</dt>
                  <dd>{formatLocaleNumber(summary[field])}</dd>
                </div>
              ),
          )}
        </dl>
      )}
      {userId && <Details key={userId} userId={userId} />}
      <Button mode="outlined" onPress={() => navigation.navigate('Contact', { arrowOnlyBack: true })}>
        {text('contact')}
      </Button>
    </HeaderShadowScrollView>
  );
}

function Details({ userId }: { userId: string }) {
  const { t } = useTranslation();
  // The initial null stands for "not loaded yet", which keeps it apart from an empty list of
  // details.
  const { data: details, error } = useReloadableQuery<V3ImportDetail[] | null>(
    () => fetchV3ImportDetails(userId),
    null,
    [userId],
    {
      maxAge: 0,
      // A network failure still shows the error text below, but only other errors are recorded.
      onError: (error) => {
        if (!isNetworkFailure(error)) recordErrorOnce(error);
      },
    },
  );
  // Comes before the test for data: after a failed first load there are no details, and the
  // spinner would otherwise never go away.
  if (error) return <CustomText as="p">{t('components.v3Import.detailsError')}</CustomText>;
  if (!details) return <Spinner size={32} />;
  // The two filters are exact opposites, so a row with an unfamiliar reason lands in the pending
  // group and no row is lost or shown twice. If the list is empty, both groups render nothing.
  return (
    <>
      <Group title="excludedHeading" rows={details.filter(({ reason }) => reason === 'excluded')} />
      <Group title="pendingHeading" rows={details.filter(({ reason }) => reason !== 'excluded')} />
    </>
  );
}

function Group({ title, rows }: { title: string; rows: V3ImportDetail[] }) {
  const { t } = useTranslation();
  // Without this, a heading would stand above an empty list.
  if (!rows.length) return null;
  return (
    <section>
      <CustomText as="h2" variant="section">
        {t(`components.v3Import.${title}`)}
      </CustomText>
      <ul className={styles.rows}>
        {rows.map(({ displayName, source, targetName, quantity }, index) => (
          <li
            key={index}
            aria-label={t(`components.v3Import.${targetName ? 'rowA11y' : 'rowNoTargetA11y'}`, {
              name: displayName,
              target: targetName,
              qty: formatLocaleNumber(quantity),
            })}
          >
            <div>
              <CustomText as="div" numberOfLines={2}>
                {displayName}
              </CustomText>
              {targetName && (
                <CustomText as="div" variant="bodySmall" className={styles.target}>
                  <MaterialDesignIcons
                    name={source === 'wishlist' ? 'star-outline' : 'format-list-bulleted'}
                    size={14}
                  />
                  {targetName}
                </CustomText>
              )}
            </div>
            <span dir="ltr">×{formatLocaleNumber(quantity)}</span>
          </li>
        ))}
      </ul>
    </section>
  );
}
