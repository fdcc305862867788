/**
 * Draws the widgets when the home screen asks for it, from what the app has left in the widgets' key-value store and
 * what the backend answers.
 */
import {
  widgetHost,
  type Drawing,
  type DrawingPart,
  type WidgetEvent,
  type WidgetInfo,
} from '@platform/widgetHost';
import type { WidgetPayload } from '@formats/widgetData';
import { toItemId } from '@app/lib/catalog/regions';
import { fetchWidgetPayload, inlineThumbnails, isPayloadFor } from '@app/lib/widgets/exchange';
import {
  ANDROID_WIDGETS,
  defaultConfig,
  FALLBACK_DISPLAY,
  sameConfig,
  themeOf,
  type WidgetConfig,
} from '@app/lib/widgets/records';
import { widgetStorage } from '@app/lib/widgets/storage';
import { effectiveSize } from './fitting/metrics';
import type { Look } from './kit';
import { ensureWidgetLanguage } from './texts';
import { CardWidget } from './views/CardWidget';
import { MoversWidget } from './views/MoversWidget';
import { PortfolioWidget } from './views/PortfolioWidget';
import { ChooseCardView, StateView, type WidgetState } from './views/StateView';
import { WatchlistWidget } from './views/WatchlistWidget';

const configOf = ({ widgetId, widgetName }: WidgetInfo): WidgetConfig =>
  widgetStorage.getConfig(widgetId) ?? defaultConfig(widgetName);

/** The widget as it stands now: the user may have resized it while an answer was on its way. */
const currentInfo = (widgetInfo: WidgetInfo): WidgetInfo =>
  widgetHost.widgets(widgetInfo.widgetName).find(({ widgetId }) => widgetId === widgetInfo.widgetId) ??
  widgetInfo;

type Box = Pick<Look, 'dark' | 'width' | 'height' | 'fontScale'>;

/** Draws in the theme that the user chose, or in both when the widget follows the phone. */
function represent(
  { width, height, fontScale }: WidgetInfo,
  config: WidgetConfig,
  draw: (box: Box) => DrawingPart,
): Drawing {
  const size = effectiveSize(config.kind, width, height);
  const drawIn = (dark: boolean) => draw({ dark, ...size, fontScale });
  const theme = themeOf(config);
  return theme === 'system' ? { light: drawIn(false), dark: drawIn(true) } : drawIn(theme === 'dark');
}

const drawState = (widgetInfo: WidgetInfo, config: WidgetConfig, state: WidgetState): Drawing =>
  represent(widgetInfo, config, ({ dark, height, fontScale }) => StateView(state, dark, height, fontScale));

function drawPayload(
  widgetInfo: WidgetInfo,
  config: WidgetConfig,
  data: WidgetPayload,
  stale: boolean,
): Drawing {
  const nowMs = Date.now();
  return represent(widgetInfo, config, (box) => {
    const look: Look = { ...box, stale, nowMs };
    if (config.kind === 'portfolio' && data.type === 'portfolio')
      return PortfolioWidget({ data, config, ...look });
    if (data.type === 'movers') return MoversWidget({ data, config, ...look });
    if (data.type === 'watchlist') return WatchlistWidget({ data, config, ...look });
    if (data.type === 'card') return CardWidget({ data, ...look });
    return StateView('error', box.dark, box.height, box.fontScale);
  });
}

/** The cached answer of the backend, unless it belongs to an earlier configuration. */
function cachedPayload(widgetId: number, config: WidgetConfig): WidgetPayload | null {
  const stored = widgetStorage.getPayload(widgetId);
  if (!stored || !sameConfig(stored.config, config)) return null;
  try {
    const payload: unknown = JSON.parse(stored.json);
    return isPayloadFor(config, payload) ? payload : null;
  } catch {
    return null;
  }
}

export async function cachedRepresentation(widgetInfo: WidgetInfo): Promise<Drawing | null> {
  if (!widgetStorage.getToken()) return null;
  await ensureWidgetLanguage();
  const config = configOf(widgetInfo);
  const payload = cachedPayload(widgetInfo.widgetId, config);
  return payload && drawPayload(currentInfo(widgetInfo), config, payload, false);
}

export async function buildWidgetRepresentation(widgetInfo: WidgetInfo): Promise<Drawing> {
  await ensureWidgetLanguage();
  const { widgetId, widgetName } = widgetInfo;
  const config = configOf(widgetInfo);
  const token = widgetStorage.getToken();
  if (!token) return drawState(widgetInfo, config, 'signed_out');
  if (config.kind === 'card' && config.itemId === null)
    return represent(widgetInfo, config, ({ dark, height, fontScale }) =>
      ChooseCardView(widgetId, dark, height, fontScale),
    );

  const result = await fetchWidgetPayload(config, token, widgetStorage.getDisplay() ?? FALLBACK_DISPLAY);
  const payload = result.kind === 'ok' ? await inlineThumbnails(result.payload) : null;

  // No await from here on: what is stored must belong to the user and the configuration of this moment.
  const now = currentInfo(widgetInfo);
  const currentToken = widgetStorage.getToken();
  if (currentToken !== token) return drawState(now, config, currentToken ? 'error' : 'signed_out');
  const currentConfig = configOf(widgetInfo);
  if (!sameConfig(currentConfig, config) || themeOf(currentConfig) !== themeOf(config))
    return buildWidgetRepresentation(widgetInfo);

  if (result.kind === 'state') {
    // Otherwise the next resizing would show the removed list or card from the cache.
    widgetStorage.clearPayload(widgetId);
    return drawState(now, config, result.state);
  }
  if (!payload) {
    const cached = cachedPayload(widgetId, config);
    return cached ? drawPayload(now, config, cached, true) : drawState(now, config, 'error');
  }
  const isPlaced = widgetHost.widgets(widgetName).some((widget) => widget.widgetId === widgetId);
  if (isPlaced) widgetStorage.setPayload(widgetId, { config, json: JSON.stringify(payload) });
  return drawPayload(now, config, payload, false);
}

/** The user has placed the widget that the card screen offered: it shows that card. */
async function takePin({ widgetId, widgetName }: WidgetInfo, data: Record<string, unknown>) {
  const itemId = toItemId(data.itemId);
  if (widgetName !== ANDROID_WIDGETS.card || itemId === null) return;
  if (widgetStorage.getPendingPin()?.itemId === itemId) widgetStorage.clearPendingPin();
  const config = widgetStorage.getConfig(widgetId);
  if (config?.kind === 'card' && config.itemId !== null) return;
  widgetStorage.setConfig(widgetId, {
    kind: 'card',
    itemId,
    ...(config?.theme && { theme: config.theme }),
  });
  await widgetHost.redraw(widgetName, widgetId);
}

export async function widgetTaskHandler(event: WidgetEvent, show: (drawing: Drawing) => void): Promise<void> {
  const { widgetInfo } = event;
  if (event.action === 'WIDGET_DELETED') return widgetStorage.clearEntry(widgetInfo.widgetId);
  if (event.action === 'WIDGET_CLICK') {
    if (event.clickAction === 'WIDGET_PINNED') await takePin(widgetInfo, event.clickActionData);
    return;
  }
  // The cached answer shows at once, also without a network. A fresh one follows, unless the widget was only resized.
  const cached = await cachedRepresentation(widgetInfo);
  if (cached) show(cached);
  if (!cached || event.action !== 'WIDGET_RESIZED') show(await buildWidgetRepresentation(widgetInfo));
}
