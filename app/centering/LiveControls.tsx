/** What the user taps while the camera measures. */
import type { ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { toggleCenteringTooltipModal } from '@app/actions/scannerActions';
import { CameraActionBar, CameraActionButton } from '@app/components/camera/CameraActionBar';
import { CameraControls } from '@app/components/camera/CameraControls';
import { CameraModePill } from '@app/components/camera/CameraModePill';
import { CameraStatus } from '@app/components/camera/CameraStatus';
import { CameraToolSwitcher } from '@app/components/camera/CameraToolSwitcher';
import { CameraZoomButtons } from '@app/components/camera/CameraZoomButtons';
import { DraggableShutter } from '@app/components/camera/DraggableShutter';
import { TorchButton } from '@app/components/camera/TorchButton';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import { usesShutter } from '@app/config/scannerSettings';
import { NO_CARD_WINDOW_MS } from '@app/lib/centering/snapshotWindow';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch } from '@app/store/useAppState';
import { CapturedFaceTile } from './CapturedFaceTile';
import styles from './CenteringTool.module.css';
import type { Centering } from './useCentering';

interface Props {
  centering: Centering;
  savedCount: number;
  /**
   * The controls stay mounted behind the list; the zoom buttons are taken out while it is open.
   */
  isListOpen: boolean;
  onOpenList: () => void;
  /**
   * Reached only in a mode that uses the shutter, with the camera neither paused nor in idle state
   * 3 and without a load error. Until the model is there and the camera has started, the shutter
   * is shown but disabled.
   */
  onShutter: () => void;
}

/**
 * Holds no state of its own. What it shows comes from the host, the review and the settings, and
 * each tap is passed on to the host, the session, the navigation or the store. A control that
 * looks wrong is therefore best traced to the value it reads.
 */
export function LiveControls({ centering, savedCount, isListOpen, onOpenList, onShutter }: Props): ReactNode {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { navigate } = useNavigation();
  // The first adds the region selector to the bar, and the second decides whether there is a
  // shutter.
  const { centeringMatchScans, mode } = useScannerSettings();
  // The feedback reaches the shutter alone: it dims it while armed, runs its countdown and makes
  // it shake.
  const { host, session, review, feedback } = centering;
  const { paused, pauseCamera, resetBatterySaverTimer } = host;
  // The side other than the one being scanned: while the camera looks for the back, slot 1, this
  // is the front. It is null when that side hasn't been captured, and then there is no tile.
  // Pressing the tile opens the review at that face.
  const waiting = review.targetSlot === 1 ? review.front : review.back;
  return (
    <CameraControls isBehindList={isListOpen}>
      <CameraToolSwitcher
        active="centering"
        onSelect={(tool) => {
          // Choosing a tool counts as use, so the timer starts over before the switch, whatever
          // comes of it.
          resetBatterySaverTimer();
          return host.switchTool(tool);
        }}
      />
      {waiting && (
        <CapturedFaceTile face={waiting} onPress={() => session.controller.review(waiting.meta.face)} />
      )}
      <div className={styles.actions}>
        <CameraModePill />
        <CameraActionBar>
          {centeringMatchScans && <RegionSelector />}
          <CameraActionButton
            icon="cog-outline"
            accessibilityLabel={t('screens:centering.settingsButton')}
            onPress={() => navigate('SettingsScanner', { arrowOnlyBack: true })}
          />
          <CameraActionButton
            icon="help-circle-outline"
            accessibilityLabel={t('screens:centering.tipsButton')}
            onPress={() => {
              // The torch goes off before the tips open, as they cover the camera and it would
              // otherwise burn on behind them.
              host.setUseTorch(false);
              dispatch(toggleCenteringTooltipModal(true));
            }}
          />
          <TorchButton />
          <CameraActionButton
            icon="image-search-outline"
            accessibilityLabel={t('screens:centering.photoButton')}
            onPress={() => void session.takePhoto()}
          />
          <CameraActionButton
            icon={paused ? 'play' : 'pause'}
            isStopped={paused}
            accessibilityLabel={t(
              paused ? 'screens:centering.resumeCamera' : 'screens:centering.pauseCamera',
            )}
            onPress={() => {
              // Only resuming starts the timer over; pausing leaves it as it is. With paused true,
              // the timer is reset and pauseCamera gets false, so the camera comes back with the
              // full time before it.
              if (paused) resetBatterySaverTimer();
              // Passes the state wanted, not a toggle, so it has to be the opposite of the one
              // that the icon and label were drawn from.
              pauseCamera(!paused);
            }}
          />
          <CameraActionButton
            icon="cards-outline"
            count={savedCount}
            accessibilityLabel={`${t('screens:centering.title')}, ${t('screens:centering.cards', { count: savedCount })}`}
            aria-description={t('screens:centering.savedResultsHint')}
            onPress={onOpenList}
          />
        </CameraActionBar>
      </div>
      {usesShutter(mode) && !paused && host.idleState !== 3 && !host.loadError && (
        <DraggableShutter
          onPress={onShutter}
          disabled={!host.model || !host.cameraStarted}
          dimmed={feedback.isArmed}
          countdown={feedback.countsDown ? NO_CARD_WINDOW_MS : null}
          shakeSignal={feedback.shakes}
          accessibilityLabel={t('screens:centering.shutter.label')}
          hint={t('screens:centering.shutter.hint')}
        />
      )}
      {!isListOpen && <CameraZoomButtons />}
      <CameraStatus />
    </CameraControls>
  );
}
