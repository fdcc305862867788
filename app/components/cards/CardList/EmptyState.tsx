import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './CardsFlatList.module.css';

interface Props {
  /** For a list that holds nothing at all. */
  text?: string;
  /** A filter or a search is active, and is named as the reason for the empty list. */
  narrowed: boolean;
  onClearFilters?: () => void;
}

export function EmptyState({ text, narrowed, onClearFilters }: Props) {
  const { t } = useTranslation();
  return (
    <div className={styles.empty}>
      <MaterialDesignIcons name={narrowed ? 'filter-off-outline' : 'cards-outline'} size={48} />
      <CustomText as="p">
        {narrowed
          ? t('components.cardsFlatlist.emptyFiltered')
          : (text ?? t('components.cardsFlatlist.emptyList'))}
      </CustomText>
      {onClearFilters && (
        <Button mode="text" onPress={onClearFilters}>
          {t('components.cardsFlatlist.clearFilters')}
        </Button>
      )}
    </div>
  );
}
