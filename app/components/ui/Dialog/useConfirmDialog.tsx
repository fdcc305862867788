import { useRef, useState, type ReactNode, type RefObject } from 'react';
import { Dialog, type DialogProps } from './Dialog';

export interface ConfirmOptions extends Pick<
  DialogProps,
  | 'confirmText'
  | 'cancelText'
  | 'icon'
  | 'destructive'
  | 'actionsFirst'
  | 'secondaryText'
  | 'secondaryDestructive'
> {
  title?: string;
  body?: string;
  /** Shown under the body. */
  content?: ReactNode;
  onConfirm: () => void;
  /** Without it there is no secondary button. */
  onSecondary?: () => void;
  onCancel?: () => void;
}

type Outcome = 'onConfirm' | 'onSecondary' | 'onCancel';

interface ConfirmDialog {
  /**
   * Asks. Every question ends in exactly one of its callbacks; one that is still open when another comes, as cancelled.
   */
  confirm: (options: ConfirmOptions) => void;
  /** True from a question until its outcome. */
  isOpenRef: RefObject<boolean>;
  /** To be drawn by the owner, anywhere. */
  dialog: ReactNode;
}

export function useConfirmDialog(): ConfirmDialog {
  const pending = useRef<ConfirmOptions>(undefined);
  const isOpenRef = useRef(false);
  const [shown, setShown] = useState<ConfirmOptions>();
  const [visible, setVisible] = useState(false);

  const [confirm] = useState(() => (options: ConfirmOptions) => {
    const earlier = pending.current;
    // Set before the earlier question's callback runs, which may ask again.
    pending.current = options;
    isOpenRef.current = true;
    setShown(options);
    setVisible(true);
    earlier?.onCancel?.();
  });

  function end(outcome: Outcome) {
    const options = pending.current;
    if (!options) return;
    pending.current = undefined;
    isOpenRef.current = false;
    setVisible(false);
    options[outcome]?.();
  }

  const dialog = shown && (
    <Dialog
      visible={visible}
      question={shown}
      titleText={shown.title}
      bodyText={shown.body}
      confirmText={shown.confirmText}
      cancelText={shown.cancelText}
      icon={shown.icon}
      destructive={shown.destructive}
      actionsFirst={shown.actionsFirst}
      secondaryText={shown.secondaryText}
      secondaryDestructive={shown.secondaryDestructive}
      onDismiss={() => end('onCancel')}
      confirm={() => end('onConfirm')}
      onSecondary={shown.onSecondary && (() => end('onSecondary'))}
    >
      {shown.content}
    </Dialog>
  );
  return { confirm, isOpenRef, dialog };
}
