/*
 * Holds back its children until their category is ready, and meanwhile asks the queue to put that
 * category first. Progress then takes the children's place and turns the category's phase into a
 * failure with a retry button, a waiting text or a percentage. Once readiness turns true, the same
 * component returns the children with no further step.
 */
import { useEffect, type CSSProperties, type ReactNode } from 'react';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { prioritizeCategory, retryCategory } from '@app/lib/catalog/bootstrap/queue';
import { useCategoryPercent, useCategoryPhase, useCategoryReady } from '@app/lib/catalog/hooks';
import { CATEGORY_REGION, type CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import styles from './CategoryDownloadGate.module.css';

interface Props {
  categoryId: CategoryId;
  children: ReactNode;
  /** For the panel that stands in for the content. */
  style?: CSSProperties;
}

/** Shows its content once the category is installed; until then how far that is, with the category first in line. */
export function CategoryDownloadGate({ categoryId, children, style }: Props) {
  const ready = useCategoryReady(categoryId);
  useEffect(() => {
    // Runs after the first render and again when the category or its readiness changes, so a gate
    // that moves to another missing category puts that one forward too.
    if (!ready) prioritizeCategory(categoryId);
  }, [categoryId, ready]);

  if (ready) return children;
  return (
    <div className={styles.panel} style={style} aria-live="polite">
      <Progress categoryId={categoryId} />
    </div>
  );
}

export default CategoryDownloadGate;

/**
 * Reads phase and percent apart from the gate, so that each step of a download renders this text
 * again and not the content.
 */
function Progress({ categoryId }: Pick<Props, 'categoryId'>) {
  const { t } = useTranslation();
  const phase = useCategoryPhase(categoryId);
  const percent = useCategoryPercent(categoryId);
  const region = t(`screens:download.region.${CATEGORY_REGION[categoryId]}`);

  if (phase === 'error')
    return (
      <>
        <CustomText as="p" variant="bodyLarge">
          {t('components.categoryDownloadGate.failed', { region })}
        </CustomText>
        <Button mode="contained" onPress={() => retryCategory(categoryId)}>
          {t('components.categoryDownloadGate.retry')}
        </Button>
      </>
    );
  // Whatever is neither an error, queued nor idle counts as downloading and shows its percentage.
  const waits = phase === 'queued' || phase === 'idle';
  return (
    <CustomText as="p" variant="bodyLarge" tabular>
      {waits
        ? t('components.categoryDownloadGate.waiting', { region })
        : t('components.categoryDownloadGate.downloading', { region, percent })}
    </CustomText>
  );
}
