/*
 * Shows the chosen cards as a row of pictures that can be pressed. The profile supplies just ids
 * and variants; names and images are looked up in the catalog by id.
 */
import { useMemo } from 'react';
import { CachedImage } from '@app/components/ui/CachedImage';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import { useTranslation } from '@app/lib/i18n';
import type { ShowcaseItem } from '@app/services/social';
import styles from './Profile.module.css';

interface Props {
  showcase: readonly ShowcaseItem[];
  onPressCard: (itemId: number) => void;
}

/** The cards that the collector is proud of, in the order that they chose. */
export function ShowcaseRow({ showcase, onPressCard }: Props) {
  const { t } = useTranslation();
  // The memo keeps the array of ids the same until showcase changes, so useItems does not get a
  // new question on every render.
  const { rows } = useItems(useMemo(() => showcase.map(({ itemId }) => itemId), [showcase]));
  // Comes after the hooks, which React needs to run in the same order on each render.
  if (showcase.length === 0) return null;
  return (
    <section>
      <CustomText as="h3" className={styles.title}>
        {t('screens:profile.showcase')}
      </CustomText>
      <div className={styles.showcase}>
        {showcase.map(({ itemId, variant }, place) => {
          // The rows are keyed by strings, hence the conversion. Until an item is found, the card
          // is labelled by its place, counted from 1, and can still be pressed.
          const item = rows.get(String(itemId));
          const picture = imageUrl(item, 'thumb');
          return (
            <Pressable
              key={`${itemId}-${variant ?? ''}`}
              accessibilityLabel={item?.name ?? t('screens:ownProfile.showcaseSlot', { n: place + 1 })}
              className={styles.showcased}
              onPress={() => onPressCard(itemId)}
            >
              {picture && <CachedImage uri={picture} fit="cover" />}
            </Pressable>
          );
        })}
      </div>
    </section>
  );
}
