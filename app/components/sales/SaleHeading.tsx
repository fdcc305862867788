/*
 * Heads a sale sheet with its title and, as far as they can be looked up, the names of the item
 * and of the list. A line whose lookup yields nothing is left out, so the title can stand alone.
 */
import { sheetStyles } from '@app/components/entry/sheetPieces';
import { CustomText } from '@app/components/ui/Text';
import { useItem } from '@app/lib/catalog/hooks';
import { useTranslation } from '@app/lib/i18n';
import { useListMeta } from '@app/lib/userData/hooks';
import styles from './sales.module.css';

interface Props {
  title: string;
  itemId: string;
  /** The list that the copies are in, or were sold from. */
  listId: string | null;
}

export function SaleHeading({ title, itemId, listId }: Props) {
  const { t } = useTranslation();
  const { item } = useItem(itemId);
  // Called for a null id as well, since hooks have to run in the same order on every render.
  const list = useListMeta(listId);
  return (
    <div>
      <CustomText as="h2" numberOfLines={1} className={sheetStyles.title}>
        {title}
      </CustomText>
      {item && (
        <CustomText as="p" variant="bodySmall" numberOfLines={1} className={styles.subtle}>
          {item.name}
        </CustomText>
      )}
      {list && (
        <CustomText as="p" variant="bodySmall" numberOfLines={1} className={styles.subtle}>
          {`${t('common.list')} · ${list.name}`}
        </CustomText>
      )}
    </div>
  );
}
