import type { ListHeaderProps } from '@app/components/cards/CardList';
import { CachedImage } from '@app/components/ui/CachedImage';
import { CollectionStats, CopyRarities } from '@app/components/lists/CollectionStats';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { resolveStoredImageUrl } from '@app/lib/storedImage';
import type { IndexedList } from '@app/lib/userData/hooks';
import styles from './CollectionList.module.css';
import { useSteadyValues } from './useSteadyValues';

/** A list's cover with its totals. A tap tells what the value takes in. */
export function CollectionListHeader({ list, filter, setFilter }: ListHeaderProps & { list: IndexedList }) {
  const { t } = useTranslation();
  const cover = resolveStoredImageUrl(list.image);
  const stats = { ...useSteadyValues(list.id), counts: list.counts };
  const explanation = t('components.listHeader.variantValuesIncluded');
  return (
    <>
      <Pressable aria-description={explanation} className={styles.totals} onPress={() => notify(explanation)}>
        {cover && <CachedImage uri={cover} fit="cover" className={styles.cover} />}
        <CollectionStats {...stats} id={list.id} overlay={cover !== null} />
      </Pressable>
      <CopyRarities {...stats} filter={filter} setFilter={setFilter} layoutKey={`list:${list.id}`} />
    </>
  );
}
