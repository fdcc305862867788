import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Pokedex.module.css';

interface Props {
  /** The active search. The page names it, since it may be an old one that the user has forgotten. */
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
