/*
 * Offers chips that open a search for a type, rarity, artist or subtype within one category.
 * Rarities and artists come from fixed tables and show at once, whereas types and subtypes depend
 * on what the catalogue contains. usePresent supplies these from a query, with a persisted answer
 * to bridge the wait. Each chip goes through openCards, which writes the attribute and value into
 * the search text.
 */
import { useMemo, type CSSProperties, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { POPULAR_ARTISTS } from '@formats/artists';
import { keyboard } from '@platform/keyboard';
import { Button } from '@app/components/ui/Button';
import { Chip } from '@app/components/ui/Chip';
import type { GlyphName } from '@app/components/ui/Icon';
import { SkeletonGroup, SkeletonPill } from '@app/components/ui/placeholders';
import { RARITIES_BY_CATEGORY } from '@app/lib/catalog/categories';
import { useCatalogVersion, useCategoryReady } from '@app/lib/catalog/hooks';
import type { CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { useQuery } from '@app/lib/query';
import { BrowseTitle } from './BrowseTitle';
import { getPersistedPresent, readPresent, type PresentTypes } from './presentTypes';
import styles from './Search.module.css';
import { TYPE_CHIP_LOOKS } from './typeColors';

/**
 * Sorted once when the module loads; both the real chips and their placeholders follow this order.
 */
const TYPE_CHIP_ORDER = Object.keys(TYPE_CHIP_LOOKS).toSorted();
const NO_TYPES: PresentTypes = { types: [], subtypes: [] };

/** The last known answer shows until the catalogue has answered, and also if it can't. */
function usePresent(category: CategoryId) {
  const version = useCatalogVersion(category);
  const isReady = useCategoryReady(category);
  // Gives null while the catalogue isn't ready, which lets the persisted answer stand in below.
  // Version and readiness are listed because the answer depends on them as well as on the
  // category.
  const { data, loading } = useQuery<PresentTypes | null>(
    async () => (isReady ? readPresent(category) : null),
    null,
    [category],
    [category, version, isReady],
  );
  // Memoised by category, so the stored answer isn't read again in each render.
  const kept = useMemo(() => getPersistedPresent(category), [category]);
  const present = data ?? kept;
  // Known means that there is an answer or that none is on its way. If the query ends without data
  // and nothing was kept, the lists are empty but known, so the type section disappears instead of
  // showing placeholders forever.
  return { ...(present ?? NO_TYPES), isKnown: present !== null || !loading };
}

/** Ways to all cards that share a type, a rarity, an artist or a subtype. */
export function SearchChips({ category }: { category: CategoryId }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { types, subtypes, isKnown } = usePresent(category);

  // Builds the text that the search screen receives, for example 'Type: Fire'.
  const openCards = (attribute: string, value: string) => {
    keyboard.dismiss();
    navigate('SearchAttributes', { searchQuery: `${attribute}: ${value}` });
  };
  // The attribute is passed in untranslated because it becomes part of the query; only the section
  // titles are translated. A value without an entry in looks simply gets no extra style.
  const chipsOf = (
    attribute: string,
    values: readonly string[],
    looks: Readonly<Record<string, CSSProperties>> = {},
  ) =>
    values.map((value) => (
      <Chip
        key={value}
        onPress={() => openCards(attribute, value)}
        className={styles.chip}
        style={looks[value]}
      >
        {value}
      </Chip>
    ));

  // Filters the fixed order rather than the catalogue's list. Types ['Water', 'Fire'] come out as
  // Fire, Water, and a type without a look gets no chip.
  const presentTypes = TYPE_CHIP_ORDER.filter((type) => types.includes(type));
  // The type section is kept while its content is unknown, so the sections below don't move down
  // later. Subtypes come last and have no placeholder, since their late arrival pushes nothing
  // away.
  return (
    <>
      {(!isKnown || presentTypes.length > 0) && (
        <Section icon="flash" title={t('components.searchChips.type')}>
          {isKnown ? chipsOf('Type', presentTypes, TYPE_CHIP_LOOKS) : <TypesPlaceholder />}
        </Section>
      )}
      <Section icon="star-four-points" title={t('components.searchChips.rarity')}>
        {chipsOf('Rarity', RARITIES_BY_CATEGORY[category])}
      </Section>
      <Section
        icon="palette"
        title={t('components.searchChips.popularArtists')}
        accessory={
          <Button
            compact
            accessibilityLabel={t('components.searchChips.seeAllArtists')}
            onPress={() => {
              // The keyboard is dismissed first here too, so that it doesn't stay open over the
              // next screen.
              keyboard.dismiss();
              navigate('Artists');
            }}
            className={styles.seeAll}
          >
            {t('components.searchChips.seeAll')}
          </Button>
        }
      >
        {chipsOf('Artist', POPULAR_ARTISTS[category])}
      </Section>
      {subtypes.length > 0 && (
        <Section icon="tag-multiple" title={t('components.searchChips.subtype')}>
          {chipsOf('Subtype', subtypes)}
        </Section>
      )}
    </>
  );
}

interface SectionProps {
  icon: GlyphName;
  title: string;
  /** At the end of the title's row. */
  accessory?: ReactNode;
  children: ReactNode;
}

const Section = ({ icon, title, accessory, children }: SectionProps) => (
  <section className={styles.section}>
    <div className={styles.sectionHeader}>
      <BrowseTitle icon={icon}>{title}</BrowseTitle>
      {accessory}
    </div>
    <div className={styles.chips}>{children}</div>
  </section>
);

/**
 * Which types are present isn't known yet, so each type in the order gets a pill, with its name as
 * the sample. The real chips may be fewer.
 */
const TypesPlaceholder = () => (
  <SkeletonGroup className={styles.chips}>
    {TYPE_CHIP_ORDER.map((type) => (
      <SkeletonPill key={type} sample={type} className={styles.chipPlace} />
    ))}
  </SkeletonGroup>
);
