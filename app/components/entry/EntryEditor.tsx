/*
 * Lets the user add a collection entry or edit an existing one. The form, its errors and the
 * writes live in the editor object from useEntryForm, while this component keeps just the picked
 * list and the open dialogs. The sections read the form and answer with patches through change, so
 * a choice in one shows in the others, as when a certificate fixes the quantity. Saving hands the
 * id of the resolved list to commit, and the sheet closes only if that succeeds. Should the entry
 * or its target list vanish meanwhile, the sheet closes by itself.
 */
import { useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import { keyboard } from '@platform/keyboard';
import { Button } from '@app/components/ui/Button';
import { languageName, LanguageSelect } from '@app/components/catalog/CardLanguage';
import { Chip } from '@app/components/ui/Chip';
import { ConditionChips } from '@app/components/catalog/Condition';
import { Dialog } from '@app/components/ui/Dialog';
import { ListPickerModal } from '@app/components/lists/ListPicker';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import {
  AddingToPill,
  ItemTile,
  QuantityStepper,
  SheetActions,
  sheetStyles,
} from '@app/components/entry/sheetPieces';
import { CustomText } from '@app/components/ui/Text';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import { useVariantTypesVersion } from '@app/lib/catalog/hooks';
import {
  availableLanguages,
  defaultLanguage,
  pickerLanguages,
  storedLanguage,
} from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { openSellSheet } from '@app/lib/sheets/saleSheet';
import { useListMeta } from '@app/lib/userData/hooks';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { ConditionValueHint } from './ConditionValueHint';
import styles from './entry.module.css';
import { certLocksQty, MAX_CERT_LENGTH, MAX_ENTRY_QTY, pickCompany } from './entryForm';
import { FieldLabel, Hint } from './formFieldPieces';
import { GradeFields } from './GradeFields';
import { PurchaseSection } from './PurchaseSection';
import { useEntryForm, type EntryEditor as Editor, type EntrySubject } from './useEntryForm';
import { ValueSection } from './ValueSection';
import { gradeValueText } from './valueTexts';

type Props = EntrySubject & { close: () => void };

export function EntryEditor({ close, ...subject }: Props) {
  // Both item and row can be absent. An entry whose card isn't found can still have its quantity,
  // value and purchase edited; the parts that need the card are left out.
  const { request, item, row } = subject;
  const { t } = useTranslation();
  const editor = useEntryForm(subject);
  const { form, change } = editor;
  const isAdding = request.mode === 'add';
  const text = (key: string) => t(`components.collectionEntry.${key}`);
  // The result is dropped on purpose: getVariantLabel is a plain function and can't make this
  // component render again, so the hook is called for its subscription alone.
  useVariantTypesVersion();

  // Stays undefined until the user picks a list, and until then the list of the request counts.
  const [pickedList, setPickedList] = useState<string>();
  const [isPicking, setPicking] = useState(false);
  const [isDeleting, setDeleting] = useState(false);
  // Read through the hook and not once, so that a list id replaced while the sheet is open is
  // resolved again on the next render.
  const aliases = useAppState(({ tempReducer }) => tempReducer.idAliases);
  // When adding, the user's pick goes before the list of the request. When editing, the list is
  // that of the stored entry and a pick has no effect.
  const wanted = isAdding ? (pickedList ?? request.listId) : row?.listId;
  // With no wanted list the alias lookup is skipped and useListMeta gets the missing id as it is.
  const list = useListMeta(wanted && resolveAlias(aliases, wanted));

  // Another device may have removed the entry, or the list that it was to go to.
  const isGone = isAdding ? !list : !row;
  // The parent may pass a new close function on each render. As an effect event it is always the
  // latest one, without being a dependency that would run the effect again.
  const leave = useEffectEvent(close);
  useEffect(() => {
    // Runs after the first render too, so a sheet opened for something already gone closes at
    // once.
    if (isGone) leave();
  }, [isGone]);

  // The lock doesn't touch form.quantity. With 3 in the form, the stepper shows 1 and the purchase
  // total counts one copy, and the 3 is still in the form if the certificate is taken out again.
  const isLocked = certLocksQty(form);
  // The variant can be chosen only while adding, and only if the card has more than one; otherwise
  // it is plain text, so editing never moves an entry to another printing.
  return (
    <div className={sheetStyles.content}>
      <div className={sheetStyles.titleRow}>
        <CustomText as="h2" numberOfLines={1} className={sheetStyles.title}>
          {text(isAdding ? 'addTitle' : 'editTitle')}
        </CustomText>
        {list && isAdding && (
          <AddingToPill
            name={list.name}
            a11yLabel={t('components.collectionContainer.changeListA11y', { name: list.name })}
            onPress={() => {
              // The keyboard goes first, so that it doesn't stay up over the list picker.
              keyboard.dismiss();
              setPicking(true);
            }}
          />
        )}
        {list && !isAdding && (
          <CustomText numberOfLines={1} className={styles.list}>
            {`${t('common.list')} · ${list.name}`}
          </CustomText>
        )}
      </div>
      {item && <ItemTile item={item} />}
      {item && item.variants.length > 0 && (
        <Section label={text('variant')}>
          {isAdding && item.variants.length > 1 ? (
            <div role="group" aria-label={text('variant')} className={styles.chips}>
              {item.variants.map((code) => (
                <Chip key={code} selected={code === form.variant} onPress={() => change({ variant: code })}>
                  {getVariantLabel(code)}
                </Chip>
              ))}
            </div>
          ) : (
            <CustomText>{getVariantLabel(form.variant)}</CustomText>
          )}
        </Section>
      )}
      <Section label={text('quantity')}>
        <QuantityStepper
          value={form.quantity}
          min={1}
          max={MAX_ENTRY_QTY}
          onChange={(quantity) => change({ quantity })}
          lockedValue={isLocked ? '1' : undefined}
        />
        {isLocked && <Hint>{t('components.grading.entry.certLocksQty')}</Hint>}
      </Section>
      {item && editor.isCard && <StateSection editor={editor} item={item} />}
      {item && <LanguageSection editor={editor} item={item} />}
      <ValueSection editor={editor} item={item} row={row} />
      {COST_BASIS_SOLD_ENABLED && (
        <PurchaseSection
          form={form}
          change={change}
          wrong={editor.errors.purchase}
          onCheck={(purchase) => editor.setError({ purchase })}
          storedCurrency={row?.purchasePriceCurrency}
          quantity={isLocked ? 1 : form.quantity}
          today={editor.today}
        />
      )}
      {COST_BASIS_SOLD_ENABLED && !isAdding && (
        <Button
          mode="outlined"
          icon="cash-check"
          onPress={() => {
            // Pending edits are saved before the sale starts, since the sale sheet gets only ids
            // and not the form. If the row is gone or the commit fails, the editor stays open and
            // no sale begins.
            if (!row || !editor.commit(list?.id, { silent: true })) return;
            // Closing comes before opening the sale sheet, so the two aren't on screen together.
            close();
            openSellSheet(row.clientId, row.listId);
          }}
        >
          {text('markAsSold')}
        </Button>
      )}
      {!isAdding && (
        <Button
          icon="delete-outline"
          className={styles.delete}
          accessibilityLabel={text('deleteA11y')}
          onPress={() => setDeleting(true)}
        >
          {t('buttons.delete')}
        </Button>
      )}
      <SheetActions onCancel={close} onSave={() => editor.commit(list?.id) && close()} />
      <ListPickerModal visible={isPicking} onHide={() => setPicking(false)} onSelect={setPickedList} />
      <Dialog
        visible={isDeleting}
        onDismiss={() => setDeleting(false)}
        icon="delete-outline"
        destructive
        titleText={text('deleteTitle')}
        bodyText={item && t('components.collectionEntry.deleteBody', { itemName: item.name })}
        confirmText={t('buttons.delete')}
        confirm={() => {
          // The question disappears whatever the outcome, but the editor closes only if the
          // removal went through.
          setDeleting(false);
          if (editor.remove()) close();
        }}
      />
    </div>
  );
}

const Section = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className={sheetStyles.section}>
    <FieldLabel>{label}</FieldLabel>
    {children}
  </div>
);

