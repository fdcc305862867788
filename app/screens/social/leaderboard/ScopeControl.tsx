/*
 * Shows the leaderboard's scopes as tabs and translates between a scope's key and the index that
 * the segmented control works with. The selection itself belongs to the parent.
 */
import { SegmentedControl } from '@app/components/ui/Segments';
import { useTranslation } from '@app/lib/i18n';
import { SCOPE_BOARDS, type LeaderboardScope } from '@app/services/social';

/**
 * The order of the table's keys is the order of the tabs. Segments, selected index and callback
 * all read this one array, so an index always leads back to the key that is drawn there.
 */
const SCOPES = Object.keys(SCOPE_BOARDS) as LeaderboardScope[];

interface Props {
  scope: LeaderboardScope;
  onChange: (scope: LeaderboardScope) => void;
}

/** Among whom the user compares themselves: everybody, or those whom they follow. */
export function ScopeControl({ scope, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <SegmentedControl
      role="tab"
      widths="fill"
      fill="var(--primary-fill)"
      onFill="var(--on-primary)"
      accessibilityLabel={t('screens:leaderboard.scope')}
      segments={SCOPES.map((key) => {
        const label = t(`screens:leaderboard.${key}`);
        return { key, label, accessibilityLabel: label };
      })}
      selectedIndex={SCOPES.indexOf(scope)}
      onSelect={(index) => onChange(SCOPES[index]!)}
    />
  );
}
