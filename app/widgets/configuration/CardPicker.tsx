/*
 * Lets the user search for a card and reports the chosen id through `onPick`; the parent owns the
 * choice and hands it back as `itemId`. Region, scope and query are local state, and a change to
 * one of them starts a search whose answer is shown unless a later search has begun or the picker
 * is gone. The details of the chosen card are kept apart from the results, in `picked`, so that
 * its row stays on top while results come and go.
 */
import { useEffect, useState } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { moveFocus } from '@app/components/ui/roving';
import type { Region } from '@app/lib/catalog/regions';
import type { WidgetSearchItem } from '@app/lib/widgets/records';
import { widgetStorage } from '@app/lib/widgets/storage';
import { wt, type WidgetText } from '../texts';
import { Choices, Heading, Row } from './controls';
import { nameless } from './initialState';
import { searchWidgetItems, UNAVAILABLE, type SearchScope, type WidgetSearchResult } from './search';
import styles from './configuration.module.css';

const REGIONS: readonly (readonly [Region, WidgetText])[] = [
  ['en', 'config.regionEnglish'],
  ['jp', 'config.regionJapanese'],
  ['zh', 'config.regionSChinese'],
];
const SCOPES: readonly (readonly [SearchScope, WidgetText])[] = [
  ['all', 'config.scopeAll'],
  ['collected', 'config.scopeCollected'],
  ['watched', 'config.scopeWatched'],
];
/**
 * Messages for an empty result without a search term. With `all` that is how the picker opens,
 * since such a search returns nothing by rule; with the other two it means that the scope gave no
 * card in this region.
 */
const HINTS: Readonly<Record<SearchScope, WidgetText>> = {
  all: 'config.searchAllHint',
  collected: 'config.noCollected',
  watched: 'config.noWatched',
};

/**
 * A result with the query and scope that it answers, so that the message fits what was searched
 * and not what has been typed since.
 */
interface Answer {
  query: string;
  scope: SearchScope;
  result: WidgetSearchResult;
}

/** The message that says why there are no cards to choose from. */
function messageFor({ query, scope, result }: Answer): string | null {
  if (result.state !== 'ok') return wt('config.catalogUnavailable');
  if (result.items.length > 0) return null;
  // A query of blanks counts as none, so it gets the hint of its scope and not the message about
  // missing matches.
  return query.trim() ? wt('config.noMatches', { query: query.trim() }) : wt(HINTS[scope]);
}

/**
 * Empty parts are dropped first, so that no separator is left over: `['Tidepool', '']` gives
 * `Tidepool`.
 */
const joined = (parts: string[], separator: string) => parts.filter(Boolean).join(separator);
export const itemDetail = ({ setName, number }: WidgetSearchItem): string => joined([setName, number], ' · ');

interface Props {
  itemId: number | null;
  /** The chosen card, until a search has found it. */
  fallback: WidgetSearchItem | null;
  onPick: (itemId: number) => void;
}

export function CardPicker({ itemId, fallback, onPick }: Props) {
  const [ownerUserId] = useState(widgetStorage.getTokenUserId);
  const [preferLocalNames] = useState(() => widgetStorage.getDisplay()?.preferLocalNames === true);
  const [region, setRegion] = useState<Region>('en');
  const [scope, setScope] = useState<SearchScope>('all');
  const [query, setQuery] = useState('');
  const [answer, setAnswer] = useState<Answer>();
  // Begins as the fallback and ignores later changes of that prop. Afterwards it is the card last
  // pressed.
  const [picked, setPicked] = useState(fallback);

  useEffect(() => {
    // Belongs to this run of the effect. The cleanup clears it, so that a slow answer for `ot`
    // can't replace the one for `otter`.
    let isLatest = true;
    const show = (result: WidgetSearchResult) => {
      if (!isLatest) return;
      setAnswer({ query, scope, result });
      const items = result.state === 'ok' ? result.items : [];
      // A result for the picked card replaces it, which turns a bare `#8` into its name. The
      // updater form reads the current pick, as the user may have pressed another card while the
      // search ran.
      setPicked((card) => items.find((item) => item.itemId === card?.itemId) ?? card);
    };
    const search = { query, region, scope, preferLocalNames, ownerUserId };
    searchWidgetItems(search).then(show, () => show(UNAVAILABLE));
    return () => void (isLatest = false);
  }, [query, region, scope, preferLocalNames, ownerUserId]);

  // `itemId` decides which card is chosen and `picked` only supplies its texts. Where the two
  // disagree, the row shows the id alone.
  const chosen = itemId === null ? null : picked?.itemId === itemId ? picked : nameless(itemId);
  const found = answer?.result.state === 'ok' ? answer.result.items : [];
  // The chosen card is taken out of the results, so that it appears once and the keys stay unique:
  // with 7 chosen and 3, 7, 9 found, the rows are 7, 3, 9.
  const cards = [...(chosen ? [chosen] : []), ...found.filter((item) => item.itemId !== itemId)];
  const message = answer && messageFor(answer);
  const label = (options: readonly (readonly [string, WidgetText])[]) =>
    options.map(([value, key]) => [value, wt(key)] as const);

  return (
    <>
      <Choices
        chips
        heading={wt('config.region')}
        options={label(REGIONS) as [Region, string][]}
        value={region}
        onChoose={setRegion}
      />
      <Choices
        chips
        heading={wt('config.filter')}
        options={label(SCOPES) as [SearchScope, string][]}
        value={scope}
        onChoose={setScope}
      />
      <Heading>{wt('config.card')}</Heading>
      <label className={styles.search}>
        <MaterialDesignIcons name="magnify" size={22} className={styles.magnifier} />
        <input
          type="search"
          enterKeyHint="search"
          autoCorrect="off"
          autoCapitalize="none"
          autoComplete="off"
          spellCheck={false}
          placeholder={wt('config.searchItems')}
          aria-label={wt('config.searchItems')}
          className={styles.input}
          value={query}
          onChange={(event) => setQuery(event.target.value)}
        />
      </label>
      {cards.length > 0 && (
        <div
          role="radiogroup"
          aria-label={wt('config.card')}
          className={styles.rows}
          // The chosen card moves to the top, so that the arrows choose nothing by themselves.
          onKeyDown={(event) => moveFocus(event, '[role=radio]')}
        >
          {cards.map((card, index) => (
            <Row
              key={card.itemId}
              label={card.name}
              detail={itemDetail(card)}
              accessibilityLabel={joined([card.name, card.setName, card.number], ', ')}
              selected={card.itemId === itemId}
              reachable={index === 0}
              onPress={() => {
                // Set together with the parent's id, so that the row keeps its name when a later
                // search no longer finds the card.
                setPicked(card);
                onPick(card.itemId);
              }}
            />
          ))}
        </div>
      )}
      <p role="status" className={styles.message}>
        {message}
      </p>
    </>
  );
}