/**
 * Here the item is required, unlike in EntryEditor, which therefore renders these parts only once
 * it has one.
 */
interface PartProps {
  editor: Editor;
  item: CatalogItem;
}

/** How well a copy is kept, by its owner's eye or by a company's. */
function StateSection({ editor, item }: PartProps) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { form, change, errors, setError } = editor;
  // For choices that make an earlier grade error out of date: raw or graded, the company and the
  // grade. Typing a certificate calls change directly and leaves that error standing.
  const chooseGrade = (patch: Parameters<typeof change>[0]) => {
    change(patch);
    setError({ grade: null });
  };
  // The toggle works with numbers, so true becomes 1 and a choice of 0 gives graded false.
  // GradeFields also reports a press on the company already chosen; the empty patch then keeps the
  // chosen grade, which pickCompany would replace with its preset.
  return (
    <div className={sheetStyles.section}>
      <ToggleButtonGroup
        accessibilityLabel={t('components.grading.filter.title')}
        options={[
          { value: 0, label: t('components.grading.entry.raw') },
          { value: 1, label: t('components.grading.entry.graded') },
        ]}
        value={Number(form.graded)}
        onChange={(graded) => chooseGrade({ graded: graded === 1 })}
        equalWidth
        fullWidth
      />
      {form.graded ? (
        <GradeFields
          company={form.company}
          gradeName={form.gradeName}
          gradeNumber={form.gradeNumber}
          certText={form.certText}
          certMaxLength={MAX_CERT_LENGTH}
          valueText={gradeValueText({ t, form, item, currency })}
          error={errors.grade && t(`components.grading.entry.${errors.grade}`)}
          onCompany={(company) => chooseGrade(company === form.company ? {} : pickCompany(company))}
          onGrade={({ name, number }) => chooseGrade({ gradeName: name, gradeNumber: number })}
          onCert={(certText) => change({ certText })}
        />
      ) : (
        <>
          <ConditionChips value={form.condition} onChange={(condition) => change({ condition })} header />
          <ConditionValueHint
            item={item}
            variant={form.variant}
            condition={form.condition}
            overrideOn={form.overrideOn}
          />
        </>
      )}
    </div>
  );
}

function LanguageSection({ editor: { form, change, languages, startLanguage }, item }: PartProps) {
  const { t } = useTranslation();
  // Null if the category has no usual language, in which case there is no price note. The note
  // also needs a copy in another language and a card that comes in the usual one. If that is
  // English, a German copy of a card printed in both gets it, until the owner sets a value of
  // their own.
  const usual = defaultLanguage(languages);
  // Prices are those of the usual language, where the card comes in it at all.
  const isPricedAsUsual =
    usual !== null &&
    storedLanguage(languages, form.language) !== null &&
    availableLanguages(item, languages).includes(usual) &&
    !form.overrideOn;
  // The options depend on startLanguage and not on the current choice, so picking a language
  // doesn't by itself change what the list offers.
  return (
    <div className={sheetStyles.section}>
      <LanguageSelect
        options={pickerLanguages(item, languages, startLanguage)}
        categoryLanguages={languages}
        value={form.language}
        onChange={(language) => change({ language })}
      />
      {isPricedAsUsual && (
        <Hint>{t('components.cardLanguage.priceNote', { language: languageName(t, usual) })}</Hint>
      )}
    </div>
  );
}
