/*
 * Shows a line of community labels for a card. The category's index, the card's id, the set name
 * and the current time go into `cardLabels`, whose labels are translated and joined.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { cardLabels, labelText, useCommunityIndex } from '@app/lib/community';
import { useTranslation } from '@app/lib/i18n';
import { useNow } from '@app/lib/market/hooks';
import styles from './Card.module.css';

interface Props {
  item: CatalogItem;
  setName: string | null;
}

/** How much other collectors like the card, where that is worth a word. */
export function CardCommunityLabel({ item, setName }: Props) {
  const { t } = useTranslation();
  const { index } = useCommunityIndex(item.categoryId);
  const now = useNow();
  // Two labels become one text with " · " between them; no labels give an empty string, and then
  // nothing is rendered.
  const text = cardLabels(index, item.id, setName, now)
    .map((label) => labelText(t, label))
    .join(' · ');
  if (!text) return null;
  return (
    <CustomText as="p" className={styles.community}>
      <MaterialDesignIcons name="account-group" size={16} className={styles.communityIcon} />
      {text}
    </CustomText>
  );
}
