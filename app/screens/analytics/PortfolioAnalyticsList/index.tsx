/** The whole of a list of which an analysis shows the first rows. */
import { useRoute, type RouteProp } from '@react-navigation/core';
import { tierLabel } from '@app/components/cards/gradeLabels';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { useTitle } from '@app/components/ui/Header/useTitle';
import { useSetsByIds } from '@app/lib/catalog/hooks';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { useTranslation, type Translate } from '@app/lib/i18n';
import { useListIndex } from '@app/lib/userData/hooks';
import { useUserDataReady } from '@app/lib/userData/joinHooks';
import type { RouteParams } from '@app/navigation/routes';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { ForUser } from '../Page';
import {
  BuysKindList,
  DuplicatesKindList,
  GradeCandidatesKindList,
  HoldingsKindList,
  UnpricedKindList,
} from './copies';
import { CollectionMovers, WatchlistMovers } from './movers';
import { readRequest, type ListRequest } from './params';
import { MissingKindList, SetsKindList } from './sets';

/**
 * Checks the route's parameters with readRequest, derives the title and the caption from the
 * result, and lets List choose the component for the kind. ForUser gets a function, so List is
 * created when ForUser calls it.
 */
export default function PortfolioAnalyticsList() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'PortfolioAnalyticsList'>>();
  const request = readRequest(params);
  const { kind, setId } = request;
  // The list id is read from the raw parameters, which may be undefined, and goes through the
  // alias table first, so a link with an id that has since got an alias still finds its list.
  const wanted = useAppState(
    ({ tempReducer }) => params?.listId && resolveAlias(tempReducer.idAliases, params.listId),
  );
  // If the list no longer exists, all lists are shown.
  const { byId } = useListIndex();
  const list = wanted ? byId.get(wanted) : undefined;

  const isReady = useUserDataReady();
  // Asks for no set until the user's data is ready, and for none when the request has no set id.
  const { sets, loading } = useSetsByIds(isReady && setId !== null ? [setId] : []);
  // The catalogue's name wins over the one in the route. The latter bridges the time until the
  // record is there, but readRequest keeps it for the missing cards alone.
  const setName = (setId !== null && sets.get(setId)?.name) || request.setName;

  const name = kind ? t(`screens:portfolioAnalytics.list.${kind}`) : '';
  // The missing cards of a named set carry the set's name as their title. The name of the kind
  // then moves to the caption, so neither is shown twice.
  const isNamedBySet = kind === 'missing' && setName !== null;
  useTitle(isNamedBySet ? setName : name);

  // Conditions that don't apply leave false, null or undefined here, and the filter drops them
  // along with empty strings. A request for graded cards among the movers of one list gives the
  // texts for cards and graded, then the list's name, joined by dots.
  const parts = [
    isNamedBySet ? name : setName,
    ...scopeTexts(t, request),
    list?.name,
    kind !== 'missing' && request.region && t(regionLabelKey(request.region)),
  ].filter((part) => typeof part === 'string' && part);
  // An empty caption means that a name is still to come, null that there is nothing to name. Other
  // parts take precedence: with a region chosen, the caption shows that region while the set's
  // name loads.
  const isNaming = kind !== 'missing' && setId !== null && !setName && loading;
  const caption = parts.length ? parts.join(' · ') : isNaming ? '' : null;
  return <ForUser>{() => <List {...request} listId={list?.id ?? null} caption={caption} />}</ForUser>;
}

/**
 * Gives false in place of each text that doesn't apply; the caller filters those out.
 */
function scopeTexts(t: Translate, { kind, product, grading, target }: ListRequest) {
  return [
    // The top holdings contain only cards anyway, unless sealed products were asked for.
    (product === 'sealed' || (product === 'cards' && kind !== 'topHoldings')) &&
      t(`components.market.filter.${product}`),
    grading === 'graded' && t('components.grading.filter.graded'),
    grading === 'ungraded' && t('components.grading.series.ungraded'),
    kind === 'gradeCandidates' && tierLabel(t, target),
  ];
}

export interface ListProps extends ListRequest {
  listId: string | null;
  /** Names what the list is filtered by. It is empty while that name is still being looked up. */
  caption: string | null;
}

/**
 * The order of the checks matters. Grade candidates and buys come first, so they ignore the
 * watchlists; after them, movers are the one kind that watchlists have. Top holdings asked for
 * with a watchlist therefore end at the empty message, as does a null kind.
 */
function List(props: ListProps) {
  const { t } = useTranslation();
  const { kind, setId, watchlists } = props;
  if (kind === 'gradeCandidates') return <GradeCandidatesKindList {...props} />;
  if (kind === 'buys') return <BuysKindList {...props} />;
  if (watchlists) {
    if (kind === 'movers') return <WatchlistMovers {...props} id={watchlists.id} />;
  } else {
    if (kind === 'movers') return <CollectionMovers {...props} />;
    if (kind === 'topHoldings') return <HoldingsKindList {...props} />;
    if (kind === 'duplicates') return <DuplicatesKindList {...props} />;
    if (kind === 'unpriced') return <UnpricedKindList {...props} />;
    if (kind === 'sets') return <SetsKindList {...props} />;
    // Without a set id there is nothing to be missing from. The check also narrows the type, which
    // is why setId is passed again after the spread.
    if (kind === 'missing' && setId !== null) return <MissingKindList {...props} setId={setId} />;
  }
  return <MarketStateView kind="empty" message={t('screens:portfolioAnalytics.list.empty')} />;
}
