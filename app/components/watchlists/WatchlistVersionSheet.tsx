/*
 * Edits one version in which a watchlist watches an item, or adds another. Version turns the ids
 * of the request into live records and closes the sheet when they are gone, while Editor holds the
 * choice that is being made. From this choice a version is derived at each render, and from the
 * version the price, the clash with other entries and whether it can be saved. Changes are
 * dispatched after the network check and through finish, which lets one action pass and then
 * closes the sheet.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  addToWatchlist,
  removeWatchlistEntry,
  setWatchlistEntryVersion,
} from '@app/actions/collectionActions';
import { watchVersionUsd } from '@app/components/cards/useWatchedVersions';
import { pickCompany } from '@app/components/entry/entryForm';
import { GradeFields } from '@app/components/entry/GradeFields';
import { ItemTile, SheetActions, sheetStyles } from '@app/components/entry/sheetPieces';
import { Button } from '@app/components/ui/Button';
import { Chip } from '@app/components/ui/Chip';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { FieldError } from '@app/components/ui/TextField';
import { useItem, useVariantTypesVersion } from '@app/lib/catalog/hooks';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import { useFxVersion } from '@app/lib/currency';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import type { WatchlistVersionPayload } from '@app/lib/sheets/watchlistVersion';
import { sameWatchVersion } from '@app/lib/userData/fields';
import { useItemEntries, useWatchlist } from '@app/lib/userData/hooks';
import type { WatchlistEntry, WatchlistRecord } from '@app/lib/userData/records';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { candidateOf, choiceOf, firstFreeVersion } from './versionChoice';
import styles from './watchlists.module.css';

/** Chooses the printing and the grade in which a watchlist watches an item. */
export default function WatchlistVersionSheet(props: HostedSheetProps<WatchlistVersionPayload>) {
  const { t } = useTranslation();
  const title = props.request?.mode === 'edit' ? 'title' : 'add';
  return (
    <HostedSheet
      {...props}
      Content={Version}
      accessibilityLabel={t(`components.watchlist.version.${title}`)}
      testID="watchlist-version-sheet"
    />
  );
}

function Version({ request, close }: SheetContentProps<WatchlistVersionPayload>) {
  const { item, loading } = useItem(request.itemId);
  // The request keeps the id that it was opened with, while the aliases in the store may change
  // under the open sheet. Resolving the id in the selector keeps the hooks below on the same
  // watchlist.
  const watchlistId = useAppState(({ tempReducer }) =>
    resolveAlias(tempReducer.idAliases, request.watchlistId),
  );
  const watchlist = useWatchlist(watchlistId);
  const entries = useItemEntries(watchlistId, request.itemId);
  const edited =
    request.mode === 'edit' ? entries.find(({ clientId }) => clientId === request.clientId) : undefined;

  // Another device may have removed the entry or the whole watchlist.
  const isGone = !watchlist || (request.mode === 'edit' && !edited) || (!item && !loading);
  // An effect event calls the latest close without being a dependency, so the effect runs when
  // isGone changes and not whenever close is another function.
  const leave = useEffectEvent(close);
  useEffect(() => {
    if (isGone) leave();
  }, [isGone]);

  // While the item loads, isGone is false: nothing is drawn, but the sheet stays open. Testing
  // isGone here also matters for an edit whose entry has vanished, since without an entry the
  // editor would turn into the form for adding until the sheet is closed.
  if (!item || !watchlist || isGone) return null;
  return <Editor item={item} watchlist={watchlist} entries={entries} edited={edited} close={close} />;
}

interface EditorProps {
  item: CatalogItem;
  watchlist: WatchlistRecord;
  /** All versions of the item on the watchlist. */
  entries: readonly WatchlistEntry[];
  /** Without an entry, another version is added. */
  edited: WatchlistEntry | undefined;
  close: () => void;
}

