import type { ReactNode } from 'react';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { useBack } from '@app/components/ui/layer';
import { CustomText } from '@app/components/ui/Text';
import styles from './ToolIntro.module.css';
import { useIntroFocus } from './useIntroFocus';

interface IntroTip {
  icon: GlyphName;
  /** Words between <c> and </c> stand out. */
  text: string;
  /** The colour of these words: the same as that of the thing on the camera's picture that they name. */
  color?: string;
}

interface Props {
  icon: GlyphName;
  title: string;
  pitch: string;
  tips: readonly IntroTip[];
  note?: string;
  /** Above the button. */
  rationale?: string;
  action: { icon: GlyphName; label: string; onPress: () => void };
  /** Without it, going back leaves the camera. */
  onBack?: () => void;
}

/** Explains a way to use the camera before it is used for the first time, in place of the camera's picture. */
export function ToolIntro({ icon, title, pitch, tips, note, rationale, action, onBack }: Props) {
  useBack(onBack !== undefined, () => onBack?.());
  const page = useIntroFocus();
  return (
    <div ref={page} role="dialog" aria-label={title} tabIndex={-1} className={styles.page}>
      {/* Focusable, since keyboard users have to scroll it with large text, and it holds no control. */}
      <div tabIndex={0} className={styles.scroll}>
        <div className={styles.column}>
          <span className={styles.hero}>
            <MaterialDesignIcons name={icon} size={56} />
          </span>
          <CustomText as="h1" variant="display">
            {title}
          </CustomText>
          <CustomText as="p" variant="bodyLarge" className={styles.subtle}>
            {pitch}
          </CustomText>
          <ul className={styles.tips}>
            {tips.map((tip) => (
              <li key={tip.icon} className={styles.tip}>
                <span className={styles.disc}>
                  <MaterialDesignIcons name={tip.icon} size={22} />
                </span>
                <span>{withMarks(tip)}</span>
              </li>
            ))}
          </ul>
          {note && (
            <p className={styles.note}>
              <MaterialDesignIcons name="information-outline" size={20} />
              {note}
            </p>
          )}
        </div>
      </div>
      <div className={styles.bar}>
        {rationale && (
          <CustomText as="p" variant="bodyMedium" className={styles.subtle}>
            {rationale}
          </CustomText>
        )}
        <Button mode="contained" icon={action.icon} className={styles.action} onPress={action.onPress}>
          {action.label}
        </Button>
      </div>
    </div>
  );
}

/** Every second part stood between the marks. */
const withMarks = ({ text, color }: IntroTip): ReactNode =>
  text.split(/<c>([^]*?)<\/c>/).map((part, nth) =>
    nth % 2 === 1 ? (
      <strong key={nth} style={{ color }}>
        {part}
      </strong>
    ) : (
      part
    ),
  );
