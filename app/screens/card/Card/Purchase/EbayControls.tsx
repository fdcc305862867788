/*
 * Builds the pills that set where and for what eBay is searched, and the wording of the eBay row.
 * The choices live in the shared eBay hooks, not in props or local state: a press writes through a
 * setter here, and the purchase section reads the same hooks to build its link. The label helpers
 * take the translate function as an argument, so they can be called outside a component.
 */
import { EbayPill } from '@app/components/catalog/PrintingMenu';
import { SelectMenu } from '@app/components/ui/SelectMenu';
import { useTranslation, type Translate } from '@app/lib/i18n';
import {
  ebaySiteName,
  useEbayGrade,
  useEbayListing,
  useEbaySite,
  type EbayListing,
} from '@app/lib/marketplaces/ebay';
import { EBAY_GRADES, type EbayGrade } from '@app/lib/marketplaces/ebayTerms';
import styles from './Purchase.module.css';

/**
 * `long` matters only for 'any', which has a short text for the pill and a longer one for
 * sentences that are read aloud.
 */
export function ebayGradeLabel(t: Translate, grade: EbayGrade, long = false): string {
  if (grade === 'any') return t(`components.purchaseContainer.grade.${long ? 'anyGrade' : 'any'}`);
  // Counts on a three-character prefix in every remaining value: 'psa10' loses 'psa' and becomes
  // "PSA 10".
  return grade === 'ungraded' ? t('components.grading.series.ungraded') : `PSA ${grade.slice(3)}`;
}

/**
 * The listing is part of the translation key: 'sold' leads to `soldListings`, so a further kind of
 * listing needs a text under such a key.
 */
const listingsText = (t: Translate, listing: EbayListing) =>
  t(`components.purchaseContainer.${listing}Listings`);

/** The label of the eBay row for screen readers. Sealed products have no grade. */
export const ebayRowLabel = (t: Translate, listing: EbayListing, grade: EbayGrade | null): string => {
  const listings = listingsText(t, listing);
  return grade === null
    ? t('components.purchaseContainer.ebayRowA11y', { listings })
    : t('components.purchaseContainer.ebayRowA11yGrade', { listings, grade: ebayGradeLabel(t, grade, true) });
};

/** Where and for what eBay is searched. What is chosen here holds for every card. */
export function EbayControls({ isSealed }: { isSealed: boolean }) {
  const { t } = useTranslation();
  const [listing, setListing] = useEbayListing();
  const { site, local, setChoice } = useEbaySite();
  // With 'US' current the pill offers the local site, otherwise it goes back to 'US'. Where the
  // local site is 'US' itself, both would be the same, so the pill is left out.
  const otherSite = site === 'US' ? local : 'US';
  const otherListing = listing === 'active' ? 'sold' : 'active';
  return (
    <div className={styles.controls}>
      {local !== 'US' && (
        <EbayPill
          testID="ebay-site"
          label={ebaySiteName(site).slice('ebay'.length)}
          accessibilityLabel={t('components.purchaseContainer.ebaySiteA11y', { site: ebaySiteName(site) })}
          aria-description={t('components.purchaseContainer.switchSiteHint', {
            site: ebaySiteName(otherSite),
          })}
          onPress={() => setChoice(site === 'US' ? 'local' : 'us')}
        />
      )}
      <EbayPill
        testID="ebay-listing"
        label={t(`components.purchaseContainer.${listing}`)}
        accessibilityLabel={listingsText(t, listing)}
        aria-description={t('components.purchaseContainer.switchListingsHint', {
          listings: listingsText(t, otherListing),
        })}
        onPress={() => setListing(otherListing)}
      />
      {!isSealed && <EbayGradeMenu />}
    </div>
  );
}

function EbayGradeMenu() {
  const { t } = useTranslation();
  const [grade, setGrade] = useEbayGrade();
  // Used for both the pill and its spoken sentence, so the two can't name different grades.
  const label = ebayGradeLabel(t, grade);
  return (
    <SelectMenu
      options={EBAY_GRADES.map((value) => ({
        value,
        label: ebayGradeLabel(t, value),
        dividerBefore: value === 'psa10',
      }))}
      value={grade}
      onSelect={setGrade}
      className={styles.grades}
      testID="ebay-grade"
      anchor={({ expanded, onOpen }) => (
        <EbayPill
          chevron
          testID="ebay-grade"
          label={label}
          emphasis={grade !== 'any'}
          accessibilityLabel={t('components.purchaseContainer.grade.a11y', { grade: label })}
          aria-haspopup="menu"
          aria-expanded={expanded}
          onPress={onOpen}
        />
      )}
    />
  );
}
