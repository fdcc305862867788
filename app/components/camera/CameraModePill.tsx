/*
 * Shows the current capture mode on a pill and opens a menu to change it. The mode lives in the
 * scanner settings of the store: it is read from there, adapted to what the present tool can
 * offer, and written back by a dispatch. Both opening the menu and choosing from it count as
 * activity and restart the host's battery saver timer.
 */
import { updateSetting } from '@app/actions/scannerActions';
import { MenuHead, MenuOption } from '@app/components/scans/menuPieces';
import type { GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { AnchoredMenu } from '@app/components/ui/SelectMenu';
import { modeOptions, SCANNER_MODE } from '@app/config/scannerSettings';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch } from '@app/store/useAppState';
import { useCameraHostContext } from './CameraHostContext';
import styles from './CameraModePill.module.css';

/**
 * Needs an entry for each mode in `modeOptions`; the menu looks icons up without a fallback.
 */
const ICONS: Readonly<Record<number, GlyphName>> = {
  [SCANNER_MODE.auto]: 'motion-play-outline',
  [SCANNER_MODE.tap]: 'gesture-tap',
  [SCANNER_MODE.binder]: 'book-open-variant-outline',
};

/** How cards are taken, which both camera tools share. Only the scanner reads binder pages. */
export function CameraModePill({ showBinder }: { showBinder?: boolean }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { resetBatterySaverTimer } = useCameraHostContext();
  const stored = useScannerSettings().mode;
  // Without binder support, a stored binder mode is shown as tap. Only the display changes: the
  // setting keeps its binder value, so a tool that does offer it still finds it.
  const mode = stored === SCANNER_MODE.binder && !showBinder ? SCANNER_MODE.tap : stored;
  const modes = modeOptions.filter(({ value }) => showBinder || value !== SCANNER_MODE.binder);
  const labelOf = (label: string) => t(`components.scannerSettings.${label}`);
  // The label falls back to that of the first option if the stored value matches none of the
  // offered modes.
  const current = labelOf(modes.find(({ value }) => value === mode)?.label ?? modeOptions[0]!.label);
  return (
    <AnchoredMenu
      testID="camera-mode"
      minWidth={168}
      anchor={({ expanded, onOpen }) => (
        <Pressable
          accessibilityLabel={t('components.cameraModePill.a11y', { mode: current })}
          aria-description={t('components.cameraModePill.hint')}
          aria-haspopup="menu"
          aria-expanded={expanded}
          className={styles.pill}
          onPress={() => {
            // Comes before the menu opens, so the idle countdown starts afresh when the user
            // begins to choose.
            resetBatterySaverTimer();
            onOpen();
          }}
        >
          {t('components.bottomSheetCards.mode', { mode: current })}
        </Pressable>
      )}
    >
      {(close) => (
        <>
          <MenuHead title={t('components.settingsScannerMenu.mode')} />
          {modes.map(({ value, label }) => (
            <MenuOption
              key={value}
              icon={ICONS[value]!}
              label={labelOf(label)}
              selected={value === mode}
              testID={`camera-mode-item-${value}`}
              onPress={() => {
                close();
                resetBatterySaverTimer();
                // Compares with the mode as shown, not as stored. Pressing the selected entry just
                // closes the menu, even where tap stands in for a stored binder mode.
                if (value !== mode) dispatch(updateSetting('mode', value));
              }}
            />
          ))}
        </>
      )}
    </AnchoredMenu>
  );
}
