/**
 * From the camera's pictures to the scanner's matches. One picture at a time goes to the worker, always the newest; what
 * comes back counts only if the scanner still has the camera.
 */
import type { CameraFrame } from '@platform/camera';
import { vision, type DetectedCard } from '@platform/vision';
import { isCurrentActivationEvent } from '@app/components/camera/activationGen';
import type { CameraHost } from '@app/components/camera/CameraHostContext';
import {
  BINDER_MAX_CARDS,
  BINDER_MIN_CONFIDENCE,
  matchConfidenceValues,
  SCANNER_MODE,
  stillFrameMatchValues,
  type MatchConfidence,
} from '@app/config/scannerSettings';
import { notify } from '@app/lib/notices';
import { track } from '@app/lib/toolTelemetry';
import { commitBinder, EMPTY_COMMIT } from '../binder/slots';
import { applyDetectionEvent, inView, type DetectionEvent, type Kept, type ScannerCallbacks } from './events';
import { frameCounters } from './frameCounters';
import { createPageShutter } from './pageShutter';
import { scanPhoto } from './scanPhoto';
import { createWaitingPress, takeHeldCommit } from './shutter';

/** How often a picture is looked at, by how long nothing was seen. */
const IDLE_PAUSE_MS = [0, 500, 1000, Infinity];

export interface PipelineInputs {
  readonly host: CameraHost;
  readonly callbacks: ScannerCallbacks;
  readonly mode: number;
  readonly matchConfidence: MatchConfidence;
  /** The scanner is in front of the user. */
  isScreenActive(): boolean;
  /** The scanner is paused, such as while the user chooses among similar cards. */
  isPaused(): boolean;
}