function Editor({ item, watchlist, entries, edited, close }: EditorProps) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Called for the re-rendering: labels and prices come from plain functions, which can't tell
  // React that what they read has changed.
  useVariantTypesVersion();
  useFxVersion();
  const text = (key: string) => t(`components.watchlist.version.${key}`);

  // Worked out at the first render alone, so entries that change meanwhile don't overwrite what
  // was chosen. If one of them comes to clash with it, isTaken shows that at the next render.
  const [choice, setChoice] = useState(() => choiceOf(edited ?? firstFreeVersion(item, entries)));
  // A patch is laid over the choice of this render, so of two calls in one handler the second
  // would undo the first. Fields that belong together go in one patch, as the grade's name and
  // number do.
  const change = (patch: Partial<typeof choice>) => setChoice({ ...choice, ...patch });
  const version = candidateOf(choice, item);
  // The edited entry is left out, or it would clash with itself as long as nothing is changed.
  const isTaken =
    version !== null &&
    entries.some((entry) => entry.clientId !== edited?.clientId && sameWatchVersion(entry, version));
  // Without a version this is null and a dash is shown. A version that yields no formatted price
  // gets the text for that instead.
  const price =
    version && (formatConvertedPrice(watchVersionUsd(item, version), currency) ?? text('noPrice'));

  // A ref changes at once, whereas state would still be false for a second tap before the next
  // render.
  const isDone = useRef(false);
  function finish(act: () => void) {
    if (isDone.current) return;
    isDone.current = true;
    act();
    close();
  }

  function save() {
    if (!version || isTaken) return;
    // Choosing the same version again just closes the sheet, offline too. For a change the network
    // is asked before finish, so a refusal leaves the sheet open and another try possible.
    const isChange = !edited || !sameWatchVersion(edited, version);
    if (isChange && !onlineOrRefuse()) return;
    finish(() => {
      if (!edited) dispatch(addToWatchlist(watchlist.id, String(item.id), false, version));
      else if (isChange) dispatch(setWatchlistEntryVersion(watchlist.id, edited.clientId, version));
    });
  }

  // Printings are offered from two on, and grades only where conditionApplies allows them. A
  // toggle that reports no value is ignored, so either raw or graded stays chosen. Removing
  // doesn't look at the choice, so it works even while that makes no version.
  return (
    <div className={sheetStyles.content}>
      <div className={sheetStyles.titleRow}>
        <CustomText as="h2" numberOfLines={1} className={sheetStyles.title}>
          {text(edited ? 'title' : 'add')}
        </CustomText>
        <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
          {t('components.watchlist.version.on', { name: watchlist.name })}
        </CustomText>
      </div>
      <ItemTile item={item} />
      {item.variants.length > 1 && (
        <div role="group" aria-label={t('components.collectionEntry.variant')} className={styles.chips}>
          <Chip selected={choice.variant === null} onPress={() => change({ variant: null })}>
            {text('anyPrinting')}
          </Chip>
          {item.variants.map((code) => (
            <Chip key={code} selected={choice.variant === code} onPress={() => change({ variant: code })}>
              {getVariantLabel(code)}
            </Chip>
          ))}
        </div>
      )}
      {conditionApplies(item) && (
        <>
          <ToggleButtonGroup
            accessibilityLabel={t('components.grading.filter.title')}
            options={[
              { value: 'raw', label: t('components.grading.entry.raw') },
              { value: 'graded', label: t('components.grading.entry.graded') },
            ]}
            value={choice.graded ? 'graded' : 'raw'}
            onChange={(chosen) => chosen && change({ graded: chosen === 'graded' })}
            equalWidth
            fullWidth
          />
          {choice.graded && (
            <GradeFields
              company={choice.company}
              gradeName={choice.gradeName}
              gradeNumber={choice.gradeNumber}
              onCompany={(company) => change(pickCompany(company))}
              onGrade={({ name, number }) => change({ gradeName: name, gradeNumber: number })}
            />
          )}
        </>
      )}
      <div className={styles.price}>
        <CustomText className={styles.subtle}>{text('price')}</CustomText>
        <CustomText tabular>{price ?? '–'}</CustomText>
      </div>
      <FieldError message={isTaken ? text('exists') : null} />
      {edited && (
        <Button
          icon="delete-outline"
          className={styles.destructive}
          onPress={() =>
            onlineOrRefuse() &&
            finish(() => dispatch(removeWatchlistEntry(watchlist.id, edited.clientId, true)))
          }
        >
          {text('remove')}
        </Button>
      )}
      <SheetActions onCancel={close} onSave={save} saveDisabled={!version || isTaken} />
    </div>
  );
}
