/*
 * Adds the selected cards to a watchlist or removes them from one. Both buttons go through one
 * function, which either sends the command, creates a watchlist first, or switches the tab to a
 * list of choices. A tap on a choice calls the same function again, now with an id, so that the
 * question isn't asked twice. The commands run through the dialog's shared task, which lets one at
 * a time through.
 */
import { useState } from 'react';
import {
  createWatchlist,
  syncUserData,
  watchlistBulkAdd,
  watchlistBulkRemove,
} from '@app/actions/collectionActions';
import { WATCHED_COLOR } from '@app/components/cards/icons/colors';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useSortedWatchlists } from '@app/components/watchlists/useSortedWatchlists';
import { WatchlistNameDialog } from '@app/components/watchlists/WatchlistNameDialog';
import { useTranslation } from '@app/lib/i18n';
import { pickBulkWatchlistTarget } from '@app/lib/lists/ordering';
import { notify } from '@app/lib/notices';
import { useWatchlists } from '@app/lib/userData/hooks';
import { useUserDataReady } from '@app/lib/userData/joinHooks';
import { resolveAlias } from '@app/store/sync/keys';
import { nextTempId } from '@app/store/sync/pending';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './BulkEdit.module.css';
import { useTask } from './useBulkTask';

type Mode = 'add' | 'remove';

/** Watches the selected cards, or no longer does. It asks for the watchlist only where that isn't clear. */
export function WatchlistTab({ sourceWatchlistId }: { sourceWatchlistId: string | undefined }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { ids, isWaiting, run } = useTask();
  const watchlists = useWatchlists();
  const isReady = useUserDataReady();
  // Resolved through the aliases so that it can be compared with the ids of the current
  // watchlists; without a source it stays undefined.
  const source = useAppState(
    ({ tempReducer }) => sourceWatchlistId && resolveAlias(tempReducer.idAliases, sourceWatchlistId),
  );
  // Undefined shows the two buttons. A mode shows the choices instead and remembers what to do
  // with the one that is picked.
  const [choosing, setChoosing] = useState<Mode>();
  const [isNaming, setNaming] = useState(false);

  // Creates a watchlist and fills it as one task. If the task refuses to start, because another
  // one waits or the device is offline, neither command is dispatched.
  function addToNew(name: string, options: { makeDefault: boolean; isPrivate?: boolean }) {
    run((answer) => {
      // The temporary id lets the cards be added without waiting for the new watchlist's real id.
      // Creation has to be dispatched first, because the second command refers to it. Only the
      // second gets the answer callback, so the task ends with the adding.
      const tempId = nextTempId();
      dispatch(createWatchlist({ tempId, name, ...options }));
      dispatch(watchlistBulkAdd(tempId, ids, answer));
    });
  }

  // Finds the target and acts on it. With a source "w1", pressing add opens the choices without
  // "w1"; a tap on "w2" calls this again with "w2", skips the picking and sends watchlistBulkAdd
  // for "w2". Removing passes the source on to the picking function instead of asking at once.
  function act(mode: Mode, chosen?: string) {
    // Cards of a watchlist are added to another one.
    if (mode === 'add' && !chosen && source) return setChoosing(mode);
    const target = chosen
      ? ({ kind: 'watchlist', watchlistId: chosen } as const)
      : pickBulkWatchlistTarget(watchlists, isReady, source);
    // Each case returns, and only the last two can start a task.
    switch (target.kind) {
      case 'choose':
        return setChoosing(mode);
      case 'loading':
        // Nothing is sent or remembered here: a sync is started, and the user has to press the
        // button again once the data is there.
        notify({ messageKey: 'toasts:collection.stillLoading' });
        return void dispatch(syncUserData('loading'));
      case 'create':
        // There is no watchlist to remove from, so none is created for it.
        if (mode === 'remove') return notify({ messageKey: 'toasts:collection.nothingChanged' });
        // The first watchlist gets the translated standard name and becomes the default, without
        // asking.
        return addToNew(t('screens:user.watchlist'), { makeDefault: true });
      case 'watchlist': {
        // Both commands take the same arguments, so only the function differs.
        const command = mode === 'add' ? watchlistBulkAdd : watchlistBulkRemove;
        return run((answer) => dispatch(command(target.watchlistId, ids, answer)));
      }
    }
  }

  if (!choosing)
    return (
      <>
        <CustomText as="p" variant="bodySmall" className={styles.label}>
          {t('components.watchlist.bulkDesc')}
        </CustomText>
        <Button mode="contained" loading={isWaiting} onPress={() => act('add')}>
          {t('components.watchlist.addA11y')}
        </Button>
        <Button
          mode="outlined"
          disabled={isWaiting}
          onPress={() => act('remove')}
          className={styles.destructive}
        >
          {t('components.watchlist.removeA11y')}
        </Button>
      </>
    );
  // The choices differ by mode. Adding leaves out the source and offers a row for a new watchlist;
  // removing lists them all and offers no such row. The mode isn't reset when a command is sent,
  // so after a refusal the user is still at the choices and can pick again.
  return (
    <>
      <CustomText variant="label" className={styles.label}>
        {t('components.watchlist.chooseTitle')}
      </CustomText>
      <Choices
        except={choosing === 'add' ? source : undefined}
        onChoose={(watchlistId) => act(choosing, watchlistId)}
        onNew={choosing === 'add' ? () => setNaming(true) : undefined}
      />
      <Button onPress={() => setChoosing(undefined)}>{t('buttons.cancel')}</Button>
      <WatchlistNameDialog
        visible={isNaming}
        title={t('components.watchlist.newTitle')}
        onDismiss={() => setNaming(false)}
        onSubmit={(name, isPrivate) => {
          // The name dialog closes before the command starts, so a refusal leads back to the
          // choices and not to the dialog.
          setNaming(false);
          addToNew(name, { makeDefault: false, isPrivate });
        }}
      />
    </>
  );
}

