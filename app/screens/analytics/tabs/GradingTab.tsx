/*
 * Lists raw cards that gain from grading, for a grade and a cost that the user picks. GradingTab
 * owns both choices, starts them from the stored preferences and writes each change back. The cost
 * is converted to US dollars once and passed down, both to CostRow, which shows it and opens the
 * dialog, and to Candidates, which works out the result. A null dollar cost has two meanings, no
 * cost or no rate, and CostRow tells them apart by looking at the cost itself.
 */
import { useMemo, useState } from 'react';
import { ChipRow } from '@app/components/analytics/controls';
import { AnalyticsItemRow, analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { GRADED_SOURCE_NAME, tierLabel } from '@app/components/cards/gradeLabels';
import { CardRows } from '@app/components/market/Movers';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { useOpenings } from '@app/components/ui/Modal/useOpenings';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { GRADE_TARGETS, type GradeTarget } from '@app/lib/analytics/grading';
import { candidateTexts } from '@app/lib/analytics/candidateTexts';
import { gradingCandidates, type GradingCandidateResult } from '@app/lib/analytics/gradingCandidates';
import {
  readGradeTarget,
  readGradingCost,
  writeGradeTarget,
  writeGradingCost,
  type GradingCost,
} from '@app/lib/analytics/preferences';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { toUsd, useFxVersion, type DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { amountText } from '@app/lib/prices/money';
import { Later } from '../FetchedTab';
import { useItemRows } from '../sections/useItemRows';
import { GradingCostDialog } from './GradingCostDialog';
import styles from './tabs.module.css';

type Props = Pick<AnalyticsTabProps, 'rows' | 'currency' | 'openList' | 'openCard'>;

const SHOWN = 10;

/** Which raw cards would be worth more in a slab. */
export default function GradingTab(props: Props) {
  const { currency } = props;
  const { t } = useTranslation();
  const fxVersion = useFxVersion();
  // The reader is passed without being called, so React runs it on the first render and not again.
  // The same goes for the cost below.
  const [target, setTarget] = useState(readGradeTarget);
  const [cost, setCost] = useState(readGradingCost);
  // The conversion depends on exchange rates that aren't among its arguments. The version is
  // listed as a dependency to convert again when the rates change, and the void line makes it
  // count as used inside the callback.
  const costUsd = useMemo(() => {
    void fxVersion;
    return cost && toUsd(cost.amount, cost.currency);
  }, [cost, fxVersion]);

  function choose(next: GradeTarget) {
    setTarget(next);
    writeGradeTarget(next);
  }
  // Null means that the cost was cleared, and it is stored like any other value.
  function keep(next: GradingCost | null) {
    setCost(next);
    writeGradingCost(next);
  }

  return (
    <div className={analyticsStyles.tab}>
      <div className={analyticsStyles.bleed}>
        <ChipRow
          testID="grade-target-chips"
          a11yLabel={t('screens:portfolioAnalytics.grading.targetA11y')}
          options={GRADE_TARGETS.map((value) => ({ value, label: tierLabel(t, value) }))}
          value={target}
          onChange={choose}
        />
      </div>
      <CostRow cost={cost} costUsd={costUsd} currency={currency} onChange={keep} />
      <Later>
        <Candidates {...props} target={target} costUsd={costUsd} />
      </Later>
    </div>
  );
}

interface CandidatesProps extends Props {
  target: GradeTarget;
  costUsd: number | null;
}

function Candidates({ rows, target, costUsd, currency, openList, openCard }: CandidatesProps) {
  const { t } = useTranslation();
  // A cost whose currency has no rate arrives here as null, just like no cost, and the sentence
  // above the cards then uses the 'count' text instead of 'countNet'.
  const result = useMemo(() => gradingCandidates(rows, target, costUsd), [rows, target, costUsd]);
  const { candidates } = result;
  // With 11 candidates, ten are shown and the see-all action appears; with exactly ten it doesn't.
  // The sentence still gives the full number.
  const shown = candidates.slice(0, SHOWN);
  const itemRow = useItemRows(rows, shown, openCard);
  const grade = tierLabel(t, target);
  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.list.gradeCandidates')}
      note={t('screens:portfolioAnalytics.grading.note', { source: GRADED_SOURCE_NAME })}
      actionLabel={t('components.analytics.seeAll')}
      onAction={candidates.length > SHOWN ? () => openList({ kind: 'gradeCandidates', target }) : undefined}
    >
      {candidates.length === 0 ? (
        <CustomText as="p" className={analyticsStyles.caption}>
          {t(`screens:portfolioAnalytics.grading.empty.${whyNone(result)}`, { target: grade })}
        </CustomText>
      ) : (
        <>
          <CustomText as="p" className={analyticsStyles.line}>
            {t(`screens:portfolioAnalytics.grading.${costUsd === null ? 'count' : 'countNet'}`, {
              count: candidates.length,
              target: grade,
            })}
          </CustomText>
          <CardRows>
            {shown.map((candidate) => (
              <AnalyticsItemRow
                key={candidate.key}
                {...itemRow(candidate.itemId, shown)}
                {...candidateTexts(t, candidate, grade, currency)}
              />
            ))}
          </CardRows>
        </>
      )}
    </SectionCard>
  );
}

/**
 * Meant for a result without candidates. The checks go from the widest reason to the narrowest:
 * withTier 0 gives 'noTier', withTier 5 with aboveRaw 0 gives 'noneAbove', and withTier 5 with
 * aboveRaw 2 leaves the cost as the reason.
 */
const whyNone = ({ withTier, aboveRaw }: GradingCandidateResult) =>
  withTier === 0 ? 'noTier' : aboveRaw === 0 ? 'noneAbove' : 'noneAboveCost';

interface CostRowProps {
  cost: GradingCost | null;
  /** Null without a cost, and without a rate for its currency. */
  costUsd: number | null;
  currency: DisplayCurrency;
  onChange: (cost: GradingCost | null) => void;
}

/** The price of grading one card. A tap changes it. */
function CostRow({ cost, costUsd, currency, onChange }: CostRowProps) {
  const { t } = useTranslation();
  const { opening, visible, open, close } = useOpenings();
  const label = t('screens:portfolioAnalytics.grading.cost.label');
  // A cost without a rate is told apart from no cost, so the user can see that the entry still
  // exists. If the converted price can't be formatted, a general text says that a cost is set.
  const text = !cost
    ? t('screens:portfolioAnalytics.grading.cost.notSet')
    : costUsd === null
      ? t('screens:portfolioAnalytics.grading.cost.needsRate')
      : (formatConvertedPrice(costUsd, currency) ?? t('screens:portfolioAnalytics.grading.cost.set'));
  // Without a currency code the row is disabled and no dialog is rendered, since a typed amount
  // would have no currency to be stored with.
  const { code } = currency;

  // Saving and clearing both end here, so each closes the dialog before passing the new cost on.
  // Dismissing just closes it.
  function take(next: GradingCost | null) {
    close();
    onChange(next);
  }

  // The key gives each opening a fresh dialog. The field is filled in only if the stored cost is
  // in the display currency: a cost of 20 EUR opens as an empty field while USD is shown, yet it
  // can still be cleared.
  return (
    <>
      <Pressable
        testID="grading-cost-row"
        accessibilityLabel={`${label}, ${text}`}
        disabled={!code}
        className={styles.costRow}
        onPress={open}
      >
        <CustomText className={styles.costLabel}>{label}</CustomText>
        <CustomText tabular numberOfLines={1} className={styles.cost}>
          {text}
        </CustomText>
        <MaterialDesignIcons name="chevron-right" size={20} />
      </Pressable>
      {code && (
        <GradingCostDialog
          key={opening}
          visible={visible}
          currencyCode={code}
          initial={cost?.currency === code ? amountText(cost.amount) : ''}
          canClear={cost !== null}
          onDismiss={close}
          onSave={(amount) => take({ amount, currency: code })}
          onClear={() => take(null)}
        />
      )}
    </>
  );
}
