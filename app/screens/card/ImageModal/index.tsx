/** A card's picture over everything else. It comes from where it was on the screen before, and goes back there. */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, type CSSProperties } from 'react';
import { useNavigation, useRoute, type RouteProp } from '@react-navigation/core';
import { motion } from '@platform/motion';
import { windowSize } from '@platform/windowSize';
import { CachedImage } from '@app/components/ui/CachedImage';
import { PinchableView, PressableDelayed, type PinchableHandle } from '@app/components/ui/PinchableView';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import { liftedPicture } from '@app/lib/liftedPicture';
import type { RouteParams } from '@app/navigation/routes';
import styles from './ImageModal.module.css';

const FLIGHT: KeyframeAnimationOptions = { duration: 250, easing: 'cubic-bezier(0.3, 0, 0.2, 1)' };
const APPEARING_MS = 100;

/** The actions by which the user goes back, which are animated. Others remove the screen at once. */
const GOING_BACK = new Set(['GO_BACK', 'POP', 'POP_TO_TOP']);

const NO_SOURCE = { x: 0, y: 0, width: 200, height: 275 };

export default function ImageModal() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const {
    imageSrc,
    sourceLayout = NO_SOURCE,
    sourceBorderRadius = 0,
  } = useRoute<RouteProp<RouteParams, 'ImageModal'>>().params ?? {};
  const backdrop = useRef<HTMLButtonElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const pinch = useRef<PinchableHandle>(null);
  /** How large the window was when the picture came; undefined before that. */
  const openedIn = useRef<typeof windowSize.current>(undefined);
  const closing = useRef<'under way' | 'done'>(undefined);

  /** The box as it covers the place that the picture came from, which a turned phone no longer has. */
  function overSource(): Keyframe {
    const { offsetWidth: width, offsetHeight: height } = box.current!;
    const scale = `scale(${sourceLayout.width / width}, ${sourceLayout.height / height})`;
    if (windowSize.current !== openedIn.current) return { transform: scale };
    const x = sourceLayout.x + sourceLayout.width / 2 - windowSize.current.width / 2;
    const y = sourceLayout.y + sourceLayout.height / 2 - windowSize.current.height / 2;
    return { transform: `translate(${x}px, ${y}px) ${scale}` };
  }

  const open = useEffectEvent(() => {
    liftedPicture.set(imageSrc);
    if (openedIn.current) return;
    openedIn.current = windowSize.current;
    backdrop.current!.focus();
    if (motion.reduced) return;
    box.current!.animate([overSource(), { transform: 'none' }], FLIGHT);
    backdrop.current!.animate([{ opacity: 0 }, { opacity: 1 }], APPEARING_MS);
  });
  useLayoutEffect(() => {
    open();
    return () => liftedPicture.set(undefined);
  }, []);

  const flyBack = useEffectEvent(async () => {
    pinch.current!.rest();
    const leaving = { ...FLIGHT, fill: 'forwards' } as const;
    backdrop.current!.animate([{ opacity: 0 }], leaving);
    // A screen that is taken away on its way is as good as closed.
    await box.current!.animate([overSource()], leaving).finished.catch(() => {});
  });
  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        const { action } = event.data;
        if (closing.current === 'done' || motion.reduced || !GOING_BACK.has(action.type)) return;
        event.preventDefault();
        if (closing.current) return;
        closing.current = 'under way';
        void flyBack().then(() => {
          closing.current = 'done';
          if (box.current) navigation.dispatch(action);
        });
      }),
    [navigation],
  );

  /** The second of two quick taps that were meant to open it comes while it still moves. */
  function close() {
    if (box.current!.getAnimations().length === 0) navigation.goBack();
  }

  return (
    // Fingers at the edge belong to the picture here.
    <div className={styles.screen} onPointerDown={(event) => event.stopPropagation()}>
      <Pressable
        ref={backdrop}
        className={styles.backdrop}
        accessibilityLabel={t('buttons.close')}
        onPress={close}
      />
      <div
        ref={box}
        className={styles.box}
        style={{ '--corner': sourceBorderRadius / sourceLayout.width || 0 } as CSSProperties}
      >
        <PinchableView ref={pinch} stays>
          <PressableDelayed tabIndex={-1} aria-hidden onPress={close}>
            <CachedImage uri={imageSrc} decoding="sync" className={styles.picture} />
          </PressableDelayed>
        </PinchableView>
      </div>
    </div>
  );
}