interface ChoicesProps {
  except: string | undefined;
  onChoose: (watchlistId: string) => void;
  /** Without it there is no row for a new watchlist. */
  onNew?: () => void;
}

function Choices({ except, onChoose, onNew }: ChoicesProps) {
  const { t } = useTranslation();
  // With except undefined no watchlist is filtered out.
  const watchlists = useSortedWatchlists().filter(({ watchlist }) => watchlist.id !== except);
  return (
    <div className={styles.card}>
      {watchlists.map(({ watchlist: { id, name, isDefault }, count }) => (
        <OptionRow
          key={id}
          title={name}
          subtitle={t('components.watchlist.itemCount', { count })}
          spoken={isDefault ? t('components.watchlist.default') : undefined}
          icon={isDefault ? 'star' : 'star-outline'}
          color={isDefault ? WATCHED_COLOR : undefined}
          onPress={() => onChoose(id)}
        />
      ))}
      {onNew && <OptionRow title={t('components.watchlist.newTitle')} icon="plus" onPress={onNew} />}
    </div>
  );
}

interface RowProps {
  title: string;
  subtitle?: string;
  /** Told to screen readers in addition to the texts. */
  spoken?: string;
  icon: GlyphName;
  color?: string;
  onPress: () => void;
}

/**
 * One row of the choices. The spoken label joins the title, the extra words and the subtitle and
 * skips those that are missing: "Wishes", "Default" and "3 cards" give "Wishes, Default, 3 cards",
 * while the row for a new watchlist speaks its title alone.
 */
const OptionRow = ({ title, subtitle, spoken, icon, color, onPress }: RowProps) => (
  <Pressable
    accessibilityLabel={[title, spoken, subtitle].filter(Boolean).join(', ')}
    className={styles.option}
    onPress={onPress}
  >
    <MaterialDesignIcons name={icon} size={20} color={color} />
    <CustomText numberOfLines={1} className={styles.optionTitle}>
      {title}
    </CustomText>
    <CustomText variant="bodySmall" className={styles.label}>
      {subtitle}
    </CustomText>
  </Pressable>
);