export function createFramePipeline(first: PipelineInputs) {
  let inputs = first;
  let isBusy = false;
  let isPhotoRunning = false;
  let lastFrameAt = 0;
  let hadCards = false;
  let failedGen: number | undefined;
  const kept: Kept = {};
  const press = createWaitingPress();
  const pageShutter = createPageShutter(kept, (page) => {
    const commit = page ? commitBinder(page) : EMPTY_COMMIT;
    inputs.callbacks.onBinderResult(commit, page?.gen ?? inputs.host.activationGenSync.value, {
      nothing: commit.groups.length === 0 && commit.unmatched.length === 0,
    });
  });
  const counters = frameCounters();

  const isCurrent = (gen: number) => isCurrentActivationEvent(gen, 'scanner', inputs.host);

  async function onFrame(frame: CameraFrame) {
    const { host, callbacks, mode } = inputs;
    const now = Date.now();
    const isDue = now - lastFrameAt >= IDLE_PAUSE_MS[host.idleStateShared.value]!;
    if (isBusy || isPhotoRunning || !isDue || !host.model || !inputs.isScreenActive() || inputs.isPaused())
      return;
    const gen = host.activationGenSync.value;
    isBusy = true;
    lastFrameAt = now;
    try {
      callbacks.setLoadingJS(false);
      const cards = await look(frame, mode === SCANNER_MODE.tap && press.isWaiting());
      // Another mode, another tool, or other cards to choose from: what was seen is of no use any more.
      if (!isCurrent(gen) || mode !== inputs.mode || host.hashStoreRebuilding.value) return;
      const event = eventOf(cards, gen);
      if (!event) return;
      track({ k: 'detect', detected: event.polygons !== undefined, matched: isNamed(event) });
      applyDetectionEvent(event, inputs.callbacks, kept, mode, Date.now());
      pageShutter.lookAgain(Date.now());
    } catch (error) {
      if (isCurrent(gen) && failedGen !== gen) callbacks.recordErrorOnceOnJS(error);
      failedGen = gen;
    } finally {
      isBusy = false;
    }
  }

  async function look(frame: CameraFrame, isStill: boolean): Promise<DetectedCard[]> {
    const { mode, matchConfidence } = inputs;
    const isPage = mode === SCANNER_MODE.binder;
    const thresholds = isStill
      ? stillFrameMatchValues(matchConfidence)
      : matchConfidenceValues[matchConfidence];
    const began = performance.now();
    const cards = await vision.detect(frame.take(), {
      ...thresholds,
      minConfidence: isPage ? BINDER_MIN_CONFIDENCE : thresholds.minConfidence,
      maxCards: isPage ? BINDER_MAX_CARDS : 1,
      isLive: !isStill,
    });
    // An outline without a name may be a pattern of the table, which would keep the camera awake for ever.
    if (cards.some(({ matches }) => matches.length > 0) || (cards.length > 0 && !hadCards))
      inputs.host.markDetection();
    counters.add(performance.now() - began);
    return cards;
  }

  /** Undefined when there is nothing to tell. */
  function eventOf(cards: readonly DetectedCard[], gen: number): DetectionEvent | undefined {
    const { host, mode } = inputs;
    const polygons = cards.map(({ corners }) => inView(corners, host.cameraLayout.value));
    const groups = cards.map(({ matches }) => matches).filter((matches) => matches.length > 0);
    const isMatched = groups.length > 0;
    const seen = polygons[0];
    // Pockets are dropped after a second picture without them, so that one has to be reported too.
    const lost = !seen && (hadCards || Boolean(kept.binder?.slots.length));
    hadCards = seen !== undefined;

    const isWaiting = press.isWaiting();
    const tap = press.settle(seen, groups, Date.now());
    if (!seen && !lost && !tap) return undefined;
    return {
      gen,
      ...(seen && { polygons }),
      ...(lost && { lost }),
      matched: isMatched && !isWaiting,
      ...(mode === SCANNER_MODE.auto && isMatched && { matchGroups: groups }),
      ...(mode === SCANNER_MODE.tap && isMatched && !isWaiting && { held: { groups, polygon: seen! } }),
      ...(mode === SCANNER_MODE.binder && {
        cardIds: cards.map(({ matches }) => matches.map(({ id }) => id)),
      }),
      ...(tap && { tap }),
    };
  }

  /** Tells the user why nothing can be matched yet. */
  function isReady(): boolean {
    const { host } = inputs;
    if (!host.model) notify({ messageKey: 'screens:scanner.warmingUp' });
    else if (host.hashStoreRebuilding.value) notify({ messageKey: 'screens:scanner.downloadingDatabase' });
    else return true;
    return false;
  }

  function answerPress() {
    inputs.host.resetBatterySaverTimer();
    inputs.callbacks.triggerShutterFlash();
  }

  return {
    onFrame: (frame: CameraFrame) => void onFrame(frame),
    frameBusy: () => isBusy,
    photoJobRunning: () => isPhotoRunning,

    /** The inputs of the latest render. */
    update(next: PipelineInputs) {
      const hasNewMode = next.mode !== inputs.mode;
      inputs = next;
      if (!hasNewMode) return;
      press.end();
      kept.held = undefined;
      pageShutter.forget();
    },

    resetBinder: pageShutter.forget,

    /** Called when the shutter is pressed. */
    requestTapMatch() {
      if (!isReady() || press.isWaiting()) return;
      const now = Date.now();
      if (inputs.mode === SCANNER_MODE.binder) {
        if (inputs.isPaused() || !pageShutter.isReady(now)) return;
        answerPress();
        return pageShutter.press(now);
      }
      answerPress();
      const held = takeHeldCommit(kept, now, inputs.isPaused());
      if (held) {
        const { groups, polygon, gen } = held;
        const result = { status: 'matched', polygon, matchGroups: groups, keepPosition: true } as const;
        if (inputs.callbacks.onTapResult(result, gen)) return;
      }
      press.begin(now);
    },

    /** Lets the user choose a photo, and names the card on it. Call it straight from a tap. */
    async processPhoto() {
      if (!isReady() || isPhotoRunning) return;
      const { callbacks, matchConfidence, host } = inputs;
      const gen = host.activationGenSync.value;
      isPhotoRunning = true;
      await scanPhoto({ callbacks, matchConfidence, gen, isCurrent: () => isCurrent(gen) });
      isPhotoRunning = false;
    },
  };
}

const isNamed = ({ matched, cardIds }: DetectionEvent) =>
  matched || (cardIds ?? []).some((ids) => ids.length > 0);
