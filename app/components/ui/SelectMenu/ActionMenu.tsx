/*
 * Fills an `AnchoredMenu` with rows that each run a callback, and hangs it on an icon button. The
 * open state lives in `AnchoredMenu`, which hands it to the button and a `close` function to the
 * rows. Since the rows are plain `menuitem`s with nothing checked, the focus begins at the first
 * enabled one, and the arrow keys find the rest by that role.
 */
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { AnchoredMenu } from './AnchoredMenu';
import styles from './SelectMenu.module.css';

export interface MenuAction {
  /**
   * Serves as the row's key too, so no two actions of one menu may share it.
   */
  title: string;
  icon: GlyphName;
  /**
   * Changes the row's look through an attribute; the press runs `onPress` at once all the same.
   */
  destructive?: boolean;
  onPress: () => void;
}

interface Props {
  icon: GlyphName;
  accessibilityLabel: string;
  /** Names the row, where many rows have such a menu. The button's label has to name it as well. */
  title?: string;
  actions: readonly MenuAction[];
}

/** An icon button that offers several things to do. */
export const ActionMenu = ({ icon, accessibilityLabel, title, actions }: Props) => (
  <AnchoredMenu
    minWidth={180}
    anchor={({ expanded, onOpen }) => (
      <IconButton
        icon={icon}
        accessibilityLabel={accessibilityLabel}
        aria-haspopup="menu"
        aria-expanded={expanded}
        onPress={onOpen}
      />
    )}
  >
    {(close) => (
      <>
        {title && (
          <CustomText as="div" variant="section" numberOfLines={1} className={styles.title} aria-hidden>
            {title}
          </CustomText>
        )}
        {actions.map((action) => (
          <Pressable
            key={action.title}
            role="menuitem"
            tabIndex={-1}
            className={styles.option}
            data-destructive={action.destructive ? '' : undefined}
            onPress={() => {
              // Closing comes first, so that the menu goes even if the action throws.
              close();
              action.onPress();
            }}
          >
            <MaterialDesignIcons name={action.icon} size={20} />
            <CustomText numberOfLines={1} className={styles.label}>
              {action.title}
            </CustomText>
          </Pressable>
        ))}
      </>
    )}
  </AnchoredMenu>
);
