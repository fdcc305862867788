/*
 * Draws three pages of the first run from the feature tables: two share a grouped layout, and the
 * third is a flat list of what is still to come. The pages draw no button themselves; they hand
 * its label and action to the pager with useStepAction. The way out goes through useLeaveOnce, so
 * that a double tap moves on once. Both grouped pages lead to the flat one, which chooses between
 * the notification question, the download page and the end of the run. Text keys are put together
 * from page, group and feature, so tables and translations have to agree.
 */
import { widgetHost } from '@platform/widgetHost';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { continueAfterComingSoon } from '@app/onboarding/finishStep';
import { getNotificationAskable } from '@app/lib/onboarding/notificationAsk';
import {
  OnboardingDisc,
  StepPage,
  useLeaveOnce,
  useOnboardingFlow,
  useStepAction,
} from '@app/onboarding/steps';
import { store } from '@app/store/handle';
import { HandOfCards, OpenedPack } from './drawings';
import styles from './features.module.css';
import { COMING_SOON, ICONS, WELCOME, WHATS_NEW, type Feature, type FeatureGroup } from './featureTables';

interface FeatureListProps {
  /** The page's name, which is also the key of its texts. */
  page: 'welcome' | 'whatsNew';
  title: string;
  subtitle: string;
  groups: readonly FeatureGroup[];
  /**
   * Stands below the last group; when it is missing or empty, nothing is drawn for it.
   */
  note?: string;
}

function FeatureListStep({ page, title, subtitle, groups, note }: FeatureListProps) {
  const { t } = useTranslation();
  const flow = useOnboardingFlow();
  // On a page that stands alone flow is null, and the call does nothing. Inside the pager, a press
  // during a slide is queued there until the slide has ended.
  const goOn = useLeaveOnce(() => flow?.push('OnboardingComingSoon'));
  useStepAction({ label: t(`screens:onboarding.${page}.continue`), onPress: goOn });
  return (
    <StepPage dense hero={<HandOfCards />} title={title} subtitle={subtitle}>
      <div className={styles.groups}>
        {groups.map(({ id, entries }) => (
          <section key={id}>
            <CustomText as="h2" className={styles.group}>
              {t(`screens:onboarding.${page}.groups.${id}`)}
            </CustomText>
            <Features page={page} entries={entries} />
          </section>
        ))}
        {note && (
          <CustomText as="p" variant="bodyMedium" className={styles.note}>
            <MaterialDesignIcons name="information-outline" size={20} />
            {note}
          </CustomText>
        )}
      </div>
    </StepPage>
  );
}

/**
 * The page is a plain string here because 'comingSoon' uses this list too, without being one of
 * the grouped pages.
 */
function Features({ page, entries }: { page: string; entries: readonly Feature[] }) {
  const { t } = useTranslation();
  // Home widgets are offered just where a host for them exists. Without one, the 'value' group of
  // the welcome page shows four of its five entries, in the same order.
  const offered = entries.filter((feature) => feature !== 'homeWidgets' || widgetHost.isThere);
  return (
    <ul className={styles.entries}>
      {offered.map((feature) => (
        <li key={feature} className={styles.entry}>
          <OnboardingDisc>
            <MaterialDesignIcons name={ICONS[feature]} />
          </OnboardingDisc>
          <CustomText>{t(`screens:onboarding.${page}.entries.${feature}`)}</CustomText>
        </li>
      ))}
    </ul>
  );
}

export function OnboardingWelcome() {
  const { t } = useTranslation();
  return (
    <FeatureListStep
      page="welcome"
      title={t('screens:onboarding.welcome.title')}
      subtitle={t('screens:onboarding.welcome.subtitle')}
      groups={WELCOME}
    />
  );
}

/** For those who knew an earlier version. */
export function OnboardingWhatsNew() {
  const { t } = useTranslation();
  return (
    <FeatureListStep
      page="whatsNew"
      title={t('screens:onboarding.whatsNew.titleUpgrader')}
      subtitle={t('screens:onboarding.whatsNew.subtitleUpgrader')}
      groups={WHATS_NEW}
      note={t('screens:onboarding.whatsNew.followsNote')}
    />
  );
}

export function OnboardingComingSoon() {
  const { t } = useTranslation();
  const flow = useOnboardingFlow();
  const goOn = useLeaveOnce(() => {
    // Both ways on need a pager to push to, so a page that stands alone stops here.
    if (!flow) return;
    // Asked at the press and not while rendering, as the answer may have changed since. Null
    // counts as askable, just as it keeps the notifications page among the steps; a plain false
    // skips the question. Then the run ends here if all categories are ready, and otherwise goes
    // on to the download page.
    if (getNotificationAskable() !== false) flow.push('OnboardingNotifications');
    else
      continueAfterComingSoon({
        flow,
        dispatch: store.dispatch,
        store,
        languageStepShown: flow.languageStepShown,
      });
  });
  useStepAction({ label: t('screens:onboarding.comingSoon.continue'), onPress: goOn });
  return (
    <StepPage
      hero={<OpenedPack />}
      title={t('screens:onboarding.comingSoon.title')}
      subtitle={t('screens:onboarding.comingSoon.subtitle')}
    >
      <Features page="comingSoon" entries={COMING_SOON} />
    </StepPage>
  );
}
