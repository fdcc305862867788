/*
 * Lists the watchlists for one item, each with a tick that adds or removes the item, a star for
 * the default and the versions watched, and lets a new watchlist be made with the item on it.
 * Ticks and stars hold no state of their own: a press dispatches an action, and the hooks that
 * read the records bring the result back. Before each dispatch come the tap guard, which the whole
 * sheet shares, and then the check of the network.
 */
import { useState } from 'react';
import {
  addToWatchlist,
  createWatchlist,
  removeFromWatchlist,
  setDefaultWatchlist,
} from '@app/actions/collectionActions';
import { WATCHED_COLOR } from '@app/components/cards/icons/colors';
import { isBareVersion, versionLine } from '@app/components/cards/versionTexts';
import { sheetStyles } from '@app/components/entry/sheetPieces';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { useItem, useVariantTypesVersion } from '@app/lib/catalog/hooks';
import { useTranslation } from '@app/lib/i18n';
import { keepPlaces } from '@app/lib/lists/ordering';
import { onlineOrRefuse } from '@app/lib/network';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import { openWatchlistVersion } from '@app/lib/sheets/watchlistVersion';
import { useItemEntries } from '@app/lib/userData/hooks';
import type { WatchlistRecord } from '@app/lib/userData/records';
import { nextTempId } from '@app/store/sync/pending';
import { useAppDispatch } from '@app/store/useAppState';
import type { WatchlistPickerPayload } from '.';
import { useSortedWatchlists, type SortedWatchlist } from './useSortedWatchlists';
import { useTapGuard } from './useTapGuard';
import styles from './watchlists.module.css';
import { WATCHLIST_NAME_MAX } from './WatchlistNameDialog';

/** Decides for one item on which watchlists it stands, and in which versions. */
export default function WatchlistPickerSheet(props: HostedSheetProps<WatchlistPickerPayload>) {
  const { t } = useTranslation();
  return (
    <HostedSheet
      {...props}
      Content={Picker}
      accessibilityLabel={t('components.watchlist.pickerTitle')}
      testID="watchlist-picker-sheet"
    />
  );
}

function Picker({ request: { itemId }, close }: SheetContentProps<WatchlistPickerPayload>) {
  const { t } = useTranslation();
  const watchlists = useHeldPlaces(useSortedWatchlists());
  // One guard serves all rows and the form, so each control passes a text of its own, such as
  // "row" or "star" followed by the watchlist's id.
  const accepts = useTapGuard();
  return (
    <div className={sheetStyles.content}>
      <CustomText as="h2" className={sheetStyles.title}>
        {t('components.watchlist.pickerTitle')}
      </CustomText>
      {/* Notices stand above the rows, since a change is told at once and the next tap may be meant for the same one. */}
      {watchlists.length > 0 && (
        <>
          <CustomText as="p" variant="bodySmall" className={styles.subtle}>
            {t('components.watchlist.pickerHint')}
          </CustomText>
          <div ref={keepNoticesAbove} className={styles.rows}>
            {watchlists.map(({ watchlist, count }) => (
              <Row key={watchlist.id} watchlist={watchlist} count={count} itemId={itemId} accepts={accepts} />
            ))}
          </div>
        </>
      )}
      <div ref={keepNoticesAbove} className={styles.end}>
        <Create itemId={itemId} isFirst={watchlists.length === 0} accepts={accepts} />
        <Button mode="contained" onPress={close}>
          {t('buttons.done')}
        </Button>
      </div>
    </div>
  );
}

/** A tick may change the order that the rows were sorted in, and the next tap is meant for the same row. */
function useHeldPlaces(sorted: readonly SortedWatchlist[]): SortedWatchlist[] {
  const ids = sorted.map(({ watchlist }) => watchlist.id);
  // Only the first render takes the sorted order as it is. Afterwards the places are worked out
  // from those shown last, until the picker is mounted anew.
  const [shown, setShown] = useState(ids);
  const places = keepPlaces(shown, ids);
  // Compared as joined text, in which ['a', 'b'] is 'a,b', since an array with the same ids may
  // still be another object. Setting the state for each new object could make this render repeat
  // without end.
  if (String(places) !== String(shown)) setShown(places);
  // Just the order is held: names and counts come from the latest records. Each place must be one
  // of the ids, since a missing one has the index -1 and yields undefined, on which the rows would
  // fail.
  return places.map((id) => sorted[ids.indexOf(id)]!);
}

interface RowProps {
  watchlist: WatchlistRecord;
  /** The number of cards on the watchlist. */
  count: number;
  itemId: string;
  accepts: (control: string) => boolean;
}

