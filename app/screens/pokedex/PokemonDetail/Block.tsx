/*
 * Provides the frame for the blocks of the detail page, a section with a title, an optional
 * accessory and the content below, and a switch between regions that can serve as the accessory.
 * The switch keeps no state: it shows the region it is given and reports another through `choose`.
 */
import type { ReactNode } from 'react';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { REGION_CODE } from '@app/lib/catalog/regionLabels';
import { REGIONS, type Region } from '@app/lib/catalog/regions';
import styles from './PokemonDetail.module.css';
import type { RegionChoice } from './useRegionChoice';

interface Props {
  title: string;
  /** Beside the title. */
  accessory?: ReactNode;
  children: ReactNode;
}

export const Block = ({ title, accessory, children }: Props) => (
  <section className={styles.block}>
    <div className={styles.blockHeader}>
      <CustomText as="h2" variant="section">
        {title}
      </CustomText>
      {accessory}
    </div>
    {children}
  </section>
);

const OPTIONS = REGIONS.map((region) => ({ value: region, label: REGION_CODE[region] }));

/**
 * An empty choice from the button group is dropped, so `choose` is only ever called with a region.
 */
export function RegionToggle({ region, choose }: RegionChoice) {
  const { t } = useTranslation();
  return (
    <ToggleButtonGroup<Region>
      accessibilityLabel={t('screens:portfolioAnalytics.allocation.dimension.region')}
      small
      options={OPTIONS}
      value={region}
      onChange={(chosen) => chosen && choose(chosen)}
    />
  );
}
