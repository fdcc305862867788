/*
 * Draws the settings of one widget and holds them as a draft until the user saves or cancels. The
 * stored options and the opening configuration are read when the screen mounts; each control then
 * replaces the draft with a changed copy, and the draft's `kind` decides which controls appear.
 * Only saving writes the configuration, asks the host for a redraw and reports `ok`; cancelling
 * leaves what is stored as it was.
 */
import { useRef, useState, useSyncExternalStore, type CSSProperties, type ReactNode } from 'react';
import { colorScheme } from '@platform/colorScheme';
import { widgetHost, type ConfigurationRequest } from '@platform/widgetHost';
import type { Region } from '@app/lib/catalog/regions';
import {
  themeOf,
  type WidgetConfig,
  type WidgetKind,
  type WidgetOption,
  type WidgetTheme,
} from '@app/lib/widgets/records';
import { widgetStorage } from '@app/lib/widgets/storage';
import { recordErrorOnce } from '@app/utils/logs';
import { ACCENT, DIVIDER, pick, SUBTLE, SURFACE, TEXT } from '../kit';
import { wt, type WidgetText } from '../texts';
import { CardPicker } from './CardPicker';
import { Action, Choices } from './controls';
import { initialState } from './initialState';
import styles from './configuration.module.css';

const TITLES: Readonly<Record<WidgetKind, WidgetText>> = {
  portfolio: 'config.titlePortfolio',
  movers: 'config.titleMovers',
  card: 'config.titleCard',
  watchlist: 'config.titleWatchlist',
};

const named = (options: readonly WidgetOption[]) => options.map(({ id, name }) => [id, name] as const);

/** The configuration with this theme. Following the phone's theme is stored as no theme. */
function withTheme({ theme: _, ...config }: WidgetConfig, theme: WidgetTheme): WidgetConfig {
  // The parameter pattern has already taken the old theme out, so going from `dark` to `system`
  // leaves no `theme` key behind.
  return theme === 'system' ? config : { ...config, theme };
}

/** Lets the user choose what one widget shows. It runs without the app's state, on what is stored for the widgets. */
export function WidgetConfigurationScreen({ widgetInfo, setResult }: ConfigurationRequest) {
  const { widgetId, widgetName } = widgetInfo;
  // The screen follows the current colour scheme, even when it changes while open. The theme
  // chosen for the widget doesn't alter the screen.
  const dark = useSyncExternalStore(colorScheme.watch, () => colorScheme.current) === 'dark';
  // No stored options count as empty lists, for which `initialState` keeps a stored choice instead
  // of treating it as gone.
  const [{ lists, watchlists }] = useState(() => widgetStorage.getOptions() ?? { lists: [], watchlists: [] });
  // Never updated: its configuration seeds the draft, and its fallback names the card that was
  // chosen on opening.
  const [start] = useState(() => initialState(widgetId, widgetName, lists, watchlists));
  const [config, setConfig] = useState(start.config);
  // A ref changes at once, without waiting for a render, so a second press right after the first
  // is ignored too.
  const isSaved = useRef(false);

  function save() {
    if (isSaved.current) return;
    isSaved.current = true;
    // Stored before the redraw is asked for, so that a drawing that reads the configuration finds
    // the new one.
    widgetStorage.setConfig(widgetId, config);
    // A waiting pin presets the next card widget that has no card yet. Saving a card widget uses
    // it up, even if another card was chosen; cancelling leaves it waiting.
    if (config.kind === 'card') widgetStorage.clearPendingPin();
    // Not awaited: the configuration is stored already, so a failed redraw is recorded and the
    // result is still `ok`.
    widgetHost.redraw(widgetName, widgetId).catch(recordErrorOnce);
    setResult('ok');
  }

  const appearance = (
    <Choices<WidgetTheme>
      heading={wt('config.appearance')}
      options={[
        ['system', wt('config.themeSystem')],
        ['light', wt('config.themeLight')],
        ['dark', wt('config.themeDark')],
      ]}
      value={themeOf(config)}
      onChoose={(theme) => setConfig(withTheme(config, theme))}
    />
  );

  function content(): ReactNode {
    switch (config.kind) {
      case 'portfolio':
        // With list 6 stored and no lists known, no option is marked, and the draft keeps 6 until
        // the user chooses.
        return (
          <Choices
            heading={wt('config.list')}
            options={[[null, wt('allLists')], ...named(lists)]}
            value={config.listId}
            onChoose={(listId) => setConfig({ ...config, listId })}
          />
        );
      case 'movers':
        return (
          <>
            <Choices<'market' | 'my'>
              heading={wt('config.source')}
              options={[
                ['market', wt('moversMarket')],
                ['my', wt('moversMy')],
              ]}
              value={config.source}
              onChoose={(source) => setConfig({ ...config, source })}
            />
            <Choices<Region | null>
              heading={wt('config.region')}
              options={[
                [null, wt('allRegions')],
                ['en', wt('regionEn')],
                ['jp', wt('regionJp')],
                ['zh', wt('regionZh')],
              ]}
              value={config.region}
              onChoose={(region) => setConfig({ ...config, region })}
            />
          </>
        );
      case 'watchlist':
        return (
          <Choices
            heading={wt('config.watchlist')}
            options={[[null, wt('allWatchlists')], ...named(watchlists)]}
            value={config.watchlistId}
            onChoose={(watchlistId) => setConfig({ ...config, watchlistId })}
          />
        );
      case 'card':
        // The picker remembers later picks itself, so the fallback from the opening is enough
        // here.
        return (
          <CardPicker
            itemId={config.itemId}
            fallback={start.fallback}
            onPick={(itemId) => setConfig({ ...config, itemId })}
          />
        );
    }
  }

  // `colorScheme` makes the browser draw its own parts, such as the search field, in the same
  // scheme. The cast is needed because the style type knows no custom properties.
  const colors = {
    '--surface': pick(SURFACE, dark),
    '--text': pick(TEXT, dark),
    '--subtle': pick(SUBTLE, dark),
    '--divider': pick(DIVIDER, dark),
    '--accent': pick(ACCENT, dark),
    '--primary-text': pick(ACCENT, dark),
    colorScheme: dark ? 'dark' : 'light',
  } as CSSProperties;
  return (
    <div className={styles.screen} style={colors}>
      <main className={styles.content}>
        <h1 className={styles.title}>{wt(TITLES[config.kind])}</h1>
        {config.kind === 'card' && appearance}
        {content()}
        {config.kind !== 'card' && appearance}
      </main>
      <footer className={styles.footer}>
        <Action label={wt('config.cancel')} onPress={() => setResult('cancel')} />
        <Action primary label={wt('config.save')} onPress={save} />
      </footer>
    </div>
  );
}
