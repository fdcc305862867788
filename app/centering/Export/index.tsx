/** Hands saved results on: as a table, as pictures, or both. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { listFormContainerStyle } from '@app/components/lists/ListForm';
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
} from '@app/lib/centering/export/plan';
import {
  resolveFaceSizes,
  runCenteringExport,
  shareExisting,
  type CenteringExportResult,
  type ExportedFile,
} from '@app/lib/centering/export/run';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './Export.module.css';

interface Props {
  /** Undefined while the dialog is closed; null for all results. */
  ids: ReadonlySet<string> | null | undefined;
  entries: readonly unknown[];
  onClose: () => void;
  onBusyChange: (isBusy: boolean) => void;
}

export function CenteringExportModal({ ids, entries, onClose, onBusyChange }: Props) {
  const [isBusy, setBusy] = useState(false);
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
            setBusy(busy);
            onBusyChange(busy);
          }}
        />
      )}
    </Modal>
  );
}

const NO_ITEMS: ReadonlyMap<string, CatalogItem> = new Map();

type FormProps = Omit<Props, 'ids'> & {
  ids: ReadonlySet<string> | null;
  onCancelReady: (cancel: () => void) => void;
};

function ExportForm({ ids, entries, onClose, onBusyChange, onCancelReady }: FormProps) {
  const { t, currentLanguage } = useTranslation('screens');
  const [wanted, setWanted] = useState({ csv: true, images: true });
  const [progress, setProgress] = useState<'starting' | 'cancelling' | { done: number; total: number }>();
  const [pending, setPending] = useState<ExportedFile>();
  const isCancelled = useRef(false);
  const isBusy = progress !== undefined;

  const plan = useMemo(() => buildExportPlan(entries, 'preview', ids), [entries, ids]);
  const [facts, setFacts] = useState<{ items: typeof NO_ITEMS; sizes: ReadonlyMap<string, number> | null }>({
    items: NO_ITEMS,
    sizes: null,
  });
  useEffect(() => {
    let isCurrent = true;
    Promise.all([getItemsByIds(matchIdsOf(plan)).catch(() => NO_ITEMS), resolveFaceSizes(plan)])
      .then(([items, sizes]) => isCurrent && setFacts({ items, sizes }))
      .catch(recordErrorOnce);
    return () => {
      isCurrent = false;
    };
  }, [plan]);
  // A dialog that goes away takes its export along.
  useEffect(() => () => void (isCancelled.current = true), []);

  const { images, missing } = exportImageCounts(plan, facts.sizes && new Set(facts.sizes.keys()));
  const mode = wanted.csv ? (wanted.images ? 'both' : 'data') : wanted.images ? 'images' : null;
  const pricing = pricingSnapshot(store.getState(), facts.items);
  const csvBytes = wanted.csv
    ? new TextEncoder().encode(buildExportCsv(plan, 'preview', pricing)).length
    : null;
  const bytes = facts.sizes && mode ? estimateExportBytes(plan, facts.sizes, wanted.images, csvBytes) : 0;
  const parts = [
    wanted.csv && t('centering.export.csvItem'),
    wanted.images && t('centering.export.images', { count: images }),
  ];
  const summary = [
    t('centering.cards', { count: plan.length }),
    parts.filter(Boolean).join(' + '),
    bytes > 0 && `~${formatByteSize(bytes, currentLanguage)}`,
  ];

  function cancel() {
    isCancelled.current = true;
    if (isBusy) setProgress('cancelling');
    else onClose();
  }
  useEffect(() => void onCancelReady(cancel));

  function report(result: CenteringExportResult) {
    const { outcome, skipped } = result;
    const params = { count: skipped };
    if (outcome === 'dismissed') return setPending({ path: result.path, type: result.type });
    if (outcome === 'empty')
      return void (skipped > 0
        ? notify({ messageKey: 'toasts:export.allFailed', params }, 'error')
        : notify({ messageKey: 'toasts:export.noData' }));
    if (outcome === 'shared')
      void (skipped > 0
        ? notify({ messageKey: 'toasts:export.partial', params })
        : notify({ messageKey: 'toasts:export.success' }, 'success'));
    onClose();
  }

  async function run() {
    if (!mode || isBusy) return;
    isCancelled.current = false;
    setProgress('starting');
    onBusyChange(true);
    try {
      const again = pending && (await shareExisting(pending));
      if (again === 'shared') return report({ outcome: 'shared', skipped: 0, ...pending! });
      if (again === 'dismissed') return;
      setPending(undefined);
      report(
        await runCenteringExport({
          entries,
          onlyIds: ids,
          mode,
          pricing: mode === 'images' ? undefined : pricing,
          shouldCancel: () => isCancelled.current,
          onProgress: (done, total) => setProgress((now) => (now === 'cancelling' ? now : { done, total })),
        }),
      );
    } catch (error) {
      notify({ messageKey: 'toasts:export.failed' }, 'error');
      recordErrorOnce(error);
    } finally {
      setProgress(undefined);
      onBusyChange(false);
      if (isCancelled.current) onClose();
    }
  }

  const option = (name: 'csv' | 'images', icon: GlyphName) => (
    <Pressable
      role="checkbox"
      aria-checked={wanted[name]}
      disabled={isBusy}
      className={styles.option}
      onPress={() => {
        setPending(undefined);
        setWanted({ ...wanted, [name]: !wanted[name] });
      }}
    >
      <MaterialDesignIcons name={icon} />
      <span className={styles.texts}>
        <strong>{t(`centering.export.${name}Option`)}</strong>
        <CustomText variant="bodySmall">{t(`centering.export.${name}OptionDescription`)}</CustomText>
      </span>
      <MaterialDesignIcons name={wanted[name] ? 'checkbox-marked' : 'checkbox-blank-outline'} />
    </Pressable>
  );

  return (
    <div className={styles.form}>
      <DialogIcon name="export-variant" color="var(--primary)" />
      <CustomText as="h2" variant="title" id="centering-export">
        {t('centering.export.title')}
      </CustomText>
      {option('csv', 'file-delimited-outline')}
      {option('images', 'image-multiple-outline')}
      <CustomText role="status" className={styles.summary}>
        {progress === 'cancelling'
          ? t('centering.export.cancelling')
          : typeof progress === 'object'
            ? t('centering.export.progress', progress)
            : summary.filter(Boolean).join(' · ')}
      </CustomText>
      {!isBusy && wanted.images && missing > 0 && (
        <CustomText className={styles.warning}>
          {t('centering.export.missingImages', { count: missing })}
        </CustomText>
      )}
      {!isBusy && pending && (
        <CustomText className={styles.summary}>{t('centering.export.dismissed')}</CustomText>
      )}
      <div className={styles.buttons}>
        <Button mode="outlined" disabled={progress === 'cancelling'} onPress={cancel}>
          {t('centering.cancel')}
        </Button>
        <Button
          mode="contained"
          loading={isBusy}
          disabled={!mode || plan.length === 0 || (mode === 'images' && images === 0)}
          onPress={() => void run()}
        >
          {t('centering.export.button')}
        </Button>
      </div>
    </div>
  );
}
