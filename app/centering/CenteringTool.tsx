/** Measures how well a card is centred: with the camera, from a photo, and by hand. */
import { useEffect, useState } from 'react';
import { vision } from '@platform/vision';
import { toggleCenteringTooltipModal } from '@app/actions/scannerActions';
import { CameraGestures } from '@app/components/camera/CameraGestures';
import { useRegisterCameraTool } from '@app/components/camera/CameraHostContext';
import { CameraLoadingSpinner } from '@app/components/camera/CameraLoadingSpinner';
import { registerClearAllHandler } from '@app/lib/centering/clearAllRequest';
import { clearAll, deleteEntries } from '@app/lib/centering/storage';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { delegateOf, useToolSession } from '@app/lib/toolTelemetry';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import { useStable } from '@app/utils/useStable';
import { CardReview } from './CardReview';
import { CenteringOnboarding } from './CenteringOnboarding';
import { CenteringExportModal } from './Export';
import { Leaving } from './Leaving';
import { LiveControls } from './LiveControls';
import { LiveLayer } from './LiveLayer';
import { hasUnsaved } from './review/state';
import { CenteringList, useSavedResults } from './SavedList';
import { useListSheet } from './SavedList/useListSheet';
import { Unavailable } from './Unavailable';
import { useCentering } from './useCentering';
import { useQuestions } from './useQuestions';

export default function CenteringTool() {
  const dispatch = useAppDispatch();
  const isIntroDue = useAppState(({ cardScannerReducer }) => cardScannerReducer.showCenteringTooltipModal);
  // Three states: undefined means that the export dialog is closed, null that an export was asked
  // for without a selection, and a set holds the selected ids. Compare with undefined, since null
  // is falsy but stands for an open export.
  const [exported, setExported] = useState<ReadonlySet<string> | null>();
  const [isExporting, setExporting] = useState(false);
  const { sheet, ...list } = useListSheet();
  const { stored } = useSavedResults();

  // True when there is no vision support, or while the introduction, the list or the export takes
  // the place of measuring.
  const centering = useCentering(!vision.isAvailable || isIntroDue || list.isOpen || exported !== undefined);
  const { host, session, review, feedback, isActive, measures } = centering;
  const { controller } = session;

  // wantsCamera and viewfinderVisible differ on purpose: an open list or a due introduction hides
  // the viewfinder but still asks for the camera, while an open export stops asking for it.
  useRegisterCameraTool('centering', {
    onFrame: session.onFrame,
    wantsCamera: vision.isAvailable && review.isLive && exported === undefined,
    frameInFlight: session.isBusy,
    photoJobRunning: session.isPhotoRunning,
    canReleaseModel: session.isAtRest,
    onDeactivate: session.deactivate,
    viewfinderVisible: vision.isAvailable && review.isLive && !isIntroDue && !list.isOpen,
    keepAwake: isExporting,
  });
  const { centeringMatchScans } = useScannerSettings();
  // Not measuring outweighs idling: with an idleState of 1 the time counts as paused when nothing
  // is measured, and as idle only otherwise.
  useToolSession({
    tool: 'centering',
    mode: 'centering',
    hostTool: host.tool,
    focused: host.focused,
    timeState: !measures ? 'paused' : host.idleState > 0 ? 'idle' : 'active',
    extra: { model_id: 'centering', delegate: delegateOf(host.model), match_on: centeringMatchScans },
    onBeforeEnd: controller.reportFacts,
  });

  // The controller forgets the results at once, without waiting for the storage. If deleting
  // fails, the error is recorded and the controller isn't told.
  const deleteResults = (ids: readonly string[]) => {
    controller.forget(ids);
    void deleteEntries(ids).catch(recordErrorOnce);
  };
  // A storage error is recorded here, so whoever awaits this isn't handed the rejection.
  const clearResults = useStable(async () => {
    controller.forgetAll();
    await clearAll().catch(recordErrorOnce);
  });
  // What the registration returns becomes the effect's cleanup, so it must be returned and not
  // dropped.
  useEffect(() => registerClearAllHandler(clearResults), [clearResults]);

  const questions = useQuestions(centering, (id) => {
    deleteResults([id]);
    list.returnFromResult();
  });

  // The list gives way before the entry is opened, and the torch goes off because a saved result
  // needs no camera light.
  function openSaved(id: string) {
    list.leaveForResult();
    host.setUseTorch(false);
    void controller.openEntry(id);
  }
  // The list comes back only if the controller reports that it is done; on a false result the card
  // stays open.
  const closeSaved = async () => {
    if (await controller.done()) list.returnFromResult();
  };

  // Built ahead of the returns because both the unavailable screen and the full tool show it. The
  // introduction goes without.
  const leaving = (
    <Leaving
      centering={centering}
      questions={questions}
      isInFront={isActive && host.focused && !isIntroDue}
      onDone={() => void closeSaved()}
    />
  );

  // Passes false explicitly, because the action toggles without a value. The battery timer starts
  // afresh, so time spent reading doesn't count against the camera.
  const closeIntro = () => {
    dispatch(toggleCenteringTooltipModal(false));
    host.resetBatterySaverTimer();
  };

  // Comes before the introduction, so that a device without vision support isn't taught a tool it
  // can't use.
  if (!vision.isAvailable)
    return (
      <>
        {leaving}
        <Unavailable onLeave={() => host.switchTool('scanner')} />
      </>
    );
  if (isIntroDue && isActive) return <CenteringOnboarding onDismiss={closeIntro} />;

  // A running photo shows the spinner in any state. Otherwise it waits for the camera and the
  // model, but only while live and active; a load error ends the wait, which would otherwise never
  // finish.
  const waits =
    feedback.isPhotoRunning ||
    (review.isLive && host.isActive && !host.loadError && (!host.cameraStarted || !host.model));
  return (
    <>
      {leaving}
      {review.isLive && (
        <>
          <CameraGestures
            onTap={(point) => {
              // While the list is open a tap only closes it; the same tap doesn't also focus.
              host.resetBatterySaverTimer();
              if (list.isOpen) list.close();
              else centering.focus.tap(point);
            }}
            onSwipeUp={list.open}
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
            isListOpen={list.isOpen}
            onOpenList={list.open}
            onShutter={() => {
              // The camera measures nothing while the list is open.
              list.close();
              session.pressShutter();
            }}
          />
        </>
      )}
      <CardReview centering={centering} questions={questions} onDone={() => void closeSaved()} />
      {waits && <CameraLoadingSpinner />}
      <CenteringList
        ref={sheet}
        isAway={!isActive || !review.isLive}
        onMove={(place) => {
          // Any position above zero turns the torch off, so this happens as soon as the list
          // starts to rise.
          list.follow(place);
          if (place > 0) host.setUseTorch(false);
        }}
        onActivity={host.resetBatterySaverTimer}
        onOpen={({ id }) =>
          hasUnsaved(review) ? questions.askWhetherToSave(() => openSaved(id)) : openSaved(id)
        }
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
          // Back to undefined and not null, which would count as an open export.
          setExported(undefined);
          host.resetBatterySaverTimer();
        }}
      />
      {questions.dialog}
    </>
  );
}
