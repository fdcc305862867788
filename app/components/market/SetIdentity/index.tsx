/*
 * Shows a set's logo, name and a line of region and release date as the heading above figures.
 * Without a set it draws either a skeleton or an empty box, and all three forms share the outer
 * identity class. A set that is present wins over the loading flag.
 */
import { memo } from 'react';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { formatSetReleaseMonthYear } from '@app/lib/catalog/browsing/setDates';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import styles from './SetIdentity.module.css';

interface Props {
  set: CatalogSet | null;
  /**
   * Read only while set is null: true draws the skeleton, false leaves the empty box.
   */
  loading?: boolean;
  regionName: string;
}

/** Which set a screen of figures is about. */
export const SetIdentity = memo(function SetIdentity({ set, loading = false, regionName }: Props) {
  const { currentLanguage } = useTranslation();
  if (!set)
    return loading ? (
      <SkeletonGroup className={styles.identity}>
        <SkeletonBar width={112} height={56} radius={SKELETON_RADIUS.card} />
        <div className={styles.texts}>
          <SkeletonLine className={styles.name} width="70%" />
          <SkeletonLine className={styles.meta} width="45%" />
        </div>
      </SkeletonGroup>
    ) : (
      <div className={styles.identity} />
    );
  // A falsy result leaves out the logo's whole box, so the texts stand alone.
  const logo = resolveStoredImageUrl(set.logo);
  // Empty parts are dropped before joining, so a set without a formatted date reads "Japan" and
  // not "Japan · ".
  const meta = [regionName, formatSetReleaseMonthYear(set, currentLanguage)].filter(Boolean).join(' · ');
  return (
    <div className={styles.identity}>
      {logo && (
        <div aria-hidden className={styles.logo}>
          <CachedImage uri={logo} />
        </div>
      )}
      <div className={styles.texts}>
        <CustomText as="h2" numberOfLines={2} className={styles.name}>
          {set.name}
        </CustomText>
        <CustomText as="p" numberOfLines={1} className={styles.meta}>
          {meta}
        </CustomText>
      </div>
    </div>
  );
});
