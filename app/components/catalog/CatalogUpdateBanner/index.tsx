/*
 * Shows a status line while a category that is already installed runs through a busy phase again.
 * Readiness and phase come from two separate hooks, and both must agree before anything is drawn.
 */
import { memo } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useCategoryPhase, useCategoryReady } from '@app/lib/catalog/hooks';
import { CATEGORY_REGION, type CategoryId } from '@app/lib/catalog/regions';
import { isBusyPhase } from '@app/lib/catalog/bootstrap/useCatalogAutoRetry';
import { useTranslation } from '@app/lib/i18n';
import styles from './CatalogUpdateBanner.module.css';

/** Tells that an installed category is being installed again, while its old cards stay in use. */
function CatalogUpdateBanner({ categoryId }: { categoryId: CategoryId }) {
  const { t } = useTranslation();
  const ready = useCategoryReady(categoryId);
  const phase = useCategoryPhase(categoryId);
  // A first install has a busy phase but isn't ready, so it shows nothing here. A ready category
  // whose phase isn't busy shows nothing either.
  if (!ready || !isBusyPhase(phase)) return null;
  const region = t(`screens:download.region.${CATEGORY_REGION[categoryId]}`);
  return (
    <div className={styles.banner} role="status">
      <MaterialDesignIcons name="cloud-sync-outline" size={18} />
      <CustomText variant="bodySmall" numberOfLines={2} className={styles.text}>
        {t('components.catalogUpdateBanner.message', { region })}
      </CustomText>
    </div>
  );
}

/**
 * With memo, a parent's new render passes the banner by while categoryId stays the same.
 */
export default memo(CatalogUpdateBanner);
