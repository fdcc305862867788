/*
 * Describes the four things that can be exported, each with its label, icon and whether it has
 * anything to offer. Collection and list depend on hasLists, the other two on counts that arrive
 * later.
 */
import type { GlyphName } from '@app/components/ui/Icon';
import { useTranslation } from '@app/lib/i18n';
import { useOtherSources } from './sources';

export type Option = 'collection' | 'scanList' | 'centering' | 'list';

export interface ExportOption {
  value: Option;
  label: string;
  icon: GlyphName;
  /** How many entries the export would have, as a text. */
  count?: string;
  disabled: boolean;
}

/** All that can be exported. Sources without entries are disabled. */
export function useExportOptions(hasLists: boolean): ExportOption[] {
  const { t } = useTranslation();
  const others = useOtherSources();
  // While the counting goes on everything is zero, so the scan list and the centering option start
  // out disabled and open up once their numbers are in.
  const { results = 0, images = 0 } = others?.centered ?? {};
  const scanned = others?.scanned ?? 0;

  const cards = (count: number) => t('components.exportModal.cardCount', { count });
  const pictures = t('screens:centering.export.images', { count: images });
  // The order matters beyond the display, since the dialog preselects the first enabled entry.
  // With 12 results and 24 images, the centering count joins both texts. With no results it shows
  // the zero count alone.
  return [
    {
      value: 'collection',
      label: t('components.exportModal.entireCollection'),
      icon: 'cards-outline',
      disabled: !hasLists,
    },
    {
      value: 'scanList',
      label: t('components.exportModal.scanList'),
      icon: 'line-scan',
      count: cards(scanned),
      disabled: scanned === 0,
    },
    {
      value: 'centering',
      label: t('components.exportModal.centeringList'),
      icon: 'crop-free',
      count: results > 0 ? `${cards(results)} · ${pictures}` : cards(0),
      disabled: results === 0,
    },
    {
      value: 'list',
      label: t('components.exportModal.collectionList'),
      icon: 'format-list-bulleted',
      disabled: !hasLists,
    },
  ];
}
