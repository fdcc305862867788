import {
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  type CSSProperties,
  type FocusEvent,
  type ReactNode,
  type Ref,
} from 'react';
import { useTranslation } from '@app/lib/i18n';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import { useIsDark } from '@app/theme';
import { Still, useBack, useKeyboardHeight, useTopLayer } from '@app/components/ui/layer';
import { useWithoutTabBar } from '@app/components/ui/scroll/HideComponentContext';
import { classNames } from '@app/utils/classNames';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import styles from './BottomSheet.module.css';
import { createSheetMotion, type SnapPoint } from './sheetMotion';

export { SheetFooterButton } from './SheetFooterButton';
export type { SnapPoint };

export interface BottomSheetHandle {
  /** 0 is the lowest place where the sheet rests. */
  snapToIndex(index: number): void;
  close(): void;
}

export interface BottomSheetProps {
  ref?: Ref<BottomSheetHandle>;
  /** Where it rests: -1 closed, 0 its first snap point. A change moves it there. */
  index: number;
  /** Visible heights from low to high, in CSS pixels or of the room there is. Without them it is as high as its content. */
  snapPoints?: readonly SnapPoint[];
  /** Lets nothing behind it answer, and dims it. A sheet that isn't modal fills the parent it stands in. */
  modal?: boolean;
  panDownToClose?: boolean;
  /** Asked first when the user goes back or taps beside the sheet; true means that the owner has seen to it. */
  onRequestClose?: () => boolean;
  /** Called when the sheet has come to rest at a place, or is closed (-1). */
  onChange?: (index: number) => void;
  onAnimate?: (from: number, to: number) => void;
  /** Going back takes a sheet that is further up to its first snap point instead of closing it. */
  collapseOnBack?: boolean;
  /**
   * For sheets over the camera's picture, which shows through while the sheet is low. What else lies over the picture, and
   * has the attribute `data-over-camera`, does not.
   */
  cameraGradient?: boolean;
  /** In a wide window that lies on its side, the sheet stands at the end edge and not in the middle. */
  anchorEndInLandscape?: boolean;
  /** Stays at the sheet's visible end while its content scrolls. */
  footer?: ReactNode;
  accessibilityLabel?: string;
  className?: string;
  testID?: string;
  children: ReactNode;
}

