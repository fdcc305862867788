/** The common parts of the filter sheets of cards and of Pokémon. */
import { useEffect, useRef, type ReactNode } from 'react';
import { BottomSheetCustom, SheetFooterButton, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { IconButton } from '@app/components/ui/IconButton';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './filters.module.css';

interface SheetProps {
  /** The sheet is open while there is a request. */
  request: { seq: number } | null | undefined;
  onClose: () => void;
  title: string;
  /** Beside the title. */
  accessory?: ReactNode;
  resetLabel: string;
  /** Nothing is chosen, so there is nothing to reset. */
  isEmpty: boolean;
  /** How many the filter would leave. */
  count: number;
  onReset: () => void;
  onApply: () => void;
  testID: string;
  children: ReactNode;
}

/** The frame of a filter sheet. Choices take effect only when "Show" is pressed. */
export function FilterSheetFrame({
  request,
  onClose,
  title,
  accessory,
  resetLabel,
  isEmpty,
  count,
  onReset,
  onApply,
  testID,
  children,
}: SheetProps) {
  const { t } = useTranslation();
  const sheet = useRef<BottomSheetHandle>(null);
  const close = () => sheet.current?.close();

  // Another screen may ask for the sheet while it is on its way out.
  const seq = request?.seq;
  useEffect(() => {
    if (seq !== undefined) sheet.current?.snapToIndex(0);
  }, [seq]);

  return (
    <BottomSheetCustom
      ref={sheet}
      index={request ? 0 : -1}
      onChange={(index) => index < 0 && onClose()}
      accessibilityLabel={title}
      testID={testID}
      footer={
        <>
          <SheetFooterButton
            label={resetLabel}
            labelColor={isEmpty ? 'var(--subtle-text)' : 'var(--primary-text)'}
            disabled={isEmpty}
            onPress={onReset}
          />
          <SheetFooterButton
            label={t('components.filterCardsModal.show', { count })}
            accessibilityLabel={t('components.filterCardsModal.showA11y', { count })}
            color="var(--primary-fill)"
            labelColor="var(--on-primary)"
            onPress={() => {
              onApply();
              close();
            }}
          />
        </>
      }
    >
      <div className={styles.content}>
        <div className={styles.titleRow}>
          <div className={styles.titles}>
            <CustomText
              as="h2"
              variant="title"
              numberOfLines={1}
              minimumFontScale={1}
              className={styles.title}
            >
              {title}
            </CustomText>
            {accessory}
          </div>
          <IconButton
            icon="close"
            size={22}
            accessibilityLabel={t('buttons.close')}
            onPress={close}
            className={styles.close}
          />
        </div>
        {children}
      </div>
    </BottomSheetCustom>
  );
}

interface SectionProps {
  title: string;
  /** Beside the title. */
  accessory?: ReactNode;
  children: ReactNode;
}

export const FilterSection = ({ title, accessory, children }: SectionProps) => (
  <div role="group" aria-label={title} className={styles.section}>
    <div className={styles.sectionHeader}>
      <FilterLabel as="h3">{title}</FilterLabel>
      {accessory}
    </div>
    {children}
  </div>
);

export const FilterLabel = ({ as, children }: { as?: 'h3'; children: string }) => (
  <CustomText as={as} numberOfLines={1} className={styles.label}>
    {children}
  </CustomText>
);

export const FilterChips = ({ children }: { children: ReactNode }) => (
  <div className={styles.chips}>{children}</div>
);
