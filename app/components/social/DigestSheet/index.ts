import { lazySheet } from '@app/components/ui/lazySheet';
import { digestSheet } from '@app/lib/sheets/digestSheet';

/** Stands once beside the tabs. */
export const DigestSheetHost = lazySheet(digestSheet, () => import('./DigestSheet'));
