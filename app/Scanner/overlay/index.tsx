/*
 * Lays the scanner's controls over the picture and decides by scan mode, loading state and open
 * list which of them appear. The mode comes from the settings, while pausing, idle state and the
 * battery saver's timer belong to the camera host's context. Presses bubble up to CameraControls,
 * which restarts that timer in one place. What the controls can't do themselves, such as taking a
 * photo or opening the list, goes back to the parent through the callbacks.
 */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { toggleTooltipModal } from '@app/actions/scannerActions';
import { CameraActionBar, CameraActionButton } from '@app/components/camera/CameraActionBar';
import { CameraControls } from '@app/components/camera/CameraControls';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { CameraLoadingSpinner } from '@app/components/camera/CameraLoadingSpinner';
import { CameraModePill } from '@app/components/camera/CameraModePill';
import { CameraStatus } from '@app/components/camera/CameraStatus';
import { CameraToolSwitcher } from '@app/components/camera/CameraToolSwitcher';
import { CameraZoomButtons } from '@app/components/camera/CameraZoomButtons';
import { DraggableShutter } from '@app/components/camera/DraggableShutter';
import { ScannerSetPicker } from '@app/components/camera/ScannerSetPicker';
import { TorchButton } from '@app/components/camera/TorchButton';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import { SCANNER_MODE, usesShutter } from '@app/config/scannerSettings';
import { useTranslation } from '@app/lib/i18n';
import { useScanListData } from '@app/lib/scanList';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch } from '@app/store/useAppState';
import { reopenBinderOnboarding } from '../binder/binderOnboarding';
import { LastScannedCard } from './LastScannedCard';
import styles from './overlay.module.css';

interface Props {
  /** The scan list covers the lower part of the screen. */
  isListOpen: boolean;
  /** An introduction covers the camera's whole picture. */
  isCovered: boolean;
  /** The card hashes are still loading, so nothing can be matched yet. */
  isLoading: boolean;
  /**
   * Reached only in modes that use a shutter, and not while the card hashes are loading, since the
   * button is disabled then.
   */
  onShutter: () => void;
  onPhoto: () => void;
  onOpenList: () => void;
  /**
   * Handed through LastScannedCard to the scan list, which receives it with each request to
   * rescan.
   */
  onForget: () => void;
}

/** The scanner's controls, over the camera's picture. */
export function ScannerCameraOverlay({ isListOpen, isCovered, isLoading, onShutter, ...actions }: Props) {
  const { t } = useTranslation();
  const host = useCameraHostContext();
  const { mode } = useScannerSettings();
  // Either of these two idle states brings up the notice about the reduced frame rate.
  const isSaving = host.idleState === 1 || host.idleState === 2;
  return (
    // Any press here or in the menus restarts the battery saver's timer.
    <CameraControls isBehindList={isListOpen} inert={isCovered} onClick={() => host.resetBatterySaverTimer()}>
      <CameraToolSwitcher
        active="scanner"
        onSelect={(tool) => {
          host.resetBatterySaverTimer();
          // The host's answer is passed back, so that the switcher gets the result of the change
          // it asked for.
          return host.switchTool(tool);
        }}
      />
      <ActionColumn mode={mode} {...actions} />
      {isSaving && <div className={styles.saving}>{t('components.scanner.fpsReduced')}</div>}
      {usesShutter(mode) && <DraggableShutter disabled={isLoading} onPress={onShutter} />}
      {!isListOpen && <CameraZoomButtons wide={mode === SCANNER_MODE.binder} />}
      {/* Only hidden behind the list, so that it goes on following the scans. */}
      <div className={styles.bottom} hidden={isListOpen}>
        <LastScannedCard onForget={actions.onForget} />
      </div>
      {isLoading && !host.loadError && <CameraLoadingSpinner />}
      <CameraStatus />
    </CameraControls>
  );
}

type ActionProps = Pick<Props, 'onPhoto' | 'onOpenList'> & { mode: number };

/**
 * The column is the same in every mode except for its help button, which reopens the binder's
 * introduction in binder mode and the tooltip modal in the others.
 */
function ActionColumn({ mode, onPhoto, onOpenList }: ActionProps) {
  const { t } = useTranslation();
  // Adds the common prefix, so "openScanListA11y" with a count of 3 is looked up as
  // "components.bottomSheetCards.openScanListA11y". Spreading turns missing params into an empty
  // object.
  const text = (key: string, params?: object) => t(`components.bottomSheetCards.${key}`, { ...params });
  const dispatch = useAppDispatch();
  const { navigate } = useNavigation();
  const { paused, pauseCamera, resetBatterySaverTimer } = useCameraHostContext();
  // Counts rows and not copies: one row with a quantity of 3 adds 1 to the badge.
  const count = useScanListData(({ scanListIds }) => scanListIds.length);
  return (
    <div className={styles.actions}>
      <CameraModePill showBinder />
      <SetFilter />
      <CameraActionBar>
        <RegionSelector />
        <CameraActionButton
          icon="cog-outline"
          accessibilityLabel={text('scannerSettingsA11y')}
          onPress={() => navigate('SettingsScanner')}
        />
        <CameraActionButton
          icon="help-circle-outline"
          accessibilityLabel={text('scannerHelpA11y')}
          onPress={() =>
            mode === SCANNER_MODE.binder ? reopenBinderOnboarding() : dispatch(toggleTooltipModal(true))
          }
        />
        <TorchButton />
        <CameraActionButton
          icon="image-search-outline"
          accessibilityLabel={text('scanFromPhotoA11y')}
          onPress={onPhoto}
        />
        <CameraActionButton
          icon={paused ? 'play' : 'pause'}
          isStopped={paused}
          accessibilityLabel={text(paused ? 'resumeScannerA11y' : 'pauseScannerA11y')}
          onPress={() => {
            // On resuming, the timer is restarted before the camera goes on. The call after it
            // passes the wanted state and not the current one, so a running camera gets true and
            // pauses.
            if (paused) resetBatterySaverTimer();
            pauseCamera(!paused);
          }}
        />
        <CameraActionButton
          icon="cards-outline"
          count={count}
          accessibilityLabel={text('openScanListA11y', { count })}
          onPress={onOpenList}
        />
      </CameraActionBar>
    </div>
  );
}

/** Shown from the first filter on, also after it is cleared: users who scan one set after another will need it again. */
function SetFilter() {
  const isFiltered = useScannerSettings().filterSet !== '';
  // Starts from the current setting, so a filter that is already set when the overlay mounts shows
  // the picker at once.
  const [wasFiltered, setFiltered] = useState(isFiltered);
  // Set while rendering, and only once: nothing turns it back to false, so the condition can't
  // hold again and the picker stays until the component unmounts.
  if (isFiltered && !wasFiltered) setFiltered(true);
  return (
    (isFiltered || wasFiltered) && (
      <div className={styles.set}>
        <ScannerSetPicker backdrop />
      </div>
    )
  );
}
