import { useState } from 'react';
import type { GlyphName } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { useTranslation } from '@app/lib/i18n';
import { SortDialog, type SortChoices } from '.';

interface Props<Order extends string> extends SortChoices<Order> {
  icons: Readonly<Record<Order, GlyphName>>;
  size?: number;
  color?: string;
}

/** The button that shows the order in effect, and the dialog behind it. Both are called by `title` under `texts`. */
export function SortButton<Order extends string>({ icons, size, color, onChoose, ...choices }: Props<Order>) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const title = t(`${choices.texts}.title`);
  return (
    <>
      <IconButton
        // An older version of the app may have left another order.
        icon={icons[choices.value] ?? 'sort'}
        size={size}
        color={color}
        accessibilityLabel={title}
        aria-haspopup="dialog"
        onPress={() => setOpen(true)}
      />
      <SortDialog
        {...choices}
        visible={isOpen}
        onDismiss={() => setOpen(false)}
        title={title}
        onChoose={(order) => {
          onChoose(order);
          setOpen(false);
        }}
      />
    </>
  );
}
