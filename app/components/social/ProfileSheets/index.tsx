import { lazySheet } from '@app/components/ui/lazySheet';
import { overlapSheet, reportSheet } from '@app/lib/sheets/profile';

const ReportHost = lazySheet(reportSheet, () => import('./ReportSheet'));
const OverlapHost = lazySheet(overlapSheet, () => import('./WatchlistOverlapSheet'));

/** Stands once beside the tabs, for every profile that is open in one of them. */
export const ProfileSheetsHost = () => (
  <>
    <ReportHost />
    <OverlapHost />
  </>
);
