/** Hands saved results on: as a table, as pictures, or both. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { listFormContainerStyle } from '@app/components/lists/ListForm';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { DialogIcon } from '@app/components/ui/Dialog/DialogIcon';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Modal } from '@app/components/ui/Modal';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { getItemsByIds, type CatalogItem } from '@app/lib/catalog/queries';
import {
  buildExportCsv,
  buildExportPlan,
  estimateExportBytes,
  exportImageCounts,
  formatByteSize,
  matchIdsOf,
  pricingSnapshot,
  type ExportPlan,
} from '@app/lib/centering/export/plan';
import { resolveFaceSizes } from '@app/lib/centering/export/run';
import { useCenteringExport } from '@app/lib/centering/export/useCenteringExport';
import { tellExportFailed } from '@app/lib/export/notices';
import { useTranslation } from '@app/lib/i18n';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './Export.module.css';

interface Props {
  /** Undefined while the dialog is closed; null for all results. */
  ids: ReadonlySet<string> | null | undefined;
  entries: readonly unknown[];
  onClose: () => void;
  /**
   * Gets true before an export starts and false when it is over, also after an error or a
   * cancelled run.
   */
  onBusyChange: (isBusy: boolean) => void;
}

/**
 * The form is mounted only while the dialog is open, so each opening starts with fresh choices.
 * The dialog itself doesn't know how to cancel; the form hands that up.
 */
export function CenteringExportModal({ ids, entries, onClose, onBusyChange }: Props) {
  const [isBusy, setBusy] = useState(false);
  // A ref, since the form replaces it after each of its renders and a state would render the
  // dialog each time. Does nothing until the form is there.
  const cancel = useRef(() => {});
  return (
    <Modal
      visible={ids !== undefined}
      dismissable={!isBusy}
      onDismiss={() => cancel.current()}
      style={listFormContainerStyle}
      aria-labelledby="centering-export"
    >
      {ids !== undefined && (
        <ExportForm
          ids={ids}
          entries={entries}
          onClose={onClose}
          onCancelReady={(way) => (cancel.current = way)}
          onBusyChange={(busy) => {
            // Kept here as well, because the dialog mustn't be dismissed while files are being
            // made.
            setBusy(busy);
            onBusyChange(busy);
          }}
        />
      )}
    </Modal>
  );
}

/**
 * One shared empty map, which stands for cards not loaded yet as well as for cards that couldn't
 * be loaded.
 */
const NO_ITEMS: ReadonlyMap<string, CatalogItem> = new Map();

/** The cards of the results; without them the table tells no prices. */
const itemsOf = (plan: ExportPlan): Promise<typeof NO_ITEMS> =>
  getItemsByIds(matchIdsOf(plan)).catch((error) => {
    // The failure ends here, so the photo sizes asked for at the same time still arrive and the
    // export can go on.
    recordErrorOnce(error);
    return NO_ITEMS;
  });

/**
 * The form exists only in the open dialog, so undefined drops out and null still means all
 * results.
 */
type FormProps = Omit<Props, 'ids'> & {
  ids: ReadonlySet<string> | null;
  onCancelReady: (cancel: () => void) => void;
};

