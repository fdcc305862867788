/*
 * Runs the first run as a row of sliding pages over one shared bar. Pages reach the flow through a
 * context: they request the next page and register the action for the button, which is stored per
 * step. A request changes the flow state, whose new motion token starts a spring towards the
 * page's slot; on arrival the state is settled and focus moves to the new heading. The system's
 * back button goes through the same state.
 */
import {
  Suspense,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  type ComponentType,
} from 'react';
import { back as backButton } from '@platform/back';
import { splashGone } from '@platform/splash';
import { springValue, type Spring, type SpringValue } from '@app/components/ui/motion';
import { isOnboardingDone, type OnboardingStep } from '@app/lib/onboarding/state';
import {
  FlowHostContext,
  FlowPageContext,
  OnboardingStepsContext,
  type FlowHost,
  type StepAction,
} from '@app/onboarding/steps';
import { LanguageSelection } from '@app/onboarding/LanguageSelection';
import { OnboardingNotifications } from '@app/onboarding/Notifications';
import { logScreenView } from '@app/utils/analytics';
import { lazyComponent } from '@app/utils/lazyComponent';
import { recordErrorOnce } from '@app/utils/logs';
import { BottomBar } from './BottomBar';
import { OnboardingComingSoon, OnboardingWelcome, OnboardingWhatsNew } from './features';
import {
  back,
  currentEntry,
  forward,
  initialFlow,
  mountedEntries,
  settle,
  type FlowEntry,
} from './flowState';
import styles from './Onboarding.module.css';

// Loaded on demand, since this is never the first page.
const loadDownload = () => import('@app/onboarding/Download');
const Download = lazyComponent(loadDownload);

/**
 * A step that can occur in the flow needs an entry here, since FlowPage takes its component for
 * granted.
 */
const FLOW_PAGES: Partial<Record<OnboardingStep, ComponentType>> = {
  OnboardingLanguage: LanguageSelection,
  OnboardingWelcome,
  OnboardingWhatsNew,
  OnboardingComingSoon,
  OnboardingNotifications,
  OnboardingDownload: Download,
};

const PAGE_SPRING: Spring = { damping: 26, stiffness: 240 };
/** The distance, in pages, from which on a sliding page counts as arrived and answers taps. */
const NEAR = 0.01;

type PerStep<Value> = Partial<Record<OnboardingStep, Value>>;

/** The pages slide by over one button, which does what the page on screen wants of it. */
export function OnboardingFlow() {
  const steps = useContext(OnboardingStepsContext);
  // Needs at least one step, and reads the steps on mounting only.
  const [state, setState] = useState(() => initialFlow(steps[0]!));
  const [actions, setActions] = useState<PerStep<StepAction>>({});
  const [scrollMore, setScrollMore] = useState<PerStep<boolean>>({});
  const [position] = useState(() => springValue(0));
  const track = useRef<HTMLDivElement>(null);
  const { id, page, slot } = currentEntry(state);
  const token = state.motion?.token;

  // Uses only state setters in updater form, so it stays the same object while pages change, and
  // its consumers aren't rendered again for each slide.
  const host = useMemo<FlowHost>(
    () => ({
      languageStepShown: steps.includes('OnboardingLanguage'),
      request: (request) => setState((state) => forward(state, request)),
      setAction(page, action) {
        setActions((actions) => ({ ...actions, [page]: action }));
        // Removes the action only if it is still the one registered by this call, so a late
        // cleanup can't wipe out a newer action of the same page.
        return () =>
          setActions((actions) => (actions[page] === action ? { ...actions, [page]: undefined } : actions));
      },
      setScrollMore: (page, more) => setScrollMore((known) => ({ ...known, [page]: more })),
    }),
    [steps],
  );

  // Without a token nothing is sliding. Only a spring that has arrived settles the state, and it
  // passes the token it began with, not whichever is current by then.
  useLayoutEffect(() => {
    if (token === undefined) return;
    void position
      .springTo(slot, PAGE_SPRING)
      .then((arrived) => arrived && setState((state) => settle(state, token)));
  }, [position, slot, token]);

  // Reports whether the flow has used the press: false on the first page at rest and once
  // onboarding is done, otherwise true after a step back.
  const goBack = useEffectEvent(() => {
    // The pages are still seen for a moment while the tabs come.
    if (isOnboardingDone() || (state.history.length === 1 && !state.motion)) return false;
    setState(back);
    return true;
  });
  useEffect(() => backButton.on(() => goBack()), []);

  useEffect(() => logScreenView(page), [page]);
  // Fetches the download page's code ahead, but only after the splash screen has gone. A failure
  // here is just recorded.
  useEffect(() => void splashGone.then(loadDownload).catch(recordErrorOnce), []);

  // Keyboards and screen readers follow to the new page, also when its code arrives after it has slid in.
  const focused = useRef(id);
  // A registered action shows that the page's component has mounted, which for a page loaded on
  // demand can be after the slide.
  const isDrawn = actions[page] !== undefined;
  // Waits until the slide is over and the page is drawn, then acts once per entry. The first page
  // is marked as focused from the start, so opening the flow moves no focus.
  useEffect(() => {
    if (token !== undefined || !isDrawn || focused.current === id) return;
    focused.current = id;
    // All pages but the current one are inert, so this finds the current heading only.
    track.current!.querySelector<HTMLElement>(':scope > :not([inert]) h1')?.focus({ preventScroll: true });
  }, [id, token, isDrawn]);

  function press() {
    // Taps in mid-slide are ignored, or a quick double tap could trigger the next page's action
    // unseen. For slot 2, a position of 1.995 is near enough, 1.9 isn't.
    if (Math.abs(position.value - slot) <= NEAR) actions[page]?.onPress();
  }

  return (
    <FlowHostContext value={host}>
      <div className={styles.flow}>
        <div ref={track} className={styles.track}>
          {mountedEntries(state).map((entry) => (
            <FlowPage
              key={entry.id}
              entry={entry}
              position={position}
              current={entry.id === id}
              seen={entry.id === id || entry === state.motion?.leaving}
            />
          ))}
        </div>
        <BottomBar
          steps={steps}
          page={page}
          action={actions[page]}
          isRaised={scrollMore[page] ?? false}
          onPress={press}
        />
      </div>
    </FlowHostContext>
  );
}

interface FlowPageProps {
  entry: FlowEntry;
  position: SpringValue;
  current: boolean;
  seen: boolean;
}

function FlowPage({ entry: { page, slot }, position, current, seen }: FlowPageProps) {
  const element = useRef<HTMLDivElement>(null);
  // Places the page by its distance from the shared position, in page widths. At position 1.5,
  // slot 2 stands at 50% and slot 1 at -50%; at 2 they stand at 0% and -100%.
  useLayoutEffect(
    () =>
      position.draw(element.current!, (value) => ({
        // The next page comes from the end of the line, in either direction of reading.
        transform: `translateX(calc(var(--onward) * ${(slot - value) * 100}%))`,
      })),
    [position, slot],
  );
  // Kept the same until page or current changes, so that other renders of the flow don't reach the
  // context's consumers.
  const place = useMemo(() => ({ page, current }), [page, current]);
  const Page = FLOW_PAGES[page]!;
  return (
    <div ref={element} className={styles.page} data-scene inert={!current} data-hidden={!seen || undefined}>
      <FlowPageContext value={place}>
        <Suspense>
          <Page />
        </Suspense>
      </FlowPageContext>
    </div>
  );
}
