/*
 * A menu that sets the view mode of card lists and the time window of their price changes. The
 * mode shown comes from the parent, the window from the store. A chosen mode is given to the
 * parent first and then dispatched, while a chosen window is only dispatched. Being memoized, the
 * component skips renders of its parent as long as its props stay the same, which needs a stable
 * sendOptions.
 */
import { memo } from 'react';
import { setChangeWindow, setViewMode } from '@app/actions/collectionActions';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { AnchoredMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { PortfolioRangeMenu } from '@app/components/market/TimeframeMenu';
import { CHANGE_WINDOWS, toChangeWindow } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { toViewMode, VIEW_MODES, type ViewMode } from './cardGridLayout';
import styles from './controls.module.css';

/**
 * Icons for the rows of the menu. The button that opens it keeps one fixed icon in all modes and
 * names the current mode in its accessibility label. The record type makes a new view mode without
 * an icon a type error.
 */
const ICONS: Readonly<Record<ViewMode, GlyphName>> = {
  grid: 'view-comfy-outline',
  gridDetails: 'view-grid-outline',
  list: 'view-list-outline',
};

interface Props {
  viewMode: ViewMode;
  /** Told of another mode before it is remembered for all lists. */
  sendOptions?: (viewMode: ViewMode) => void;
  size?: number;
}

/** Chooses how card lists look, and over what time their price changes reach. */
export const ViewModeController = memo(({ viewMode, sendOptions, size = 24 }: Props) => {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // One value shared by the range menus in the rows for gridDetails and list. Choosing a window
  // there doesn't change the view mode. The plain grid row has no such menu.
  const changeWindow = toChangeWindow(useAppState(({ listReducer }) => listReducer.changeWindow));
  // A value that is none of the known modes counts as grid, so one row is always marked as
  // selected.
  const current = toViewMode(viewMode);
  const nameOf = (mode: ViewMode) => t(`components.viewModeController.${mode}`);

  const choose = (mode: ViewMode) => {
    // Pressing the mode that is already in use closes the menu and does nothing more: the parent
    // isn't told and nothing is dispatched.
    if (mode === current) return;
    sendOptions?.(mode);
    dispatch(setViewMode(mode));
  };

  return (
    <AnchoredMenu
      minWidth={180}
      anchor={({ expanded, onOpen }) => (
        <IconButton
          icon="view-grid-outline"
          size={size}
          accessibilityLabel={t('components.viewModeController.a11y', { mode: nameOf(current) })}
          aria-haspopup="menu"
          aria-expanded={expanded}
          onPress={onOpen}
        />
      )}
    >
      {(close) => (
        <>
          <CustomText as="div" variant="label" className={styles.menuTitle} role="presentation">
            {t('components.viewModeController.label')}
          </CustomText>
          {VIEW_MODES.map((mode) => (
            <div
              key={mode}
              className={styles.mode}
              role="presentation"
              data-selected={mode === current || undefined}
            >
              <Pressable
                role="menuitemradio"
                aria-checked={mode === current}
                tabIndex={-1}
                className={styles.modeButton}
                onPress={() => {
                  // The menu is asked to close before the mode changes, since the change can
                  // render the toolbar and the list anew. It closes for the current mode too,
                  // because choose returns early only after this.
                  close();
                  choose(mode);
                }}
              >
                <MaterialDesignIcons name={ICONS[mode]} size={20} />
                <CustomText numberOfLines={1}>{nameOf(mode)}</CustomText>
              </Pressable>
              {mode !== 'grid' && (
                <PortfolioRangeMenu
                  selected={changeWindow}
                  timeframes={CHANGE_WINDOWS}
                  onSelect={(chosen) => dispatch(setChangeWindow(chosen))}
                  outlined={false}
                  fitMenuWidth
                  isMenuItem
                />
              )}
              <span className={styles.mark}>
                {mode === current && <MaterialDesignIcons name="check" size={20} />}
              </span>
            </div>
          ))}
        </>
      )}
    </AnchoredMenu>
  );
});
// The arrow function is passed straight to memo and so has no name of its own. This one is what
// React's developer tools and warnings show.
ViewModeController.displayName = 'ViewModeController';
