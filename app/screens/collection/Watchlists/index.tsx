/** All watchlists of the user. */
import { useId, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { createWatchlist } from '@app/actions/collectionActions';
import { AnalyticsEntryRow, EntryRows } from '@app/components/analytics/EntryRows';
import { WATCHED_COLOR } from '@app/components/cards/icons/colors';
import { usePullToSync } from '@app/components/lists/usePullToSync';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { ScrollView } from '@app/components/ui/scroll';
import type { MenuAction } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { useSortedWatchlists, type SortedWatchlist } from '@app/components/watchlists/useSortedWatchlists';
import { useWatchlistActions } from '@app/components/watchlists/useWatchlistActions';
import { WatchlistNameDialog } from '@app/components/watchlists/WatchlistNameDialog';
import { useTranslation } from '@app/lib/i18n';
import { tellDone } from '@app/lib/notices/tellDone';
import { useWatchlist } from '@app/lib/userData/hooks';
import { nextTempId } from '@app/store/sync/pending';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { resolveAlias } from '@app/store/sync/keys';
import { classNames } from '@app/utils/classNames';
import { liveValue } from '@app/utils/liveValue';
import styles from './Watchlists.module.css';

/**
 * Lists the watchlists and holds the state for naming a new one and for the options of an existing
 * one. There is a single menu and a single set of dialogs for all rows; a row just reports its id,
 * and the actions are built for that watchlist.
 */
export default function Watchlists() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const watchlists = useSortedWatchlists();
  // Created once and kept for the life of the screen. The scroll view and the header shadow share
  // it directly, so scrolling doesn't need a state update here.
  const [scrollY] = useState(() => liveValue(0));
  const [isNaming, setNaming] = useState(false);
  const newTitle = t('components.watchlist.newTitle');

  // The id and the open flag are kept apart on purpose: closing resets just the flag, so the
  // watchlist stays chosen for an action or dialog that outlives the menu.
  const [menu, setMenu] = useState({ watchlistId: '', isOpen: false });
  const closeMenu = () => setMenu({ ...menu, isOpen: false });
  // The remembered id may be a temporary one that has been replaced since the long press, so it is
  // resolved before the lookup.
  const menuId = useAppState(({ tempReducer }) => resolveAlias(tempReducer.idAliases, menu.watchlistId));
  // Undefined before the first long press and when the watchlist is gone. The menu checks for this
  // and stays closed then, even if its flag is still set.
  const chosen = useWatchlist(menuId);
  // The dialogs are rendered beside the menu, not inside it, so they don't vanish when it closes.
  const { actions, dialogs } = useWatchlistActions(chosen, { withShare: true });

  // The analytics entry needs at least one watchlist with something in it: counts of 0 and 3 show
  // it, 0 and 0 don't. The empty text depends on the number of watchlists instead, so it doesn't
  // appear for lists that exist but are empty.
  return (
    <>
      <AppbarHeader
        start={<BackAction />}
        end={<IconButton icon="plus" accessibilityLabel={newTitle} onPress={() => setNaming(true)} />}
      >
        <HeaderTitleBlock title={t('components.watchlist.sectionTitle')} />
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      <ScrollView {...usePullToSync()} scrollY={scrollY} contentClassName={styles.content}>
        <EntryRows>
          {watchlists.some(({ count }) => count > 0) && <AnalyticsEntryRow allWatchlists />}
        </EntryRows>
        {watchlists.map((sorted) => (
          <Row
            key={sorted.watchlist.id}
            {...sorted}
            onOptions={() => setMenu({ watchlistId: sorted.watchlist.id, isOpen: true })}
          />
        ))}
        {watchlists.length === 0 && (
          <CustomText as="p" role="status" className={styles.empty}>
            {t('components.watchlist.empty')}
          </CustomText>
        )}
      </ScrollView>
      <WatchlistNameDialog
        visible={isNaming}
        title={newTitle}
        onDismiss={() => setNaming(false)}
        onSubmit={(name, isPrivate) => {
          // The dialog closes right away, and the confirmation follows the dispatch without
          // looking at its result.
          setNaming(false);
          // The temporary id identifies the new watchlist from the start. This is why ids kept in
          // state or in a route go through resolveAlias before they are used.
          dispatch(createWatchlist({ tempId: nextTempId(), name, makeDefault: false, isPrivate }));
          tellDone();
        }}
      />
      <Menu
        visible={menu.isOpen && chosen !== undefined}
        title={chosen?.name ?? ''}
        actions={actions}
        onDismiss={closeMenu}
      />
      {dialogs}
    </>
  );
}

/**
 * One watchlist in the list. A press opens it, while a long press calls onOptions, which opens the
 * shared menu for this row.
 */
function Row({ watchlist, count, onOptions }: SortedWatchlist & { onOptions: () => void }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { id, name, isDefault, isPrivate } = watchlist;
  const contents = t('components.watchlist.itemCount', { count });
  // The label is spoken in place of the row's content, so what the star and the lock show has to
  // be put into words here. Parts that don't apply are false and get filtered out: a public
  // watchlist that isn't the default is read as its name and its item count.
  const spoken = [
    t('components.watchlist.openA11y', { name }),
    isDefault && t('components.watchlist.default'),
    isPrivate && t('components.watchlist.privateA11y'),
    contents,
  ];
  return (
    <div className={styles.row}>
      <Pressable
        {...useLongPress(onOptions)}
        accessibilityLabel={spoken.filter(Boolean).join(', ')}
        aria-description={t('components.watchlist.optionsA11y')}
        className={styles.open}
        onPress={() => navigate('Watchlist', { watchlistId: id })}
      >
        {isDefault ? (
          <MaterialDesignIcons name="star" color={WATCHED_COLOR} />
        ) : (
          <MaterialDesignIcons name="star-outline" color="var(--subtle-text)" />
        )}
        <CustomText numberOfLines={1} className={styles.name}>
          {name}
        </CustomText>
        {isPrivate && <MaterialDesignIcons name="lock-outline" size={16} color="var(--subtle-text)" />}
        <CustomText variant="bodySmall" className={styles.count}>
          {contents}
        </CustomText>
      </Pressable>
    </div>
  );
}

interface MenuProps {
  visible: boolean;
  title: string;
  /**
   * The titles double as React keys, so they have to differ from one another.
   */
  actions: readonly MenuAction[];
  onDismiss: () => void;
}

/** The menu that a long press opens. */
function Menu({ visible, title, actions, onDismiss }: MenuProps) {
  // Links the dialog to its heading, so that screen readers announce it by the watchlist's name.
  const id = useId();
  return (
    <Modal visible={visible} onDismiss={onDismiss} aria-labelledby={id}>
      <CustomText
        as="h2"
        id={id}
        variant="title"
        numberOfLines={1}
        className={classNames(dialogStyles.title, styles.title)}
      >
        {title}
      </CustomText>
      <div className={styles.actions}>
        {actions.map(({ title: label, icon, destructive, onPress }) => (
          <Pressable
            key={label}
            className={styles.action}
            data-destructive={destructive ? '' : undefined}
            onPress={() => {
              // Closes the menu before the action runs, so that a dialog opened by the action
              // doesn't end up behind it. Since closing keeps the watchlist chosen, the action
              // still has its target.
              onDismiss();
              onPress();
            }}
          >
            <MaterialDesignIcons name={icon} />
            {label}
          </Pressable>
        ))}
      </div>
    </Modal>
  );
}
