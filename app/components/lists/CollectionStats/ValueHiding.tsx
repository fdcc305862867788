import { useLayoutEffect, useRef, type ReactNode } from 'react';
import { motion } from '@platform/motion';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import styles from './CollectionStats.module.css';

/** Stands where a value is hidden. */
export const HIDDEN_VALUE = '••••••';

interface EyeProps {
  hidden?: boolean;
  onToggle: () => void;
}

/** The button that hides the value, and shows it again. */
export function ValueEye({ hidden = false, onToggle }: EyeProps) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityLabel={t(`components.collectionHeader.${hidden ? 'showValue' : 'hideValue'}`)}
      className={styles.eye}
      onPress={onToggle}
    >
      <MaterialDesignIcons name={hidden ? 'eye-off-outline' : 'eye-outline'} size={16} />
    </Pressable>
  );
}

interface FadeProps {
  hidden?: boolean;
  /** The label for screen readers, with the value. */
  label: string;
  children: ReactNode;
}

/** Holds the value or what hides it. One comes in softly where the other was. */
export function ValueFade({ hidden = false, label, children }: FadeProps) {
  const element = useRef<HTMLDivElement>(null);
  const seen = useRef(hidden);
  useLayoutEffect(() => {
    if (seen.current === hidden) return;
    seen.current = hidden;
    if (!motion.reduced) element.current!.animate({ opacity: [0, 1] }, { duration: 250, easing: 'ease-out' });
  }, [hidden]);
  return (
    <div ref={element} role="img" aria-label={label} className={styles.fade}>
      {children}
    </div>
  );
}