function Row({ watchlist: { id, name, isDefault }, count, itemId, accepts }: RowProps) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const entries = useItemEntries(id, itemId);
  // An item can have several entries on one watchlist, one for each version, so the box stays
  // ticked until the last of them is gone.
  const isOn = entries.length > 0;
  const details = [t('components.watchlist.itemCount', { count })];
  if (isDefault) details.push(t('components.watchlist.default'));

  function toggle() {
    // A tap that the guard drops ends here, before the network is asked.
    if (!accepts(`row ${id}`) || !onlineOrRefuse()) return;
    if (!isOn) return dispatch(addToWatchlist(id, itemId));
    // Removing several versions, or one with details of its own, offers "Undo", since they took some choosing.
    const isPlain = entries.length === 1 && isBareVersion(entries[0]!);
    // One bare entry makes isPlain true and passes false. Two entries, or a single one with
    // details, pass true.
    dispatch(removeFromWatchlist(id, itemId, !isPlain));
  }

  return (
    <div className={styles.row}>
      <Pressable
        role="checkbox"
        aria-checked={isOn}
        accessibilityLabel={[name, ...details].join(', ')}
        className={styles.tick}
        onPress={toggle}
      >
        {isOn ? (
          <MaterialDesignIcons name="checkbox-marked" color="var(--primary)" />
        ) : (
          <MaterialDesignIcons name="checkbox-blank-outline" color="var(--subtle-text)" />
        )}
        <span className={styles.rowText}>
          <CustomText numberOfLines={1}>{name}</CustomText>
          <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
            {details.join(' · ')}
          </CustomText>
        </span>
      </Pressable>
      <IconButton
        icon={isDefault ? 'star' : 'star-outline'}
        size={22}
        color={isDefault ? WATCHED_COLOR : 'var(--subtle-text)'}
        accessibilityLabel={t(`components.watchlist.${isDefault ? 'clearDefault' : 'setDefault'}`)}
        onPress={() => {
          // Pressing the star of the present default passes null, which clears it instead of
          // naming another.
          if (accepts(`star ${id}`) && onlineOrRefuse()) dispatch(setDefaultWatchlist(isDefault ? null : id));
        }}
      />
      {isOn && <Versions watchlistId={id} itemId={itemId} />}
    </div>
  );
}

/**
 * Stands under a ticked row only. A press on an entry opens the version sheet for that entry,
 * which is found again by its clientId; the last button opens it for another version. Nothing is
 * changed here, so neither the tap guard nor the network is asked: the other sheet checks before
 * it saves a change.
 */
function Versions({ watchlistId, itemId }: { watchlistId: string; itemId: string }) {
  const { t } = useTranslation();
  const { item } = useItem(itemId);
  const entries = useItemEntries(watchlistId, itemId);
  useVariantTypesVersion();
  // True from two printings on. With one, or while there is no item yet, it is false.
  const hasPrintings = (item?.variants.length ?? 0) > 1;
  return (
    <div className={styles.versions}>
      {entries.map((entry) => (
        <Pressable
          key={entry.clientId}
          className={styles.version}
          onPress={() =>
            openWatchlistVersion({ mode: 'edit', watchlistId, itemId, clientId: entry.clientId })
          }
        >
          <CustomText variant="bodySmall" numberOfLines={1}>
            {versionLine(t, entry, hasPrintings)}
          </CustomText>
          <MaterialDesignIcons name="chevron-right" size={18} />
        </Pressable>
      ))}
      <Pressable
        className={styles.version}
        data-accented=""
        onPress={() => openWatchlistVersion({ mode: 'add', watchlistId, itemId })}
      >
        <MaterialDesignIcons name="plus" size={18} />
        <CustomText variant="bodySmall" numberOfLines={1}>
          {t('components.watchlist.version.add')}
        </CustomText>
      </Pressable>
    </div>
  );
}

interface CreateProps extends Pick<RowProps, 'itemId' | 'accepts'> {
  /** There is no watchlist yet, so there is nothing else to do here. */
  isFirst: boolean;
}

function Create({ itemId, isFirst, accepts }: CreateProps) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // Says that the button has opened the field. While isFirst holds, the field is shown without it,
  // but then it isn't focused by itself and has no button to cancel.
  const [isCreating, setCreating] = useState(false);
  const [name, setName] = useState('');
  const wanted = name.trim();

  const stop = () => {
    setCreating(false);
    setName('');
  };
  function create() {
    // An empty name is stopped first, so Enter in an empty field doesn't reach the guard. After a
    // refusal the text stays for another try.
    if (!wanted || !accepts('create') || !onlineOrRefuse()) return;
    // The item goes along in the same action, so no second one has to wait for the new watchlist's
    // id.
    dispatch(createWatchlist({ tempId: nextTempId(), name: wanted, makeDefault: false, addItemId: itemId }));
    stop();
  }

  if (!isCreating && !isFirst)
    return (
      <Pressable className={styles.new} onPress={() => setCreating(true)}>
        <MaterialDesignIcons name="plus" />
        {t('components.watchlist.newTitle')}
      </Pressable>
    );
  return (
    <div className={styles.creating}>
      <TextField
        label={t('components.watchlist.newPlaceholder')}
        value={name}
        onChangeText={setName}
        maxLength={WATCHLIST_NAME_MAX}
        enterKeyHint="done"
        onSubmit={create}
        autoFocus={isCreating}
        className={styles.field}
      />
      <IconButton
        icon="check"
        color={wanted ? 'var(--primary-text)' : undefined}
        disabled={!wanted}
        accessibilityLabel={t('components.watchlist.create')}
        onPress={create}
      />
      {isCreating && <IconButton icon="close" accessibilityLabel={t('buttons.cancel')} onPress={stop} />}
    </div>
  );
}
