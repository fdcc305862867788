import { useId, useState, type ReactNode } from 'react';
import { listFormContainerStyle } from '@app/components/lists/ListForm';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { Dialog } from '@app/components/ui/Dialog';
import { Modal } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import { ChooserRow, type ChooserPricing } from './ChooserRow';
import styles from './MultiMatchChooser.module.css';

export type { ChooserPricing };

/** The choice is seen before it takes effect. */
const PICK_CONFIRM_MS = 250;

interface Props {
  /** Best first; without any, nothing shows. Another list is another card, so keep the list while it lasts. */
  matchIds: readonly string[];
  /** Further cards that wait to be chosen. */
  moreCount?: number;
  onSelect: (cardId: string) => void;
  onSkip: () => void;
  /** The camera can look at the card again. */
  onRescan?: () => void;
  closeConfirmBody: string;
  onCloseConfirmed: () => void;
  onOpenCard: (cardId: string) => void;
  /** Above the cards. */
  accessory?: ReactNode;
  /** How the chosen card would be added; without it the cards show their usual prices. */
  pricing?: ChooserPricing;
}

/** Cards that look alike: the user says which one it is. */
export function MultiMatchChooser({ matchIds, ...props }: Props) {
  const title = useId();
  const { t } = useTranslation();
  const [isClosing, setClosing] = useState(false);
  // Two copies of a card give equal lists, and yet they are two choices.
  const [shown, setShown] = useState({ matchIds, turn: 0 });
  if (shown.matchIds !== matchIds) setShown({ matchIds, turn: shown.turn + 1 });
  const visible = matchIds.length > 0;
  if (!visible && isClosing) setClosing(false);
  return (
    <>
      <Modal
        visible={visible}
        onDismiss={() => setClosing(true)}
        showCloseButton
        aria-labelledby={title}
        style={listFormContainerStyle}
        className={styles.panel}
      >
        <Choice key={shown.turn} {...props} matchIds={matchIds} titleId={title} />
      </Modal>
      <Dialog
        visible={isClosing}
        maxWidth={340}
        titleText={t('components.multiMatchModal.closeWithoutSelection')}
        bodyText={props.closeConfirmBody}
        confirmText={t('components.multiMatchModal.yesSkip')}
        closeAfterConfirm
        confirm={props.onCloseConfirmed}
        onDismiss={() => setClosing(false)}
      />
    </>
  );
}

function Choice({
  matchIds,
  moreCount = 0,
  onSelect,
  onSkip,
  onRescan,
  onOpenCard,
  accessory,
  pricing,
  titleId,
}: Omit<Props, 'closeConfirmBody' | 'onCloseConfirmed'> & { titleId: string }) {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.multiMatchModal.${key}`, { ...params });
  const [picked, setPicked] = useState<string>();

  function pick(cardId: string) {
    if (picked) return;
    setPicked(cardId);
    // The timer isn't cancelled on leaving, since the choice holds even if the user looks at another screen by then.
    setTimeout(onSelect, PICK_CONFIRM_MS, cardId);
  }

  const left = moreCount > 0 && text('groupsLeft', { count: moreCount + 1 });
  return (
    // Not only its buttons: the cards' prices are what tells them apart.
    <div ref={keepNoticesAbove} className={styles.content}>
      <CustomText as="h2" variant="title" id={titleId} className={styles.title}>
        {[text('similarMatchesFound'), left].filter(Boolean).join(' · ')}
      </CustomText>
      <CustomText className={styles.subtle}>{text('selectYourCard')}</CustomText>
      {accessory && <div className={styles.meta}>{accessory}</div>}
      <div className={styles.cards}>
        {matchIds.map((id) => (
          <ChooserRow
            key={id}
            cardId={id}
            isPicked={id === picked}
            pricing={pricing}
            onSelect={() => pick(id)}
            onOpenCard={() => onOpenCard(id)}
          />
        ))}
      </div>
      <ActionRow>
        <Button mode="outlined" icon="skip-next" disabled={Boolean(picked)} onPress={onSkip}>
          {moreCount > 0 ? text('skipMore', { count: moreCount }) : text('skip')}
        </Button>
        {onRescan && (
          <Button mode="outlined" icon="refresh" disabled={Boolean(picked)} onPress={onRescan}>
            {t('components.bottomSheetCards.rescan')}
          </Button>
        )}
      </ActionRow>
    </div>
  );
}
