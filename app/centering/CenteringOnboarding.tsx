/*
 * Shows a two-page introduction whose pages lie side by side in a scrolling track. The scroll
 * position decides which page counts as shown: the buttons and the back action only scroll, and
 * the scroll handler turns the position into the page number. That number then selects the
 * buttons, the marked dot and the page that is inert, so a swipe ends in the same state as a
 * button press. Leaving is up to the caller through onDismiss, as nothing here remembers that the
 * introduction was seen.
 */
import { useRef, useState, type ReactNode } from 'react';
import { useIntroFocus } from '@app/components/camera/useIntroFocus';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { useBack } from '@app/components/ui/layer';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './CenteringOnboarding.module.css';

/**
 * Keys of texts under the onboarding prefix. The order matters, since each step's number is its
 * index plus one, and the titles must differ because they are also the React keys.
 */
const STEPS = [
  { title: 'scanTitle', lines: ['scanHold', 'scanBody'] },
  { title: 'reviewTitle', lines: ['reviewAuto', 'reviewBody'] },
  { title: 'saveTitle', lines: ['saveBody', 'exportBody'] },
];

const TIPS: readonly { key: string; icon: GlyphName }[] = [
  { key: 'lighting', icon: 'white-balance-sunny' },
  { key: 'glare', icon: 'flare' },
  { key: 'surface', icon: 'contrast-circle' },
  { key: 'flat', icon: 'card-outline' },
  { key: 'visible', icon: 'fit-to-screen-outline' },
  { key: 'sleeve', icon: 'layers-off-outline' },
];

/** How the tool is used, and what makes it exact: two pages, in place of the camera's picture. */
export function CenteringOnboarding({ onDismiss }: { onDismiss: () => void }) {
  const { t } = useTranslation();
  const text = (key: string) => t(`screens:centering.onboarding.${key}`);
  const intro = useIntroFocus();
  const track = useRef<HTMLDivElement>(null);
  // Set by the track's scroll handler, which rounds to the nearer page: at a width of 400, an
  // offset of 190 gives 0.475 and page 0, while 210 gives 0.525 and page 1. The absolute value is
  // needed because scrollLeft is negative in right-to-left layouts.
  const [page, setPage] = useState(0);
  // The index counts the track's direct children, so both pages must stay directly inside it and
  // in this order. The page state isn't set here; it changes when the scrolling passes the middle.
  const turnTo = (next: number) =>
    track.current!.children[next]!.scrollIntoView({ behavior: 'smooth', block: 'nearest', inline: 'start' });
  // Going back from the tips leads to the first page, and from there out of the introduction.
  useBack(true, () => (page > 0 ? turnTo(0) : onDismiss()));

  return (
    <div ref={intro} role="dialog" aria-label={text('header')} tabIndex={-1} className={styles.intro}>
      <div className={styles.top}>{page === 0 && <Button onPress={onDismiss}>{text('skip')}</Button>}</div>
      <div
        ref={track}
        className={styles.track}
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) =>
          setPage(Math.round(Math.abs(scrollLeft) / clientWidth))
        }
      >
        <Page icon="crop-free" title={text('header')} subtitle={text('title')} isShown={page === 0}>
          {STEPS.map(({ title, lines }, at) => (
            <li key={title}>
              <span className={styles.disc}>{at + 1}</span>
              <span>
                <strong>{text(title)}</strong>
                {lines.map((line) => (
                  <span key={line} className={styles.line}>
                    {text(line)}
                  </span>
                ))}
              </span>
            </li>
          ))}
        </Page>
        <Page icon="lightbulb-on-outline" title={text('tipsTitle')} isShown={page === 1}>
          {TIPS.map(({ key, icon }) => (
            <li key={key}>
              <span className={styles.disc}>
                <MaterialDesignIcons name={icon} size={22} />
              </span>
              <span>{text(key)}</span>
            </li>
          ))}
        </Page>
      </div>
      <div className={styles.bottom}>
        <span>{page > 0 && <Button onPress={() => turnTo(0)}>{text('back')}</Button>}</span>
        <span className={styles.dots} aria-hidden>
          {[0, 1].map((dot) => (
            <span key={dot} data-shown={dot === page || undefined} />
          ))}
        </span>
        <Button
          mode="contained"
          icon={page === 0 ? undefined : 'check'}
          className={styles.next}
          onPress={() => (page === 0 ? turnTo(1) : onDismiss())}
        >
          {text(page === 0 ? 'next' : 'start')}
        </Button>
      </div>
    </div>
  );
}

interface PageProps {
  icon: GlyphName;
  title: string;
  subtitle?: string;
  /**
   * A page that isn't shown is made inert, so that the focus can't land on it outside the visible
   * part of the track.
   */
  isShown: boolean;
  children: ReactNode;
}

const Page = ({ icon, title, subtitle, isShown, children }: PageProps) => (
  // Focusable, since keyboard users have to scroll it with large text, and it holds no control.
  <section tabIndex={0} className={styles.page} inert={!isShown}>
    <span className={styles.hero}>
      <MaterialDesignIcons name={icon} size={44} />
    </span>
    <CustomText as="h1" variant="display">
      {title}
    </CustomText>
    {subtitle && <CustomText className={styles.subtitle}>{subtitle}</CustomText>}
    <ol className={styles.rows}>{children}</ol>
  </section>
);
