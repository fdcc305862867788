/*
 * Draws the app's tabs as a group of radio buttons from which the start screen is chosen. The
 * choice belongs to the caller: a press only reports the tab, and the mark moves when the new
 * value comes back in.
 */
import type { TabName } from '@app/actions/loginActions';
import { ROW_ICON_SIZE } from '@app/components/settings';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { moveFocus } from '@app/components/ui/roving';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { TAB_ICONS, TAB_ROUTES } from '@app/navigation/TAB_ICONS';
import styles from './Settings.module.css';

/** The tabs on two lines, for languages in which their names don't fit on one. */
const LINES = [TAB_ROUTES.slice(0, 3), TAB_ROUTES.slice(3)];

interface Props {
  heading: string;
  /** The chosen tab. An unknown value marks none. */
  value: string;
  /**
   * Called for the chosen tab as well. Moving with the keyboard calls it too, since the key
   * handler clicks the tab that receives the focus.
   */
  onSelect: (tab: TabName) => void;
}

export function StartScreenPicker({ heading, value, onSelect }: Props) {
  const { t } = useTranslation();
  // Exactly one tab takes part in the page's tab order, and the others are reached from it by key.
  // An unknown value falls back to the first tab, as the group could not be entered by keyboard
  // otherwise.
  const reachable = TAB_ROUTES.find((tab) => tab === value) ?? TAB_ROUTES[0];
  return (
    <div className={styles.start}>
      <CustomText className={styles.heading}>{heading}</CustomText>
      <div
        role="radiogroup"
        aria-label={heading}
        data-same-size=""
        className={styles.tabs}
        onKeyDown={(event) => moveFocus(event, '[role=radio]')?.click()}
      >
        {LINES.map((tabs) => (
          <div key={tabs[0]} className={styles.tabLine}>
            {tabs.map((tab) => {
              const { icon, iconFocused, labelKey } = TAB_ICONS[tab];
              // Compared with the value itself and not with the reachable tab, so the fallback can
              // be focused without being announced as chosen.
              const isChosen = tab === value;
              return (
                <Pressable
                  key={tab}
                  role="radio"
                  aria-checked={isChosen}
                  tabIndex={tab === reachable ? 0 : -1}
                  className={styles.tab}
                  data-label={t(labelKey)}
                  onPress={() => onSelect(tab)}
                >
                  <MaterialDesignIcons name={isChosen ? iconFocused : icon} size={ROW_ICON_SIZE} />
                  <CustomText numberOfLines={1} minimumFontScale={0.75} className={styles.tabLabel}>
                    {t(labelKey)}
                  </CustomText>
                </Pressable>
              );
            })}
          </div>
        ))}
      </div>
    </div>
  );
}
