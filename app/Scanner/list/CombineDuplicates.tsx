/*
 * Shows how many rows could be merged and, once confirmed, has them merged. One summary, worked
 * out from the list's ids and rows, feeds both the line with the button and the dialog's text.
 * Without a summary the line disappears, but the dialog stays mounted, since its visibility
 * depends on its own flag. Confirming passes no figures on: the summary is for display only.
 */
import { useMemo, useState } from 'react';
import { SheetHeaderButton, SheetHeaderSubtext } from '@app/components/scans/SheetHeader';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { Dialog } from '@app/components/ui/Dialog';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import {
  getCombineSummary,
  useScanListActions,
  useScanListData,
  type CombineSummary,
} from '@app/lib/scanList';
import styles from './SheetHead.module.css';

/** Offers to merge rows of the same version of a card, where there are any. */
export function CombineDuplicatesSection() {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.bottomSheetCards.${key}`, { ...params });
  // Formats the figure for the reader's locale before it goes into a text as n.
  const number = (n: number) => ({ n: formatLocaleNumber(n) });
  const { combineDuplicates } = useScanListActions();
  const ids = useScanListData(({ scanListIds }) => scanListIds);
  const rows = useScanListData(({ scanListData }) => scanListData);
  // Worked out again only when the ids or the rows change, not when the dialog opens or closes.
  const live = useMemo(() => getCombineSummary(ids, rows), [ids, rows]);
  const [isAsking, setAsking] = useState(false);
  usePausedScanner(isAsking);

  // The empty entry leaves a blank line between the explanation and the figures. With 10 rows in
  // the list of which 3 are removed, the last line tells of a change from 10 to 7.
  const describe = ({ combos, duplicateRows, removedRows, listRows }: CombineSummary) =>
    [
      text('combineDuplicatesBody'),
      '',
      text('combineDuplicatesCombos', number(combos)),
      text('combineDuplicatesDuplicateRows', number(duplicateRows)),
      text('combineDuplicatesListRows', {
        from: formatLocaleNumber(listRows),
        to: formatLocaleNumber(listRows - removedRows),
      }),
    ].join('\n');

  return (
    <>
      {live && (
        <div className={styles.line}>
          <SheetHeaderSubtext>
            {text('combineDuplicatesDuplicateRows', number(live.duplicateRows))}
          </SheetHeaderSubtext>
          <SheetHeaderButton
            icon="call-merge"
            tone="primary"
            label={text('combine')}
            accessibilityLabel={text('combineDuplicates')}
            onPress={() => setAsking(true)}
          />
        </div>
      )}
      <Dialog
        visible={isAsking}
        icon="call-merge"
        titleText={text('combineDuplicatesTitle')}
        bodyText={live ? describe(live) : undefined}
        confirmText={text('yesCombine')}
        confirm={() => {
          // Closed before the rows change: the dialog would show other figures while it fades.
          setAsking(false);
          // Takes no arguments, so it works on the list as it is at this moment, not on the
          // summary that was shown.
          combineDuplicates();
        }}
        onDismiss={() => setAsking(false)}
      />
    </>
  );
}
