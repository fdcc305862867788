/*
 * Gathers a reason, a list if the reason needs one, an optional note and the wish to block, then
 * sends them off. The form's controls change only local state; send files the report, closes the
 * sheet and either blocks the collector or confirms the report. A failed report leaves the sheet
 * open with the user's input intact. A failed block comes after closing, so it shows only in the
 * notice.
 */
import { useState } from 'react';
import { sheetStyles } from '@app/components/entry/sheetPieces';
import { listName } from '@app/components/social/names';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { CustomText } from '@app/components/ui/Text';
import { TextArea } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import type { ReportPayload } from '@app/lib/sheets/profile';
import { forgetBlocked } from '@app/lib/social/blocking';
import { useGuard } from '@app/lib/useGuard';
import { blockUser, recordSocialFault, reportTarget, SocialError } from '@app/services/social';
import { Choice, Choices } from './Choice';
import { reasonsFor, type ReportReason } from './reasons';

const REPORT_NOTE_MAX = 500;

/** Tells the moderators of a collector or of a watchlist, and blocks the collector if the user wants that too. */
export default function ReportSheet(props: HostedSheetProps<ReportPayload>) {
  const { t } = useTranslation();
  return (
    <HostedSheet
      {...props}
      Content={Report}
      accessibilityLabel={t('screens:profile.report')}
      testID="report-sheet"
    />
  );
}

function Report({ request, close }: SheetContentProps<ReportPayload>) {
  const { t } = useTranslation();
  const { userId, name, lists, watchlist, onBlocked } = request;
  const [reason, setReason] = useState<ReportReason>();
  const [pickedList, setPickedList] = useState<number>();
  const [note, setNote] = useState('');
  const [alsoBlock, setAlsoBlock] = useState(false);
  const run = useGuard();
  // Undefined means that a list is still to be picked, null that none is needed. If list 7 is
  // picked and the reason then changes to spam, this turns null although pickedList is still 7. It
  // is null before any reason is chosen too, which is why the checks below also look at the
  // reason.
  const listId = reason?.needsList ? pickedList : null;

  function choose(chosen: ReportReason) {
    setReason(chosen);
    // The question of which list appears only for two or more. With just one it has to be picked
    // here, or listId would stay undefined and the report could never be sent.
    if (chosen.needsList && lists.length === 1) setPickedList(lists[0]!.id);
  }

  async function send() {
    // The same condition disables the send button. Here it also narrows the types for the call
    // below.
    if (!reason || listId === undefined) return;
    // Stays undefined when the report is about a collector rather than a watchlist.
    const target = watchlist && { watchlistId: watchlist.id, key: watchlist.key };
    try {
      // A note of nothing but spaces is sent as null.
      await reportTarget(userId, listId, reason.reason, note.trim() || null, target);
    } catch (error) {
      recordSocialFault(error);
      // Too many reports get a notice of their own; other failures share the general one.
      const isTooMany = error instanceof SocialError && error.kind === 'rate_limited';
      notify({ messageKey: `toasts:social.${isTooMany ? 'reportRateLimited' : 'reportFailed'}` }, 'error');
      return;
    }
    // Reached only once the report is through. The sheet goes before the block is requested, so
    // the user doesn't wait in front of it.
    close();
    if (alsoBlock) await block(userId, onBlocked);
    else notify({ messageKey: 'toasts:social.reported' });
  }

  return (
    <div className={sheetStyles.content}>
      <CustomText as="h2" numberOfLines={1} className={sheetStyles.title}>
        {t('screens:profile.reportTitle', { name })}
      </CustomText>
      <Choices lead={t('screens:profile.reportReasonLead')}>
        {reasonsFor(watchlist !== undefined, lists.length > 0).map((offered) => (
          <Choice
            key={offered.reason}
            kind="radio"
            label={t(offered.labelKey)}
            selected={offered === reason}
            onPress={() => choose(offered)}
          />
        ))}
      </Choices>
      {reason?.needsList && lists.length > 1 && (
        <Choices lead={t('screens:profile.reportWhichList')}>
          {lists.map((list) => (
            <Choice
              key={list.id}
              kind="radio"
              label={listName(list) ?? t('screens:profile.untitledList')}
              selected={list.id === pickedList}
              onPress={() => setPickedList(list.id)}
            />
          ))}
        </Choices>
      )}
      <TextArea
        label={t('screens:profile.reportNote')}
        maxLength={REPORT_NOTE_MAX}
        rows={3}
        value={note}
        onChangeText={setNote}
      />
      <Choice
        kind="checkbox"
        label={t('screens:profile.alsoBlock')}
        selected={alsoBlock}
        onPress={() => setAlsoBlock(!alsoBlock)}
      />
      <ActionRow>
        <Button mode="outlined" onPress={close}>
          {t('buttons.cancel')}
        </Button>
        <Button mode="contained" disabled={!reason || listId === undefined} onPress={() => void run(send)}>
          {t('screens:profile.sendReport')}
        </Button>
      </ActionRow>
    </div>
  );
}

/** The report has gone out, so the user hears of both in one notice. */
async function block(userId: string, onBlocked: () => void): Promise<void> {
  // Only the request is inside the try, so the steps after it run just for a block that succeeded.
  try {
    await blockUser(userId);
  } catch (error) {
    recordSocialFault(error);
    // Says that the report arrived even though the block didn't, so that the user has no reason to
    // report again.
    notify({ messageKey: 'toasts:social.reportedBlockFailed' }, 'error');
    return;
  }
  // Comes before onBlocked, so the caller's own reaction starts after this has been called.
  forgetBlocked(userId);
  notify({ messageKey: 'toasts:social.reportedAndBlocked' });
  onBlocked();
}