function ExportForm({ ids, entries, onClose, onBusyChange, onCancelReady }: FormProps) {
  const { t, currentLanguage } = useTranslation();
  const [wanted, setWanted] = useState({ csv: true, images: true });
  const exporting = useCenteringExport();
  const { progress, isBusy } = exporting;

  // Kept until the entries or the ids change. The effect below loads cards and sizes for each new
  // plan, so a plan made in every render would load them without end.
  const plan = useMemo(() => buildExportPlan(entries, 'preview', ids), [entries, ids]);
  // Sizes are null until they are known, which is not the same as an empty map: then no photo was
  // found.
  const [facts, setFacts] = useState<{ items: typeof NO_ITEMS; sizes: ReadonlyMap<string, number> | null }>({
    items: NO_ITEMS,
    sizes: null,
  });
  useEffect(() => {
    // If the plan changes while loading, the answer for the old one is ignored, even when it comes
    // last.
    let isCurrent = true;
    Promise.all([itemsOf(plan), resolveFaceSizes(plan)])
      .then(([items, sizes]) => isCurrent && setFacts({ items, sizes }))
      .catch(recordErrorOnce);
    return () => {
      isCurrent = false;
    };
  }, [plan]);

  const { images, missing } = exportImageCounts(plan, facts.sizes && new Set(facts.sizes.keys()));
  // Table off and pictures on give 'images'; both off give null, which disables the button and
  // stops run().
  const mode = wanted.csv ? (wanted.images ? 'both' : 'data') : wanted.images ? 'images' : null;
  // Serves the size shown here. The export itself takes its prices anew when it runs.
  const pricing = pricingSnapshot(store.getState(), facts.items);
  // The table is really built and encoded, because characters aren't bytes: an "é" takes two in
  // UTF-8.
  const csvBytes = wanted.csv
    ? new TextEncoder().encode(buildExportCsv(plan, 'preview', pricing)).length
    : null;
  // Stays 0 until the sizes are known, and the summary then leaves the size out.
  const bytes = facts.sizes && mode ? estimateExportBytes(plan, facts.sizes, wanted.images, csvBytes) : 0;
  const parts = [
    wanted.csv && t('screens:centering.export.csvItem'),
    wanted.images && t('screens:centering.export.images', { count: images }),
  ];
  const summary = [
    t('screens:centering.cards', { count: plan.length }),
    parts.filter(Boolean).join(' + '),
    // Isolated, since Hebrew and Arabic would turn it round.
    bytes > 0 && `\u2066~${formatByteSize(bytes, currentLanguage)}\u2069`,
  ];

  // Shared by the button and the dialog's dismissal. During an export it only asks for the stop;
  // the form closes when run() has come to its end.
  function cancel() {
    if (isBusy) exporting.cancel();
    else onClose();
  }
  // Without dependencies, so that the dialog holds the function of the latest render and with it
  // the current isBusy. The void matters: the dialog's callback returns the function it stores,
  // and React would take that for a cleanup and call it before the next run, which would close the
  // form.
  useEffect(() => void onCancelReady(cancel));

  async function run() {
    // A second press during an export does nothing.
    if (!mode || isBusy) return;
    onBusyChange(true);
    try {
      // The input is handed over as a function, so that waiting for the cards is part of the run.
      const outcome = await exporting.run(async () => ({
        entries,
        onlyIds: ids,
        mode,
        // The user may have pressed before the cards were loaded, so they are asked for here.
        pricing: mode === 'images' ? undefined : pricingSnapshot(store.getState(), await itemsOf(plan)),
      }));
      // Any other outcome leaves the form open, so the user can read the message or try again.
      if (outcome === 'shared') onClose();
    } catch (error) {
      tellExportFailed(error);
    } finally {
      // Stands in the finally block, so the parent isn't left busy after an error. A cancelled run
      // closes the form here, whichever way it ended.
      onBusyChange(false);
      if (exporting.wasCancelled()) onClose();
    }
  }

  const option = (name: 'csv' | 'images', icon: GlyphName) => (
    <Pressable
      role="checkbox"
      aria-checked={wanted[name]}
      disabled={isBusy}
      className={styles.option}
      onPress={() => {
        // Called before the choice changes, so that nothing kept from the earlier choice is
        // carried over.
        exporting.forget();
        setWanted({ ...wanted, [name]: !wanted[name] });
      }}
    >
      <MaterialDesignIcons name={icon} />
      <span className={styles.texts}>
        <strong>{t(`screens:centering.export.${name}Option`)}</strong>
        <CustomText variant="bodySmall">{t(`screens:centering.export.${name}OptionDescription`)}</CustomText>
      </span>
      <MaterialDesignIcons name={wanted[name] ? 'checkbox-marked' : 'checkbox-blank-outline'} />
    </Pressable>
  );

  return (
    <div className={styles.form}>
      <DialogIcon name="export-variant" color="var(--primary)" />
      <CustomText as="h2" variant="title" id="centering-export">
        {t('screens:centering.export.title')}
      </CustomText>
      {option('csv', 'file-delimited-outline')}
      {option('images', 'image-multiple-outline')}
      <CustomText role="status" className={styles.summary}>
        {progress === 'cancelling'
          ? t('screens:centering.export.cancelling')
          : typeof progress === 'object'
            ? t('screens:centering.export.progress', progress)
            : summary.filter(Boolean).join(' · ')}
      </CustomText>
      {!isBusy && wanted.images && missing > 0 && (
        <CustomText className={styles.warning}>
          {t('screens:centering.export.missingImages', { count: missing })}
        </CustomText>
      )}
      {progress === 'dismissed' && (
        <CustomText className={styles.summary}>{t('screens:centering.export.dismissed')}</CustomText>
      )}
      <ActionRow className={styles.buttons}>
        <Button mode="outlined" disabled={progress === 'cancelling'} onPress={cancel}>
          {t('screens:centering.cancel')}
        </Button>
        <Button
          mode="contained"
          loading={isBusy}
          disabled={!mode || plan.length === 0 || (mode === 'images' && images === 0)}
          onPress={() => void run()}
        >
          {t('screens:centering.export.button')}
        </Button>
      </ActionRow>
    </div>
  );
}
