/*
 * Turns a request in the store into a prompt with up to two steps. useMilestones files requests,
 * useGate opens or drops them, and ReviewPrompt shows the question and records the answer. A user
 * who loves the app goes on to the store's review; the other two moods lead to a second step that
 * offers the contact screen. The store holds whether the prompt is visible, while the mood lives
 * in the component and is reset on closing.
 */
import { useEffect, useEffectEvent, useId, useRef, useState, type RefObject } from 'react';
import {
  incrementPromptCount,
  setHasRated,
  setReviewOptOut,
  updateLastDismissedAt,
} from '@app/actions/reviewActions';
import {
  clearReviewPromptRequestedAt,
  setPausedScanner,
  setReviewPromptVisible,
} from '@app/actions/tempActions';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import { useBiometricLockState } from '@app/lib/biometricLock';
import { useTranslation } from '@app/lib/i18n';
import { crashedLastRun } from '@app/lib/lastRun';
import { useOnboardingDone } from '@app/lib/onboarding/state';
import { isChoiceOpen } from '@app/lib/openChoices';
import { isV3ImportHoldingPrompts } from '@app/lib/v3Import/state';
import NavigationService from '@app/navigation/NavigationService';
import { askForStoreReview } from '@app/services/storeReview';
import type { ReviewTrigger } from '@app/store/slices/temp';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { useLiveValue } from '@app/utils/liveValue';
import { logReviewPromptAnswer, logReviewPromptShown } from '@app/utils/analytics';
import styles from './prompts.module.css';
import { useMilestones } from './useMilestones';

/**
 * Counted when a prompt opens, whatever the user answers.
 */
const MOST_PROMPTS = 3;
/**
 * Thirty days, or 2,592,000,000 ms, counted from the last dismissal.
 */
const QUIET_MS = 30 * 24 * 3_600_000;
/** Waits until the prompt has closed. */
const STORE_DELAY_MS = 200;

/** Opens a requested prompt as soon as nothing else is open. A request that may never be met is dropped. */
function useGate(): RefObject<ReviewTrigger | null> {
  // The returned ref holds the trigger that opened the prompt, so that the answer is logged under
  // the same one even if the store has moved on by then.
  const dispatch = useAppDispatch();
  const trigger = useRef<ReviewTrigger | null>(null);
  const { reviewPromptRequestedAt, reviewPromptVisible, reviewPromptTrigger } = useAppState(
    ({ tempReducer }) => tempReducer,
  );
  const { hasRated, hasOptedOut, promptCount, lastDismissedAt } = useAppState(
    ({ reviewReducer }) => reviewReducer,
  );
  // The opt-out is also read from the account, and either one is enough to end the prompts.
  const hasAccountOptedOut = useAppState(({ loginReducer }) => loginReducer.reviewHasOptedOut);
  // Reduced to a boolean inside the selector, so that changes which don't affect the outcome, such
  // as import progress, don't render the prompt again.
  const isTaken = useAppState(
    ({ tempReducer: { globalDialog, announcementVisible, v3Import } }) =>
      globalDialog !== null || announcementVisible || isV3ImportHoldingPrompts(v3Import),
  );
  const isLocked = useBiometricLockState((state) => state.isLocked);
  const isOnboardingDone = useOnboardingDone();
  const isChoosing = useLiveValue(isChoiceOpen);
  // Read once on mounting, so the answer stays the same for as long as the prompt is mounted.
  const [hasCrashed] = useState(crashedLastRun);
  const isFree = !isTaken && !isChoosing && !isLocked && isOnboardingDone;

  // Has three outcomes. A request is dropped when the user is done with prompts, the last run
  // crashed or the quiet time still runs: a dismissal 10 days ago drops it, one 31 days ago
  // doesn't. If only something else is open, the request stays in the store. Otherwise the prompt
  // opens.
  const decide = useEffectEvent(() => {
    const isOver = hasRated || hasOptedOut || hasAccountOptedOut || promptCount >= MOST_PROMPTS;
    if (isOver || hasCrashed || (lastDismissedAt && Date.now() - lastDismissedAt < QUIET_MS)) {
      dispatch(clearReviewPromptRequestedAt());
      return;
    }
    // Nothing is cleared here, so the effect below decides again as soon as isFree changes.
    if (!isFree) return;
    trigger.current = reviewPromptTrigger;
    logReviewPromptShown(reviewPromptTrigger);
    // The request is used up on opening. If it stayed, closing the prompt would run the effect and
    // decide on it once more.
    dispatch(clearReviewPromptRequestedAt());
    dispatch(incrementPromptCount());
    dispatch(setReviewPromptVisible(true));
  });
  // Depends on isFree only to retry a waiting request; the other values are read fresh inside
  // decide.
  useEffect(() => {
    if (reviewPromptRequestedAt !== null && !reviewPromptVisible) decide();
  }, [reviewPromptRequestedAt, reviewPromptVisible, isFree]);
  return trigger;
}

