/*
 * Fills the empty result list with an icon, a title and, while adding, a line of advice. A running
 * search draws nothing, so the message for no results doesn't flash up before the search has
 * ended. When adding finds nothing, a button offers the next region; the switch itself is left to
 * the caller.
 */
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import type { Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import styles from './MatchPicker.module.css';

interface Props {
  isAdding: boolean;
  state: 'blank' | 'searching' | 'nothing';
  nextRegion: Region;
  onSearchThere: () => void;
}

/** Stands in place of the results while nothing is typed or found. */
export function EmptyResults({ isAdding, state, nextRegion, onSearchThere }: Props) {
  const { t } = useTranslation();
  if (state === 'searching') return null;
  // After the return above only 'blank' and 'nothing' remain, so a false value here means that a
  // search ended without results.
  const isBlank = state === 'blank';
  const text = (key: string) => t(`screens:scanner.addCards.${key}`);
  // While matching, the title repeats the placeholder of the search field, and no further text
  // follows it.
  const blankTitle = isAdding ? text('emptyTitle') : t('screens:centering.match.searchPlaceholder');
  return (
    <div className={styles.empty}>
      <MaterialDesignIcons
        name={isBlank ? 'card-search-outline' : 'magnify-close'}
        size={48}
        color="var(--placeholder)"
      />
      <CustomText as="h3" variant="section">
        {isBlank ? blankTitle : t('screens:centering.match.noResults')}
      </CustomText>
      {isAdding && <CustomText as="p">{text(isBlank ? 'emptyBody' : 'noResultsBody')}</CustomText>}
      {isAdding && !isBlank && (
        <Button mode="outlined" icon="earth" onPress={onSearchThere}>
          {t('screens:scanner.addCards.searchRegion', { region: t(regionLabelKey(nextRegion)) })}
        </Button>
      )}
    </div>
  );
}
