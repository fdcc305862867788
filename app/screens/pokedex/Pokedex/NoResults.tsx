import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Pokedex.module.css';

export function NoResults({ isFiltered, onClear }: { isFiltered: boolean; onClear: () => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.empty}>
      <CustomText as="p">
        {t(isFiltered ? 'screens:pokedex.noFilterResults' : 'screens:pokedex.noResults')}
      </CustomText>
      {isFiltered && <Button onPress={onClear}>{t('screens:pokedex.clearFilters')}</Button>}
    </div>
  );
}
