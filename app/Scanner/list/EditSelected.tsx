/*
 * Changes the variant, condition, language or quantity of all selected rows in one go. Pressing
 * the button stores the selection and opens the choice of edits. Condition and language are
 * applied as soon as they are tapped; a variant first asks for confirmation, and a quantity is
 * typed into its own dialog. A single step value tells which dialog is open, so no two are visible
 * together, and every change goes to the stored ids.
 */
import { useState, type ReactNode } from 'react';
import { languageName, languageShort } from '@app/components/catalog/CardLanguage';
import { conditionNameKey } from '@app/components/catalog/Condition';
import { ListFormModal } from '@app/components/lists/ListForm';
import { SheetHeaderButton } from '@app/components/scans/SheetHeader';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { Dialog } from '@app/components/ui/Dialog';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { peekItem } from '@app/lib/catalog/itemCache';
import { conditionApplies } from '@app/lib/catalog/regions';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useScanListActions } from '@app/lib/scanList';
import { getBulkLanguageOptions, getBulkVariantOptions } from '@app/lib/scanList/scanListBulkEdits';
import { CONDITIONS } from '@app/lib/userData/fields';
import styles from './EditSelected.module.css';
import { QtyInputModal } from './QtyInputModal';

/**
 * Ids of rows in the scan list, not of cards; they serve as keys into its data.
 */
type Ids = readonly number[];

/**
 * With no step, everything is closed. The variant step carries its count along, so that the
 * confirmation shows the figure that stood beside the choice.
 */
type Step = { name: 'choose' } | { name: 'variant'; code: string; count: number } | { name: 'quantity' };

