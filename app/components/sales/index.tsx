/** The sheets that record sales and correct them. They stand beside the tabs, for every screen. */
import { lazySheet } from '@app/components/ui/lazySheet';
import {
  closeSaleSheet,
  getSaleSheetRequest,
  useSaleSheetRequest,
  type SaleSheetRequest,
} from '@app/lib/sheets/saleSheet';

type Kind = SaleSheetRequest['kind'];
type RequestOf<Of extends Kind> = Extract<SaleSheetRequest, { kind: Of }> & { owner?: undefined };

export type SellPayload = Omit<RequestOf<'sell'>, 'seq'>;
export type SaleEditPayload = Omit<RequestOf<'edit'>, 'seq'>;

/** The sheets for selling and for editing a sale share one store, so that opening one closes the other. */
function requestsOf<Of extends Kind>(kind: Of) {
  const own = (request: SaleSheetRequest | null) =>
    request?.kind === kind ? (request as RequestOf<Of>) : null;
  return {
    useRequest: () => own(useSaleSheetRequest()),
    get: () => own(getSaleSheetRequest()),
    close: () => closeSaleSheet(kind),
  };
}

const SellHost = lazySheet<SellPayload>(requestsOf('sell'), () => import('./SellSheet'));
const SaleEditHost = lazySheet<SaleEditPayload>(requestsOf('edit'), () => import('./SaleEditSheet'));

export const SaleSheetHost = () => (
  <>
    <SellHost />
    <SaleEditHost />
  </>
);
