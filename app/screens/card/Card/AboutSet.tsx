/*
 * Shows a card's set as a pressable block: symbol, region flag and name, with the card's number
 * and the release month below. Values from the loaded set win over the copies on the item, so the
 * block can be drawn before the set arrives. Pressing it opens the set if the item has a set id.
 */
import { useNavigation } from '@react-navigation/core';
import { CachedImage } from '@app/components/ui/CachedImage';
import { Pressable } from '@app/components/ui/Pressable';
import { RegionFlag } from '@app/components/catalog/RegionSelector/RegionFlag';
import { CustomText } from '@app/components/ui/Text';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogItem, CatalogSet } from '@app/lib/catalog/queries';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { formatSetReleaseMonthYear, getSetReleaseMonth } from '@app/lib/catalog/browsing/setDates';
import { useTranslation } from '@app/lib/i18n';
import styles from './About.module.css';

// prettier-ignore
const MONTHS = [
  'january', 'february', 'march', 'april', 'may', 'june', 'july', 'august', 'september', 'october', 'november',
  'december',
] as const;

/** Languages in which dates run from the year to the day. */
const YEAR_FIRST = ['ja', 'ko', 'zh', 'zh-TW', 'hu'];

/** The set that the card came in, with its number there, and when that was. */
export function AboutSet({ item, set }: { item: CatalogItem; set: CatalogSet | null }) {
  const { t, currentLanguage } = useTranslation();
  const navigation = useNavigation();
  // `??` passes over null and undefined only, so an empty name on the set is kept as it is.
  const name = set?.name ?? item.setName ?? '';
  const symbol = resolveStoredImageUrl(set?.symbol);
  const dated = {
    name,
    releaseDate: set?.releaseDate ?? item.setReleaseDate,
    setType: set?.setType ?? item.setType ?? '',
  };
  // Falsy when no month can be given, in which case the date is left out below.
  const release = getSetReleaseMonth(dated);
  // Months count from 1 and `MONTHS` from 0, so month 3 takes index 2, 'march', and the line reads
  // like "March 1999". The languages in `YEAR_FIRST` get their order from the formatter instead.
  const month = YEAR_FIRST.includes(currentLanguage)
    ? formatSetReleaseMonthYear(dated, currentLanguage)
    : release && `${t(`screens:card.months.${MONTHS[release.month - 1]!}`)} ${release.year}`;
  // Missing parts leave no stray dot: "4/102" and "March 1999" give "4/102 · March 1999", the
  // month alone gives "March 1999", and neither gives an empty string, which hides the line.
  const details = [item.number, month].filter(Boolean).join(' · ');
  return (
    <Pressable
      accessibilityLabel={t('screens:card.viewSetA11y', { set: name })}
      onPress={() => item.setId !== null && navigation.navigate('Set', { setId: String(item.setId) })}
      className={styles.set}
    >
      <span className={styles.setName}>
        {symbol && <CachedImage uri={symbol} width={20} height={20} />}
        {item.categoryId !== 3 && <RegionFlag region={CATEGORY_REGION[item.categoryId]} size={18} />}
        <CustomText dir="auto" numberOfLines={1}>
          {name}
        </CustomText>
      </span>
      {details && <CustomText className={styles.setDetails}>{details}</CustomText>}
    </Pressable>
  );
}