/** One change to all selected rows. */
export function EditSelectedSection({ ids: selected }: { ids: Ids }) {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.bottomSheetCards.${key}`, { ...params });
  const { setQtyMany, setVariantMany } = useScanListActions();
  /** The selection at the moment when the button was pressed. */
  const [ids, setIds] = useState<Ids>([]);
  // Moving on replaces the step, which closes one dialog and opens the next. Closing clears only
  // the step and leaves the stored ids, which the next press overwrites.
  const [step, setStep] = useState<Step>();
  usePausedScanner(step !== undefined);
  const close = () => setStep(undefined);

  // Narrows the step to the one that has a code and a count; in the other steps the confirmation
  // has no title or text.
  const variant = step?.name === 'variant' ? step : undefined;
  // Rows that the variant doesn't fit: of 5 selected rows with a count of 3, 2 are skipped. At 0
  // the dialog leaves that line out. While no variant is chosen this equals the whole selection,
  // but nothing shows it then.
  const skipped = ids.length - (variant?.count ?? 0);
  return (
    <>
      <SheetHeaderButton
        icon="pencil-outline"
        label={t('buttons.edit')}
        accessibilityLabel={t('buttons.edit')}
        phoneShows="icon"
        disabled={selected.length === 0}
        onPress={() => {
          // Stored together with the step, so the first dialog already opens with these ids. If
          // the selection changes later, the figures and the edit still refer to the same rows.
          setIds(selected);
          setStep({ name: 'choose' });
        }}
      />
      <EditDialog visible={step?.name === 'choose'} ids={ids} onStep={setStep} onDismiss={close} />
      <Dialog
        visible={variant !== undefined}
        icon="swap-horizontal"
        titleText={variant && text('confirmVariantTitle', { variant: getVariantLabel(variant.code) })}
        bodyText={
          variant &&
          [
            text('willChange', { n: formatLocaleNumber(variant.count) }),
            skipped > 0 && text('willSkip', { n: formatLocaleNumber(skipped) }),
          ]
            .filter(Boolean)
            .join('\n')
        }
        closeAfterConfirm
        confirm={() => variant && setVariantMany(ids, variant.code)}
        onDismiss={close}
      />
      <QtyInputModal
        visible={step?.name === 'quantity'}
        initialQty={1}
        onSubmit={(quantity) => setQtyMany(ids, quantity)}
        onDismiss={close}
      />
    </>
  );
}

interface EditProps {
  visible: boolean;
  ids: Ids;
  /**
   * Leads on to a dialog that asks for more; edits that need no more call onDismiss instead.
   */
  onStep: (step: Step) => void;
  onDismiss: () => void;
}

function EditDialog({ visible, ids, onStep, onDismiss }: EditProps) {
  const { t } = useTranslation();
  return (
    <ListFormModal
      visible={visible}
      onDismiss={onDismiss}
      showCloseButton
      scrollable
      title={t('components.bottomSheetCards.editSelectedTitle')}
      contentClassName={styles.content}
    >
      <Choices ids={ids} onStep={onStep} onDismiss={onDismiss} />
    </ListFormModal>
  );
}

/**
 * Lists the edits with the number of rows that each one fits. Variants and languages come from
 * what the selected rows offer, while the conditions are a fixed list that appears only if at
 * least one row can have one. Quantity is offered in any case and has no count.
 */
function Choices({ ids, onStep, onDismiss }: Omit<EditProps, 'visible'>) {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.bottomSheetCards.${key}`, { ...params });
  const { data, setConditionMany, setLanguageMany } = useScanListActions();
  const rows = data.scanListData;
  const variants = getBulkVariantOptions(rows, ids, peekItem);
  const languages = getBulkLanguageOptions(rows, ids, peekItem);
  // A row counts only if its item can be looked up and takes a condition. The optional access
  // covers an id that has no row any more.
  const conditionCount = ids.filter((id) => {
    const item = peekItem(rows[id]?.cardId);
    return item && conditionApplies(item);
  }).length;
  // The total is the whole selection, so an option that fits 2 of 5 rows shows both figures.
  const appliesTo = (count: number) =>
    text('variantAppliesTo', { n: formatLocaleNumber(count), total: formatLocaleNumber(ids.length) });

  return (
    <>
      <Section title={text('changeVariant')}>
        {variants.map(({ id: code, count }) => (
          <Choice
            key={code}
            label={getVariantLabel(code)}
            note={appliesTo(count)}
            onPress={() => onStep({ name: 'variant', code, count })}
          />
        ))}
      </Section>
      {conditionCount > 0 && (
        <Section title={text('changeCondition')}>
          {CONDITIONS.map((condition) => (
            <Choice
              key={condition}
              label={`${condition} · ${t(conditionNameKey(condition))}`}
              note={appliesTo(conditionCount)}
              onPress={() => {
                // Closed before the rows change, since the options and counts in this dialog are
                // worked out from those rows.
                onDismiss();
                // Gets all the ids, not just the counted ones; the count is only for the note.
                setConditionMany(ids, condition);
              }}
            />
          ))}
        </Section>
      )}
      {languages.length > 0 && (
        <Section title={text('setLanguage')}>
          {languages.map(({ code, count }) => (
            <Choice
              key={code}
              label={`${languageShort(code)} · ${languageName(t, code)}`}
              note={appliesTo(count)}
              onPress={() => {
                // The same order as for a condition: close first, then change.
                onDismiss();
                setLanguageMany(ids, code);
              }}
            />
          ))}
        </Section>
      )}
      <div className={styles.section}>
        <Choice
          label={text('setQuantity')}
          note={<MaterialDesignIcons name="chevron-right" size={20} />}
          onPress={() => onStep({ name: 'quantity' })}
        />
      </div>
    </>
  );
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <CustomText as="h3" variant="label" className={styles.title}>
      {title}
    </CustomText>
    {children}
  </section>
);

/**
 * The note is a node, not a string, because most choices show a count there and the quantity shows
 * an arrow to its next dialog. The label is kept to one line.
 */
const Choice = ({ label, note, onPress }: { label: string; note: ReactNode; onPress: () => void }) => (
  <Pressable className={styles.choice} onPress={onPress}>
    <CustomText numberOfLines={1}>{label}</CustomText>
    <span className={styles.note}>{note}</span>
  </Pressable>
);
