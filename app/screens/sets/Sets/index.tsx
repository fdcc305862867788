/** The tab that most people's day with the app begins on: every set of a region, and how much of it they have. */
import { useState } from 'react';
import CatalogUpdateBanner from '@app/components/catalog/CatalogUpdateBanner';
import CategoryDownloadGate from '@app/components/catalog/CategoryDownloadGate';
import { AppbarHeader, HeaderScrollShadow } from '@app/components/ui/Header';
import { HeaderBrand } from '@app/components/ui/HeaderBrand';
import { OfflineBanner } from '@app/components/catalog/OfflineBanner';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import { RegionHintAnchor } from '@app/components/catalog/RegionSelector/RegionHintAnchor';
import { regionCategory } from '@app/lib/catalog/regions';
import { useAppState } from '@app/store/useAppState';
import { liveValue } from '@app/utils/liveValue';
import { LoginButton } from './LoginButton';
import { PokedexButton } from './PokedexButton';
import { SetsPane } from './SetsPane';

export default function SetsList() {
  // The banner, the gate and the pane all get this one id, so a change of the region in the store
  // moves the three of them in the same render.
  const categoryId = useAppState(({ listReducer }) => regionCategory(listReducer.region));
  // The initializer runs once and the setter is dropped, so the same live value lasts as long as
  // the screen. The pane and the header's shadow share it. Created anew in each render, it would
  // leave watchers on an old object.
  const [scrollY] = useState(() => liveValue(0));
  // The header stands outside the gate, so the region can still be changed whatever the gate shows
  // in place of the sets.
  return (
    <>
      <AppbarHeader
        end={
          <>
            <LoginButton />
            <PokedexButton />
            <RegionHintAnchor>
              <RegionSelector />
            </RegionHintAnchor>
          </>
        }
      >
        <HeaderBrand />
      </AppbarHeader>
      <OfflineBanner />
      <CatalogUpdateBanner categoryId={categoryId} />
      <CategoryDownloadGate categoryId={categoryId}>
        <HeaderScrollShadow scrollY={scrollY} />
        <SetsPane categoryId={categoryId} scrollY={scrollY} />
      </CategoryDownloadGate>
    </>
  );
}
