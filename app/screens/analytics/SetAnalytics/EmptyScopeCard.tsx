import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { Button } from '@app/components/ui/Button';
import { useTranslation } from '@app/lib/i18n';
import type { SetAnalyticsTabProps } from './types';
import styles from './SetAnalytics.module.css';

/** For users who own nothing of the set: leads to the tabs that are of use to them all the same. */
export function EmptyScopeCard({ showTab }: Pick<SetAnalyticsTabProps, 'showTab'>) {
  const { t } = useTranslation();
  return (
    <div className={analyticsStyles.tab}>
      <SectionCard title={t('screens:setAnalytics.empty.title')}>
        <div className={styles.invitations}>
          <Button compact icon="chart-line" testID="empty-to-market" onPress={() => showTab('market')}>
            {t('screens:setAnalytics.empty.market')}
          </Button>
          <Button
            compact
            icon="progress-check"
            testID="empty-to-completion"
            onPress={() => showTab('completion')}
          >
            {t('screens:setAnalytics.empty.completion')}
          </Button>
        </div>
      </SectionCard>
    </div>
  );
}
