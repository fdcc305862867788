/*
 * Draws one card's collection rows as sections, one for each list group, and mounts these sections
 * in batches so that a long set doesn't hold up the first render. CollectionLists keeps the number
 * of mounted groups and raises it after a commit; each section draws its list's heading and hands
 * its rows on to be drawn one by one. A press leads to one of three places: the list's name opens
 * the list's screen, the pencil selects the list and then calls onEdit, and a row opens the entry
 * sheet in edit mode. The item may be undefined, and printing and condition are then left out of
 * the rows.
 */
import { memo, startTransition, useEffect, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { setSelectedListId } from '@app/actions/collectionActions';
import { LanguageBadge, languageName } from '@app/components/catalog/CardLanguage';
import { GradeBadge } from '@app/components/cards/GradeBadge';
import { gradeA11yLabel } from '@app/components/cards/gradeLabels';
import {
  conditionApplies,
  ConditionBadge,
  conditionNameKey,
  entryRowA11yLabel,
  shownCondition,
} from '@app/components/catalog/Condition';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { copyValueUsd } from '@app/lib/prices/cardValues';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import { openEntrySheet } from '@app/lib/sheets/entry';
import { formatConvertedPrice, formatLocaleNumber, useTranslation, type Translate } from '@app/lib/i18n';
import { useListIndex } from '@app/lib/userData/hooks';
import type { groupRowsByList } from '@app/lib/userData/plainCopies';
import type { CollectionRow } from '@app/lib/userData/records';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './Collection.module.css';

type Group = ReturnType<typeof groupRowsByList>[number];

interface Props {
  groups: readonly Group[];
  item: CatalogItem | undefined;
  /** Opens the tab that adds copies, once the pressed list has become the one that they go to. */
  onEdit: () => void;
}

/** More than a screen has room for. */
const LISTS_AT_ONCE = 12;

/**
 * Every entry of the card, under the list that it is in. A card may be in hundreds of lists, so those below the screen
 * follow little by little.
 */
export function CollectionLists({ groups, item, onEdit }: Props) {
  // Groups carry only a list id, so the name is looked up here. An id that the index doesn't hold
  // gives an empty name, and the section is still drawn.
  const { byId } = useListIndex();
  const [drawn, setDrawn] = useState(LISTS_AT_ONCE);
  // With 30 groups the count goes 12, 24, 36 and stops there, since 36 is not below 30; slice
  // copes with an end beyond the array. If more groups arrive later, this turns true again and the
  // batches go on.
  const isMissing = drawn < groups.length;
  // One batch is added for each run. The new count is a dependency, so the commit of one batch
  // starts the next, and the transition lets React put urgent updates, such as a press, ahead of
  // this rendering.
  useEffect(() => {
    if (isMissing) startTransition(() => setDrawn(drawn + LISTS_AT_ONCE));
  }, [isMissing, drawn]);
  return groups
    .slice(0, drawn)
    .map((group) => (
      <ListEntries
        key={group.listId}
        group={group}
        name={byId.get(group.listId)?.name ?? ''}
        item={item}
        onEdit={onEdit}
      />
    ));
}

interface ListProps extends Pick<Props, 'item' | 'onEdit'> {
  group: Group;
  name: string;
}

/**
 * The memo pays off while batches arrive: such a render changes only the count, the group objects
 * and the other props stay the same, and so the sections already mounted are skipped.
 */
const ListEntries = memo(function ListEntries({ group: { listId, rows }, name, item, onEdit }: ListProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const dispatch = useAppDispatch();
  return (
    <section className={styles.list}>
      <div className={styles.listRow}>
        <Pressable
          accessibilityLabel={t('components.collectionContainer.openListA11y', { name })}
          className={styles.listName}
          onPress={() => navigation.navigate('CollectionList', { listId })}
        >
          <CustomText dir="auto" numberOfLines={1}>
            {name}
          </CustomText>
          <MaterialDesignIcons name="chevron-right" size={22} />
        </Pressable>
        <IconButton
          icon="pencil"
          size={22}
          accessibilityLabel={t('components.collectionContainer.editInListA11y', { name })}
          onPress={() => {
            // Must come before onEdit, which counts on this list being the selected one by the
            // time it runs.
            dispatch(setSelectedListId(listId));
            onEdit();
          }}
        />
      </div>
      {rows.map((row) => (
        <EntryRow key={row.clientId} row={row} item={item} />
      ))}
    </section>
  );
});

function EntryRow({ row, item }: { row: CollectionRow; item: CatalogItem | undefined }) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const value = formatConvertedPrice(copyValueUsd(row, item), currency);
  // Empty for a card without variants as well as for a missing item; the printing line is then not
  // drawn and the spoken label gets an empty string.
  const printing = item && item.variants.length > 0 ? getVariantLabel(row.variant) : '';
  const hasCondition = item !== undefined && conditionApplies(item);
  // Filtering drops what is missing before the join, so a row with a value but no language has no
  // stray dot in front, and one with neither gives an empty string.
  const extra = [row.language && languageName(t, row.language), value].filter(Boolean).join(' · ');
  return (
    <Pressable
      accessibilityLabel={entryRowA11yLabel(
        t,
        printing,
        stateText(t, row, hasCondition),
        row.quantity,
        extra,
      )}
      className={styles.entry}
      onPress={() => openEntrySheet({ mode: 'edit', itemId: row.itemId, clientId: row.clientId })}
    >
      {printing && (
        <CustomText numberOfLines={2} className={styles.entryPrinting}>
          {printing}
        </CustomText>
      )}
      <span className={styles.entryFacts}>
        {row.grade && <GradeBadge grade={row.grade} />}
        {!row.grade && hasCondition && <ConditionBadge condition={shownCondition(row.condition)} />}
        {row.language && <LanguageBadge code={row.language} />}
        <CustomText tabular>{`×${formatLocaleNumber(row.quantity)}`}</CustomText>
      </span>
      <CustomText tabular className={styles.entryValue}>
        {value ?? '–'}
      </CustomText>
      <MaterialDesignIcons name="pencil-outline" size={16} />
    </Pressable>
  );
}

/**
 * Puts the row's state into words by the same choice as the badges: a grade wins, and the
 * condition counts only for an ungraded row of a card that has conditions. A grade without a
 * certificate number gives its label alone, with no trailing comma.
 */
function stateText(t: Translate, { grade, condition }: CollectionRow, hasCondition: boolean): string {
  if (!grade) return hasCondition ? t(conditionNameKey(shownCondition(condition))) : '';
  const certificate = grade.cert && `${t('components.grading.entry.certNumber')} ${grade.cert}`;
  return [gradeA11yLabel(grade), certificate].filter(Boolean).join(', ');
}