export function BottomSheetCustom({
  ref,
  index,
  snapPoints,
  modal = true,
  panDownToClose = true,
  onRequestClose,
  onChange,
  onAnimate,
  collapseOnBack = false,
  cameraGradient,
  anchorEndInLandscape,
  footer,
  accessibilityLabel,
  className,
  testID,
  children,
}: BottomSheetProps) {
  const { t } = useTranslation();
  const isDark = useIsDark();
  const [motion] = useState(createSheetMotion);
  const panel = useRef<HTMLDivElement>(null);
  const keyboardHeight = useKeyboardHeight(panel);
  const footerBox = useRef<HTMLDivElement>(null);
  const shade = useRef<HTMLButtonElement>(null);
  const solid = useRef<HTMLDivElement>(null);

  // Where it rests or is on its way to: the owner says, and so does the user's finger.
  const [place, setPlace] = useState(index);
  const [asked, setAsked] = useState(index);
  if (index !== asked) {
    setAsked(index);
    setPlace(index);
  }
  const open = place >= 0;
  const [present, setPresent] = useState(open);
  if (open && !present) setPresent(true);

  function leave() {
    if (onRequestClose?.()) return;
    setPlace(collapseOnBack && place > 0 ? 0 : -1);
  }
  const close = () => {
    if (!onRequestClose?.()) setPlace(-1);
  };
  const top = useTopLayer({ open: modal && open, onBack: leave, onTapBeside: close });
  useBack(!modal && (collapseOnBack ? place > 0 : open), leave);
  useWithoutTabBar(!modal && open);
  // Moves the focus into the sheet, as the browser does for a dialog.
  const room = useRef<HTMLElement>(null);
  useWhenChanged(open, () => open && room.current?.focus({ preventScroll: true }));

  useImperativeHandle(ref, () => ({ snapToIndex: setPlace, close: () => setPlace(-1) }), []);

  const speed = useRef<number>(undefined);
  const heading = useRef(-1);
  const news = useRef(false);

  const arrive = useEffectEvent((at: number) => {
    if (at < 0) setPresent(false);
    if (news.current) onChange?.(at);
    news.current = false;
  });

  const move = useEffectEvent((to: number) => {
    if (heading.current !== to) {
      // Told on arrival, also of a sheet that never came up: its owner still thinks it open.
      news.current = true;
      onAnimate?.(heading.current, to);
      heading.current = to;
    }
    const thrown = speed.current;
    speed.current = undefined;
    void motion.moveTo(to, thrown).then((arrived) => arrived && arrive(to));
  });

  const release = useEffectEvent((to: number, thrown: number) => {
    speed.current = thrown;
    if (to === place) move(to);
    else setPlace(to);
  });

  const settle = useEffectEvent(() => motion.settle(place));

  const heights = snapPoints?.join();
  useLayoutEffect(() => {
    motion.setRules({ snapPoints, panDownToClose, solidOpacity: isDark ? 0.92 : 1 });
    settle();
    // The list is usually a new one each time; what it says counts.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [motion, heights, panDownToClose, isDark]);

  useLayoutEffect(() => {
    if (!present || !panel.current) return;
    const elements = {
      panel: panel.current,
      footer: footerBox.current,
      shade: shade.current,
      solid: solid.current,
      covered: solid.current
        ? [...panel.current.ownerDocument.querySelectorAll<HTMLElement>('[data-over-camera]')]
        : [],
    };
    const detach = motion.attach(elements, (to, thrown) => release(to, thrown));
    motion.startClosed();
    const observer = new ResizeObserver(() => settle());
    observer.observe(elements.panel);
    observer.observe(elements.panel.parentElement!);
    return () => {
      heading.current = -1;
      observer.disconnect();
      detach();
    };
  }, [present, motion]);

  useLayoutEffect(() => {
    if (present) move(place);
  }, [present, place]);

  /** Keys reach what is below the window while the sheet is low, and only a higher sheet can show it. */
  function reveal({ target }: FocusEvent) {
    if (open && snapPoints && target.matches(':focus-visible')) setPlace(snapPoints.length - 1);
  }

  if (!present) return null;

  const label = accessibilityLabel ?? t('a11y.bottomSheet');
  const highest = snapPoints?.at(-1);
  const content = (
    <>
      {modal && (
        <button
          ref={shade}
          type="button"
          tabIndex={-1}
          aria-label={t('buttons.close')}
          className={styles.shade}
          onClick={close}
        />
      )}
      <div
        ref={panel}
        className={classNames(styles.panel, className)}
        style={{ blockSize: highest }}
        data-anchor={anchorEndInLandscape ? 'end' : undefined}
        data-testid={testID}
      >
        {cameraGradient ? (
          <div className={styles.gradient}>
            <div ref={solid} className={styles.solid} />
          </div>
        ) : (
          <div className={styles.background} />
        )}
        <Handle
          places={snapPoints?.length ?? 1}
          onPress={() => setPlace(place + 1 < (snapPoints?.length ?? 1) ? place + 1 : 0)}
        />
        <div className={styles.content} data-sheet-scroller="" onFocus={reveal}>
          <Still live={open}>{children}</Still>
        </div>
        {footer && (
          <div ref={footerBox} className={styles.footer}>
            <div ref={keepNoticesAbove} data-same-size="" className={styles.footerButtons}>
              {footer}
            </div>
          </div>
        )}
      </div>
    </>
  );

  const shared = { 'aria-label': label, style: { '--keyboard': `${keyboardHeight}px` } as CSSProperties };
  return modal ? (
    <dialog {...top} {...shared} inert={!open} className={`${styles.room} ${styles.layer}`}>
      {content}
    </dialog>
  ) : (
    <section {...shared} ref={room} role="dialog" tabIndex={-1} inert={!open} className={styles.room}>
      {content}
    </section>
  );
}

/** Dragged by everyone who can; where the sheet has several places, pressing it leads to the next. */
function Handle({ places, onPress }: { places: number; onPress: () => void }) {
  const { t } = useTranslation();
  if (places < 2) return <div className={styles.handle} data-sheet-handle="" />;
  return (
    <button
      type="button"
      className={styles.handle}
      data-sheet-handle=""
      aria-label={t('a11y.sheetHandle')}
      aria-description={t('a11y.sheetHandleHint')}
      onClick={onPress}
    />
  );
}
