/*
 * Lets the user pick a list, or name a new one, and sends copies of the selected cards there. The
 * ids and the means to run the change come from the surrounding task, while a catalogue query on
 * those ids decides which variants, conditions and languages are offered. Choices are kept as
 * local state, except for the chosen list, which lives in the store. Pressing the button checks it
 * all in `add`, which dispatches one of two actions through `run`.
 */
import { useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { bulkAddToList, bulkAddToNewList, setSelectedListId } from '@app/actions/collectionActions';
import { LanguageSelect } from '@app/components/catalog/CardLanguage';
import { ConditionChips } from '@app/components/catalog/Condition';
import { QuantityStepper } from '@app/components/entry/sheetPieces';
import { LIST_NAME_MAX } from '@app/components/lists/ListForm';
import { useSortedLists } from '@app/components/lists/useSortedLists';
import { Button } from '@app/components/ui/Button';
import { Chip } from '@app/components/ui/Chip';
import { IconButton } from '@app/components/ui/IconButton';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import type { CardLanguage } from '@app/lib/catalog/languages';
import { getItemPrintingsByIds } from '@app/lib/catalog/queries';
import { DEFAULT_VARIANT_PREF, getVariantLabel } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { useReloadableQuery } from '@app/lib/query';
import type { Condition } from '@app/lib/userData/fields';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './BulkEdit.module.css';
import { bulkOptions, type BulkOptions } from './bulkOptions';
import { ListChoice } from './ListChoice';
import { useTask } from './useBulkTask';

const MOST_COPIES = 99;
/** Among the lists, the way to a new one. */
const NEW_LIST = 'new';

/** Adds copies of the selected cards to a list. */
export function AddToList() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { ids, isWaiting, run } = useTask();
  const text = (key: string) => t(`components.bulkEditModal.${key}`);

  const lists = useSortedLists('nameasc');
  // The stored id goes through the aliases first, so that a selection made under an id that has
  // since been replaced still finds its list.
  const selected = useAppState(({ listReducer, tempReducer }) =>
    resolveAlias(tempReducer.idAliases, listReducer.selectedListId),
  );
  // Falls back to the first list by name, and is undefined only when there are no lists.
  const target = lists.find(({ id }) => id === selected) ?? lists[0];
  // Undefined means that an existing list is used. An empty string already means a new one, whose
  // name hasn't been typed yet.
  const [newName, setNewName] = useState<string>();
  const [nameError, setNameError] = useState<'nameYourList' | 'listNameMustBeUnique'>();
  // Without any list the name field is the only way, even though nobody asked for a new one.
  const isNew = newName !== undefined || !target;
  const name = newName ?? '';

  const options = useBulkOptions(ids);
  // While the query runs, or after it failed, these defaults hide the variants, conditions and
  // languages.
  const {
    variants = [],
    hasConditions = false,
    language = null,
  } = options === 'failed' ? {} : (options ?? {});
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set([DEFAULT_VARIANT_PREF]));
  const [condition, setCondition] = useState<Condition>('NM');
  // Undefined until the user picks, so the catalogue's initial language applies even if it arrives
  // late. Null counts as a pick and isn't replaced.
  const [pickedLanguage, setPickedLanguage] = useState<CardLanguage | null>();
  const [quantity, setQuantity] = useState(1);
  const languageCode = pickedLanguage === undefined ? (language?.initial ?? null) : pickedLanguage;

  function toggle(code: string) {
    // A copy, since React skips the render when it is handed the same set again.
    const next = new Set(chosen);
    // `delete` returns false when the code wasn't there, and only then is it added.
    if (!next.delete(code)) next.add(code);
    setChosen(next);
  }

  function add() {
    if (isNew) {
      if (!name.trim()) return setNameError('nameYourList');
      if (lists.some((list) => list.name === name)) return setNameError('listNameMustBeUnique');
    }
    if (options === 'failed') return notify({ messageKey: 'toasts:collection.errorUpdatingList' }, 'error');
    // The catalogue hasn't answered yet, so the press does nothing.
    if (!options) return;
    // Goes by what is offered, not by what is chosen: the default is chosen from the start, yet
    // these cards may not have it. With A and B offered and only the default chosen, nothing is
    // left and the user is asked to select one.
    const codes = variants.filter((code) => chosen.has(code));
    // Cards without variants pass with an empty list of codes.
    if (variants.length > 0 && codes.length === 0) return notify(text('mustSelectVariant'));
    keyboard.hide();
    run((answer) => {
      // Both actions take these in the same order after the list's name or id. The language is
      // null when the catalogue offers none.
      const copies = [ids, codes, quantity, answer, condition, language && languageCode] as const;
      dispatch(isNew ? bulkAddToNewList(name, ...copies) : bulkAddToList(target.id, ...copies));
    }, !isNew);
  }

  return (
    <>
      {isNew ? (
        <TextField
          label={text('newListNameLabel')}
          value={name}
          onChangeText={(typed) => {
            setNewName(typed);
            setNameError(undefined);
          }}
          maxLength={LIST_NAME_MAX}
          error={nameError && text(nameError)}
          autoFocus
          enterKeyHint="done"
          onSubmit={keyboard.hide}
          button={
            target && (
              <IconButton
                icon="close"
                size={20}
                accessibilityLabel={text('cancelNewListA11y')}
                onPress={() => {
                  // Back to undefined, not to an empty string, which would keep the field open.
                  // The button is there only with a list to return to.
                  setNewName(undefined);
                  setNameError(undefined);
                }}
              />
            )
          }
        />
      ) : (
        <ListChoice
          label="addingToListLabel"
          lists={[...lists, { id: NEW_LIST, name: text('createNewList') }]}
          value={target.id}
          onSelect={(id) => {
            // The extra entry isn't a list, so its id must not reach the store; it only opens the
            // name field.
            if (id === NEW_LIST) setNewName('');
            else dispatch(setSelectedListId(id));
          }}
        />
      )}
      {variants.length > 0 && (
        <div className={styles.section}>
          <CustomText variant="label" className={styles.label}>
            {text('selectVariantsLabel')}
          </CustomText>
          <div role="group" aria-label={text('selectVariantsLabel')} className={styles.chips}>
            {variants.map((code) => (
              <Chip
                key={code}
                selected={chosen.has(code)}
                icon={chosen.has(code) ? 'check' : undefined}
                onPress={() => toggle(code)}
              >
                {code === DEFAULT_VARIANT_PREF ? text('variantPrimary') : getVariantLabel(code)}
              </Chip>
            ))}
          </div>
        </div>
      )}
      {hasConditions && <ConditionChips value={condition} onChange={setCondition} header />}
      {language && (
        <LanguageSelect
          options={language.codes}
          categoryLanguages={categoryLanguages(language.category)}
          value={languageCode}
          onChange={setPickedLanguage}
        />
      )}
      <div className={styles.quantity}>
        <CustomText variant="label" aria-hidden className={styles.label}>
          {text('qty')}
        </CustomText>
        <QuantityStepper value={quantity} min={1} max={MOST_COPIES} onChange={setQuantity} />
      </div>
      <Button mode="contained" loading={isWaiting} onPress={add}>
        {t('components.bulkEditModal.addNCards', { count: ids.length })}
      </Button>
    </>
  );
}

/** Undefined until the catalogue has answered. */
function useBulkOptions(ids: readonly string[]): BulkOptions | 'failed' | undefined {
  const { data, error } = useReloadableQuery<BulkOptions | undefined>(
    async () => bulkOptions(ids, await getItemPrintingsByIds(ids)),
    undefined,
    [ids],
  );
  // An error outweighs any data, so `add` reports the failure instead of going on.
  return error ? 'failed' : data;
}
