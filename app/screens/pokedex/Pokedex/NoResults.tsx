import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Pokedex.module.css';

interface Props {
  /** A search from long ago still counts when a chip of a species adds its filter, so the page names it. */
  query: string;
  isFiltered: boolean;
  onClear: () => void;
}

export function NoResults({ query, isFiltered, onClear }: Props) {
  const { t } = useTranslation();
  const reason = isFiltered ? 'noFilterResults' : 'noResults';
  return (
    <div className={styles.empty}>
      <CustomText as="p">
        {query ? t(`screens:pokedex.${reason}For`, { query }) : t(`screens:pokedex.${reason}`)}
      </CustomText>
      {isFiltered && <Button onPress={onClear}>{t('screens:pokedex.clearFilters')}</Button>}
    </div>
  );
}