/** Asks users who have just achieved something how they like the app, and only happy ones for a review in the store. */
export function ReviewPrompt() {
  useMilestones();
  const trigger = useGate();
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const visible = useAppState(({ tempReducer }) => tempReducer.reviewPromptVisible);
  const [mood, setMood] = useState<'neutral' | 'unhappy'>();
  const titleId = useId();
  const text = (name: string) => t(`components.reviewPrompt.${name}`);

  // Clears the mood as well, so that the next prompt starts with the first question again.
  function hide() {
    dispatch(setReviewPromptVisible(false));
    setMood(undefined);
  }

  // Every way out except "love it" passes here and starts the quiet time.
  function dismiss() {
    dispatch(updateLastDismissedAt());
    hide();
  }

  /** An unhappy user who has answered isn't asked again; closing the prompt only puts it off. */
  function answer() {
    if (mood === 'unhappy') dispatch(setReviewOptOut());
    dismiss();
  }

  // The scanner is paused before the prompt closes, so it doesn't start up in the gap before the
  // store's review. The user counts as having rated from this press on, whatever happens in the
  // store, and later requests are dropped.
  function love() {
    logReviewPromptAnswer('love', trigger.current);
    dispatch(setPausedScanner(true));
    hide();
    dispatch(setHasRated());
    setTimeout(() => {
      // Runs after a failure too; otherwise the scanner would stay paused.
      void askForStoreReview().finally(() => dispatch(setPausedScanner(false)));
    }, STORE_DELAY_MS);
  }

  return (
    <Modal
      visible={visible}
      showCloseButton
      aria-labelledby={titleId}
      onDismiss={() => {
        // With a mood set, an answer has already been logged, and closing the second step must not
        // add another.
        if (!mood) logReviewPromptAnswer('dismissed', trigger.current);
        dismiss();
      }}
    >
      <div className={styles.prompt}>
        {!mood && <MaterialDesignIcons name="star" size={40} color="var(--primary)" />}
        <CustomText as="h2" variant="title" id={titleId} className={dialogStyles.title}>
          {text(mood ? 'feedbackTitle' : 'sentimentTitle')}
        </CustomText>
        {mood ? (
          <>
            <CustomText as="p">{text('feedbackBody')}</CustomText>
            <div className={styles.choices}>
              <Button
                mode="contained"
                onPress={() => {
                  // Closes the prompt before the contact screen opens. A neutral user only gets
                  // the quiet time here, an unhappy one the opt-out as well.
                  answer();
                  NavigationService.navigate('Contact', { arrowOnlyBack: true });
                }}
              >
                {text('feedbackSendFeedback')}
              </Button>
              <Button onPress={answer}>{text('feedbackNoThanks')}</Button>
            </div>
          </>
        ) : (
          <div className={styles.choices}>
            <Button
              icon="emoticon-sad-outline"
              onPress={() => {
                // Only switches to the second step; the opt-out waits until the user picks one of
                // its buttons.
                logReviewPromptAnswer('not_great', trigger.current);
                setMood('unhappy');
              }}
            >
              {text('sentimentNotGreat')}
            </Button>
            <Button
              icon="emoticon-neutral-outline"
              onPress={() => {
                logReviewPromptAnswer('ok', trigger.current);
                setMood('neutral');
              }}
            >
              {text('sentimentItsOk')}
            </Button>
            <Button mode="contained" icon="heart" onPress={love}>
              {text('sentimentLoveIt')}
            </Button>
          </div>
        )}
      </div>
    </Modal>
  );
}
