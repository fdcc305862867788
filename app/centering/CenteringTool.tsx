/** Measures how well a card is centred: with the camera, from a photo, and by hand. */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { useNavigation, type NavigationProp, type ParamListBase } from '@react-navigation/core';
import { back } from '@platform/back';
import { vision } from '@platform/vision';
import { toggleCenteringTooltipModal } from '@app/actions/scannerActions';
import { CameraActionBar, CameraActionButton } from '@app/components/camera/CameraActionBar';
import { CameraControls } from '@app/components/camera/CameraControls';
import { CameraGestures } from '@app/components/camera/CameraGestures';
import { useRegisterCameraTool } from '@app/components/camera/CameraHostContext';
import { CameraLoadingSpinner } from '@app/components/camera/CameraLoadingSpinner';
import { CameraModePill } from '@app/components/camera/CameraModePill';
import { CameraStatus } from '@app/components/camera/CameraStatus';
import { CameraToolSwitcher } from '@app/components/camera/CameraToolSwitcher';
import { CameraZoomButtons } from '@app/components/camera/CameraZoomButtons';
import { DraggableShutter } from '@app/components/camera/DraggableShutter';
import { TorchButton } from '@app/components/camera/TorchButton';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import { MatchPickerModal } from '@app/components/scans/MatchPicker';
import { MultiMatchChooser } from '@app/components/scans/MultiMatchChooser';
import type { BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { usesShutter } from '@app/config/scannerSettings';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { peekItem } from '@app/lib/catalog/itemCache';
import { registerClearAllHandler } from '@app/lib/centering/clearAllRequest';
import type { FaceState } from '@app/lib/centering/history';
import { NO_CARD_WINDOW_MS } from '@app/lib/centering/snapshotWindow';
import { clearAll, deleteEntries } from '@app/lib/centering/storage';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { delegateOf, useToolSession } from '@app/lib/toolTelemetry';
import type { TabEvents } from '@app/navigation/toolkit/tabs';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import { useStable } from '@app/utils/useStable';
import { CapturedFaceTile } from './CapturedFaceTile';
import { CenteringOnboarding } from './CenteringOnboarding';
import styles from './CenteringTool.module.css';
import { CenteringEditor } from './Editor';
import { EditorButtons } from './EditorButtons';
import { EreaderLayoutModal } from './EreaderLayoutModal';
import { CenteringExportModal } from './Export';
import { LiveLayer } from './LiveLayer';
import { Readout } from './Readout';
import { committed } from './review/face';
import { hasUnsaved, shownFace, shownMatch } from './review/state';
import { CenteringList, deleteQuestion, useSavedResults } from './SavedList';
import { Unavailable } from './Unavailable';
import { useCentering, type Centering } from './useCentering';

type TabNavigation = NavigationProp<ParamListBase, string, undefined, never, object, TabEvents>;

export default function CenteringTool() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { navigate } = useNavigation();
  const tabs = useNavigation<NavigationProp<ParamListBase>>();
  const isIntroDue = useAppState(({ cardScannerReducer }) => cardScannerReducer.showCenteringTooltipModal);
  const region = useAppState(({ listReducer }) => listReducer.region);
  const [isListOpen, setListOpen] = useState(false);
  const [exported, setExported] = useState<ReadonlySet<string> | null>();
  const [isExporting, setExporting] = useState(false);
  const [isPicking, setPicking] = useState(false);
  const [linesHidden, setLinesHidden] = useState(false);
  const [ereader, setEreader] = useState<FaceState | null>(null);
  const { confirm, isOpenRef, dialog } = useConfirmDialog();
  const list = useRef<BottomSheetHandle>(null);
  /** Where the list stood when a result was opened from it. */
  const listPlace = useRef<number>(undefined);
  const openPlace = useRef(0);
  const { stored } = useSavedResults();

  const centering = useCentering(!vision.isAvailable || isIntroDue || isListOpen || exported !== undefined);
  const { host, session, review, feedback, isActive, measures } = centering;
  const { controller } = session;
  const face = shownFace(review);
  const match = shownMatch(review);
  const matched = peekItem(match?.id);
  const openCard = (itemId: string) => navigate('Card', { itemId });

  useRegisterCameraTool('centering', {
    onFrame: session.onFrame,
    wantsCamera: vision.isAvailable && review.isLive && exported === undefined,
    frameInFlight: session.isBusy,
    photoJobRunning: session.isPhotoRunning,
    canReleaseModel: session.isAtRest,
    onDeactivate: session.deactivate,
    viewfinderVisible: vision.isAvailable && review.isLive && !isIntroDue && !isListOpen,
    keepAwake: isExporting,
  });
  const { centeringMatchScans } = useScannerSettings();
  useToolSession({
    tool: 'centering',
    mode: 'centering',
    hostTool: host.tool,
    focused: host.focused,
    timeState: !measures ? 'paused' : host.idleState > 0 ? 'idle' : 'active',
    extra: { model_id: 'centering', delegate: delegateOf(host.model), match_on: centeringMatchScans },
    onBeforeEnd: controller.reportFacts,
  });

  const deleteResults = (ids: readonly string[]) => {
    controller.forget(ids);
    void deleteEntries(ids).catch(recordErrorOnce);
  };
  const clearResults = useStable(async () => {
    controller.forgetAll();
    await clearAll().catch(recordErrorOnce);
  });
  useEffect(() => registerClearAllHandler(clearResults), [clearResults]);

  /** An opened result came from the list, which comes back when it is closed. */
  function showListAgain() {
    if (listPlace.current !== undefined) list.current?.snapToIndex(listPlace.current);
    listPlace.current = undefined;
  }
  const finish = async () => {
    if (await controller.done()) showListAgain();
  };

  /** Calls `andThen` once the card is saved or discarded. */
  const askWhetherToSave = (andThen?: () => void) =>
    confirm({
      title: t('screens:centering.unsavedCardTitle'),
      body: t('screens:centering.unsavedCardMessage'),
      confirmText: t('screens:centering.save'),
      secondaryText: t('components.listModal.discardChangesDiscard'),
      secondaryDestructive: true,
      cancelText: t('screens:centering.cancel'),
      icon: 'content-save-alert-outline',
      async onConfirm() {
        if (await controller.save()) andThen?.();
      },
      onSecondary() {
        controller.discard();
        andThen?.();
      },
    });

  function openSaved(id: string) {
    listPlace.current = openPlace.current;
    host.setUseTorch(false);
    void controller.openEntry(id);
  }

  const discard = () => {
    if (!review.front || !review.back) return controller.discard();
    confirm({
      title: t('screens:centering.discardCardConfirm'),
      body: t('screens:centering.discardCardMessage'),
      confirmText: t('components.listModal.discardChangesDiscard'),
      cancelText: t('components.listModal.discardChangesKeep'),
      icon: 'trash-can-outline',
      destructive: true,
      onConfirm: controller.discard,
    });
  };

  const deleteOpen = () => {
    const { open, isSaving } = review;
    if (!open || isSaving) return;
    confirm({
      ...deleteQuestion(t, 1),
      onConfirm() {
        deleteResults([open.id]);
        showListAgain();
      },
    });
  };

  const deletePhoto = () =>
    confirm({
      title: t('screens:centering.deletePhotoConfirm'),
      body: t('screens:centering.deletePhotoMessage'),
      confirmText: t('screens:centering.delete'),
      cancelText: t('screens:centering.cancel'),
      icon: 'image-remove-outline',
      destructive: true,
      onConfirm: controller.dropBack,
    });

  // Hidden lines are shown again for the next card.
  if (linesHidden && (review.isLive || !isActive || !host.focused)) setLinesHidden(false);

  const isInFront = isActive && host.focused && !isIntroDue;
  function leave(asks: boolean) {
    if (isOpenRef.current || review.isSaving) return;
    if (review.isLive) host.switchTool('scanner');
    else if (review.open) void finish();
    else if (asks || (review.front && review.back)) askWhetherToSave();
    else controller.discard();
  }
  // A second press on the camera's tab, which is easily done by mistake.
  const leaveByTab = useEffectEvent(() => leave(true));
  useEffect(() => {
    if (!isInFront) return;
    return tabs.getParent<TabNavigation>()?.addListener('tabPress', () => leaveByTab());
  }, [isInFront, tabs]);

  const backButton = (
    <BackButton
      onPress={() => {
        if (isInFront) leave(false);
        return isInFront;
      }}
    />
  );

  const closeIntro = () => {
    dispatch(toggleCenteringTooltipModal(false));
    host.resetBatterySaverTimer();
  };

  if (!vision.isAvailable)
    return (
      <>
        {backButton}
        <Unavailable onLeave={() => host.switchTool('scanner')} />
      </>
    );
  if (isIntroDue && isActive) return <CenteringOnboarding onDismiss={closeIntro} />;

  const waits =
    feedback.isPhotoRunning ||
    (review.isLive && host.isActive && !host.loadError && (!host.cameraStarted || !host.model));
  return (
    <>
      {backButton}
      {review.isLive ? (
        <>
          <CameraGestures
            onTap={(point) => {
              host.resetBatterySaverTimer();
              if (isListOpen) list.current?.close();
              else centering.focus.tap(point);
            }}
            onSwipeUp={() => list.current?.snapToIndex(0)}
          />
          <LiveLayer
            hint={feedback.hint ?? (feedback.countsDown ? 'pointAtCard' : null)}
            isHolding={feedback.isHolding}
            progress={session.progress}
            isTracking={session.isTracking}
          />
          <LiveControls
            centering={centering}
            savedCount={stored.length}
            isListOpen={isListOpen}
            onOpenList={() => list.current?.snapToIndex(0)}
            onShutter={() => {
              // The camera measures nothing while the list is open.
              list.current?.close();
              session.pressShutter();
            }}
          />
        </>
      ) : (
        face && (
          <div className={styles.review}>
            <Readout
              controller={controller}
              review={review}
              linesHidden={linesHidden}
              onToggleLines={() => setLinesHidden(!linesHidden)}
              onEditMatch={() => setPicking(true)}
              onDeletePhoto={deletePhoto}
              onOpenEreader={() => setEreader(committed(face))}
            />
            <CenteringEditor face={face} linesHidden={linesHidden} onEdited={controller.edited} />
            <EditorButtons
              controller={controller}
              review={review}
              onDelete={deleteOpen}
              onDiscard={discard}
              onDone={() => void finish()}
            />
          </div>
        )
      )}
      {waits && <CameraLoadingSpinner />}
      <CenteringList
        ref={list}
        isAway={!isActive || !review.isLive}
        onMove={(place) => {
          setListOpen(place >= 0);
          if (place >= 0) openPlace.current = place;
          if (place > 0) host.setUseTorch(false);
        }}
        onActivity={host.resetBatterySaverTimer}
        onOpen={({ id }) => (hasUnsaved(review) ? askWhetherToSave(() => openSaved(id)) : openSaved(id))}
        onDelete={deleteResults}
        onClearAll={() => void clearResults()}
        onExport={(ids) => {
          setExported(ids ? new Set(ids) : null);
          host.setUseTorch(false);
        }}
      />
      <CenteringExportModal
        ids={exported}
        entries={stored}
        onBusyChange={setExporting}
        onClose={() => {
          setExported(undefined);
          host.resetBatterySaverTimer();
        }}
      />
      <EreaderLayoutModal
        face={ereader}
        layout={face ? committed(face).layout : 'standard'}
        onChoose={controller.chooseLayout}
        onClose={() => setEreader(null)}
      />
      <MatchPickerModal
        visible={isPicking}
        current={match}
        initialRegion={matched ? CATEGORY_REGION[matched.categoryId] : region}
        onClose={() => setPicking(false)}
        onResult={(result) => {
          setPicking(false);
          if (result.kind === 'remove') controller.choose(null);
          else void controller.chooseCard(result.cardId);
        }}
        onOpenCard={openCard}
      />
      <MultiMatchChooser
        matchIds={review.isLive ? NO_CARDS : review.candidates}
        onSelect={(id) => void controller.chooseCard(id)}
        onSkip={() => controller.choose(null)}
        onRescan={() => controller.rescan('front')}
        closeConfirmBody={t('screens:centering.match.skipBody')}
        onCloseConfirmed={() => controller.choose(null)}
        onOpenCard={openCard}
      />
      {dialog}
    </>
  );
}

/**
 * Stands before all that may open over the tool. After a look at another screen or app, everything listens for the back
 * button anew in the order in which it stands, and a press that closes a dialog mustn't throw the measured card away.
 */
function BackButton({ onPress }: { onPress: () => boolean }) {
  const press = useEffectEvent(onPress);
  useLayoutEffect(() => back.on(() => press()), []);
  return null;
}

const NO_CARDS: readonly string[] = [];

interface ControlProps {
  centering: Centering;
  savedCount: number;
  isListOpen: boolean;
  onOpenList: () => void;
  onShutter: () => void;
}

function LiveControls({ centering, savedCount, isListOpen, onOpenList, onShutter }: ControlProps): ReactNode {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { navigate } = useNavigation();
  const { centeringMatchScans, mode } = useScannerSettings();
  const { host, session, review, feedback } = centering;
  const { paused, pauseCamera, resetBatterySaverTimer } = host;
  const waiting = review.targetSlot === 1 ? review.front : review.back;
  return (
    <CameraControls isBehindList={isListOpen}>
      <CameraToolSwitcher
        active="centering"
        onSelect={(tool) => {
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
              if (paused) resetBatterySaverTimer();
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
