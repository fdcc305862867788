/** A screen's own script is fetched when the screen is first wanted, or a little before. */
import { useEffect, useLayoutEffect, useRef, type FunctionComponent, type RefObject } from 'react';
import { Button } from '@app/components/ui/Button';
import { Spinner } from '@app/components/ui/Spinner';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { fetchedComponent } from '@app/utils/fetchedComponent';
import { ScreenLife } from '@app/utils/hiddenScreens';
import { LaidOutWhileHidden } from './Shown';
import styles from './toolkit.module.css';

export type LoadScreen = () => Promise<{ default: FunctionComponent }>;

export type LazyScreen = FunctionComponent & {
  /** Fetches the script, so that the screen is there at once when its turn comes. Never fails. */
  prepare(): Promise<void>;
};

let tellFirstDrawn = () => {};
/** Resolves once any screen, or the message that it failed to load, has been drawn: the splash waits for this. */
export const firstScreenDrawn = new Promise<void>((resolve) => (tellFirstDrawn = resolve));

export function lazyScreen(load: LoadScreen): LazyScreen {
  const script = fetchedComponent(load);

  function Content() {
    const { Component: Screen, hasFailed, retry } = script.useComponent();
    const element = useRef<HTMLDivElement>(null);
    useArrival(element, Screen !== undefined);
    useLayoutEffect(() => {
      if (Screen || hasFailed) tellFirstDrawn();
    }, [Screen, hasFailed]);
    return (
      <div ref={element} className={styles.screen}>
        {Screen && <Screen />}
        {!Screen && !hasFailed && <Loading />}
        {hasFailed && <LoadFailed onRetry={retry} />}
      </div>
    );
  }

  const Lazy = () => (
    <ScreenLife>
      <LaidOutWhileHidden className={styles.screen}>
        <Content />
      </LaidOutWhileHidden>
    </ScreenLife>
  );
  return Object.assign(Lazy, { prepare: script.prepare });
}

function Loading() {
  const { t } = useTranslation();
  return (
    <div className={styles.loading} role="img" aria-label={t('common.loading')} aria-busy>
      <Spinner size={32} color="var(--primary)" />
    </div>
  );
}

function LoadFailed({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.failed} role="alert">
      <CustomText>{t('screens:download.errors.network')}</CustomText>
      <Button mode="contained" onPress={onRetry}>
        {t('social.retry')}
      </Button>
    </div>
  );
}

const TYPING = 'input, textarea, select, [contenteditable]';

/**
 * Moves the focus for keyboards and screen readers: to the heading of a screen that has opened, or to where it was on
 * one that has come back. A focus in the tab bar stays there.
 */
function useArrival(screen: RefObject<HTMLElement | null>, isThere: boolean) {
  const left = useRef<HTMLElement>(undefined);
  useEffect(() => {
    const element = screen.current;
    if (!isThere || !element) return;
    const page = element.ownerDocument;
    const scene = element.closest<HTMLElement>('[data-scene]') ?? element;
    const before = left.current?.isConnected && !left.current.matches(TYPING) ? left.current : undefined;
    let hasArrived = false;
    const arrive = () => {
      if (hasArrived) return true;
      const place = before ?? scene.querySelector<HTMLElement>('h1');
      const isBusy = () =>
        scene.contains(page.activeElement) || page.activeElement?.closest('[role=tablist]') != null;
      if (!isBusy()) place?.focus({ preventScroll: true });
      hasArrived = isBusy();
      return hasArrived || place;
    };
    // The heading may come later, when a screen has to look up its title.
    const waiting = new MutationObserver(() => arrive() && waiting.disconnect());
    if (!arrive()) waiting.observe(scene, { childList: true, subtree: true });
    const remember = ({ target }: FocusEvent) => (left.current = target as HTMLElement);
    element.addEventListener('focusin', remember);
    // Nothing outside an open dialog can have the focus, and the one that led here closes after this screen has come.
    page.addEventListener('close', arrive, true);
    return () => {
      page.removeEventListener('close', arrive, true);
      waiting.disconnect();
      element.removeEventListener('focusin', remember);
    };
  }, [screen, isThere]);
}
