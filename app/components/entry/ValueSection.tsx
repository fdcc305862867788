/*
 * Lets the owner replace the market price with a fixed amount, or shift it by a percentage. A
 * switch opens the fields and a toggle chooses which of the two counts. Both texts and their
 * errors are kept apart in the editor, so changing the kind swaps the field on screen without
 * sending a patch for the other text. This component holds no state of its own.
 */
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { Pressable } from '@app/components/ui/Pressable';
import { Switch } from '@app/components/ui/Switch';
import { FieldError } from '@app/components/ui/TextField';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import type { CollectionRow } from '@app/lib/userData/records';
import { useAppState } from '@app/store/useAppState';
import { AmountField } from './AmountField';
import { validateModifier, type CollectionEntryForm } from './entryForm';
import styles from './fields.module.css';
import { EntryInput, FieldLabel, Hint } from './formFieldPieces';
import type { EntryEditor } from './useEntryForm';
import { modifierTexts } from './valueTexts';

interface Props {
  editor: EntryEditor;
  /**
   * Without a card only the hints beside the percentage are missing; the value can still be
   * edited.
   */
  item: CatalogItem | undefined;
  /**
   * Used just for the currency stored with the value, and undefined while an entry is being added.
   */
  row: CollectionRow | undefined;
}

/** The fields for a value of the owner's own, which replaces the market price or adds a percentage to it. */
export function ValueSection({ editor, item, row }: Props) {
  const { t } = useTranslation();
  const { form, change, errors, setError, isCard } = editor;
  const text = (key: string) => t(`components.collectionEntry.${key}`);
  const { overrideOn, kind } = form;
  // The errors are looked up by the kind on screen. A wrong fixed amount therefore shows no
  // message while the percentage is chosen, and does again after switching back.
  const error = errors[kind] && text(errors[kind]);
  // The whole row is the switch, not only the small control at its end. Turning it off patches
  // overrideOn alone. In the toggle below, an empty choice is ignored, so that kind always names
  // one of the two fields.
  return (
    <div className={styles.group}>
      <Pressable
        role="switch"
        aria-checked={overrideOn}
        accessibilityLabel={text('customValue')}
        className={styles.switchRow}
        onPress={() => change({ overrideOn: !overrideOn })}
      >
        <FieldLabel>{text('customValue')}</FieldLabel>
        <Switch on={overrideOn} />
      </Pressable>
      {overrideOn && (
        <>
          {isCard && kind === 'fixed' && (
            <Hint>
              {t(
                form.graded ? 'components.grading.entry.overrideHint' : 'components.condition.hint.override',
              )}
            </Hint>
          )}
          <ToggleButtonGroup<CollectionEntryForm['kind']>
            accessibilityLabel={text('customValue')}
            options={[
              { value: 'fixed', label: text('fixedValue') },
              { value: 'modifier', label: text('modifierPercent') },
            ]}
            value={kind}
            onChange={(chosen) => chosen && change({ kind: chosen })}
            equalWidth
            fullWidth
          />
          {kind === 'fixed' ? (
            <AmountField
              label={text('fixedValue')}
              text={form.fixedText}
              onChangeText={(fixedText) => change({ fixedText })}
              onCheck={(fixed) => setError({ fixed })}
              error={error}
              currency={form.fixedCurrency}
              onCurrency={(fixedCurrency) => change({ fixedCurrency })}
              storedCurrency={row?.customValueCurrency}
              currencyA11yKey="components.collectionEntry.currencyA11y"
            />
          ) : (
            <>
              <EntryInput
                label={text('modifierPercent')}
                // Number pads lack the minus sign.
                inputMode="text"
                placeholder={text('modifierPlaceholder')}
                value={form.modifierText}
                error={error}
                onChangeText={(modifierText) => {
                  // While the user types, an old error is cleared and no new one is set; the check
                  // waits for blur. Otherwise the lone minus at the start of -10 would be marked
                  // as wrong at once.
                  change({ modifierText });
                  setError({ modifier: null });
                }}
                onBlur={() => setError({ modifier: validateModifier(form.modifierText) })}
              />
              {item && <ModifierHints form={form} item={item} />}
            </>
          )}
          <FieldError message={error} />
        </>
      )}
    </div>
  );
}

/**
 * A component of its own, so that the currency is read and the texts are worked out only while the
 * percentage field is shown.
 */
function ModifierHints({ form, item }: { form: CollectionEntryForm; item: CatalogItem }) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Either text may be empty, and then its hint is left out.
  const { note, preview } = modifierTexts({ t, form, item, currency });
  return (
    <>
      {note && <Hint>{note}</Hint>}
      {preview && <Hint>{preview}</Hint>}
    </>
  );
}
