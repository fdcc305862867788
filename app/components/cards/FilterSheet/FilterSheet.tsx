import { useEffect, useMemo, useRef } from 'react';
import { BottomSheetCustom, SheetFooterButton, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import type { FilterSheetPayload } from '@app/lib/sheets/filter';
import { IconButton } from '@app/components/ui/IconButton';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { CustomText } from '@app/components/ui/Text';
import { EMPTY_MEMBERSHIP, type ListKeys } from '@app/lib/cardFilter';
import { isSealed } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { readValueRange } from '@app/lib/cardFilter/valueLadder';
import { ChipSections } from './ChipSections';
import { getFilterItems } from './facets';
import styles from './FilterSheet.module.css';
import { KeepToggle } from './KeepToggle';
import { SegmentRows } from './SegmentRows';
import { useWorkingFilter } from './useWorkingFilter';
import { ValueBlock } from './ValueBlock';

const NO_IDS: readonly string[] = [];
const NO_KEYS: ListKeys = new Map();

/** Puts a filter together and shows how many items it would leave. Nothing reaches the list before it is applied. */
export default function FilterSheet({ request, onClose }: HostedSheetProps<FilterSheetPayload>) {
  const { t } = useTranslation();
  const sheet = useRef<BottomSheetHandle>(null);
  const { held, filter, mode, changes } = useWorkingFilter(request);
  const { ids = NO_IDS, keys = NO_KEYS, membership = EMPTY_MEMBERSHIP } = held ?? {};

  // Another list may ask for the sheet while it is on its way out.
  const seq = request?.seq;
  useEffect(() => {
    if (seq !== undefined) sheet.current?.snapToIndex(0);
  }, [seq]);

  const facets = useMemo(() => getFilterItems(ids, keys, membership), [ids, keys, membership]);
  const items = useMemo(() => ids.map((id) => keys.get(id)).filter((key) => key !== undefined), [ids, keys]);
  const totals = useMemo(
    () => ({ all: items.length, cards: items.filter((item) => !isSealed(item)).length }),
    [items],
  );
  const range = useMemo(() => readValueRange(filter), [filter]);

  const count = useMemo(() => held?.countFor(filter) ?? 0, [held, filter]);
  const isEmpty = Object.keys(filter).length === 0;
  const close = () => sheet.current?.close();
  return (
    <BottomSheetCustom
      ref={sheet}
      index={request ? 0 : -1}
      onChange={(index) => index < 0 && onClose()}
      accessibilityLabel={t('components.filterCardsModal.title')}
      testID="filter-sheet"
      footer={
        <>
          <SheetFooterButton
            label={t('components.filterCardsModal.reset')}
            labelColor={isEmpty ? 'var(--subtle-text)' : 'var(--primary-text)'}
            disabled={isEmpty}
            onPress={changes.reset}
          />
          <SheetFooterButton
            label={t('components.filterCardsModal.show', { count })}
            accessibilityLabel={t('components.filterCardsModal.showA11y', { count })}
            color="var(--primary-fill)"
            labelColor="var(--on-primary)"
            onPress={() => {
              held?.onApply(filter);
              close();
            }}
          />
        </>
      }
    >
      <div className={styles.content}>
        <div className={styles.titleRow}>
          <CustomText as="h2" variant="title" numberOfLines={1} minimumFontScale={1} className={styles.title}>
            {t('components.filterCardsModal.title')}
          </CustomText>
          <KeepToggle applied={held?.filter ?? {}} />
          <IconButton
            icon="close"
            size={22}
            accessibilityLabel={t('buttons.close')}
            onPress={close}
            className={styles.close}
          />
        </div>
        <SegmentRows facets={facets} filter={filter} choose={changes.choose} />
        <ChipSections {...{ facets, filter, mode, totals, changes }} />
        <ValueBlock
          items={items}
          priceOverride={held?.priceOverride}
          currency={held?.currency}
          range={range}
          onChange={changes.setRange}
        />
      </div>
    </BottomSheetCustom>
  );
}
