/**
 * Home-screen widgets: the phone's home screen places them and says when they are to be drawn; a task of the app draws
 * them. Browsers have no such home screen, the drawn phone has one.
 *
 * Whichever page of the app is open answers for the widgets: the app itself for as long as it runs, also in the
 * background, else a small page that loads nothing but the task. There is never more than one, so all of them share
 * what is stored without further ado.
 */
import { back } from '@platform/back';
import { device } from '@platform/device';
import type { Drawing } from './drawing';

export type * from './drawing';

/** One placed widget. */
export interface WidgetInfo {
  widgetId: number;
  /** The provider, by which the phone knows this kind of widget. */
  widgetName: string;
  /** In pixels of the phone. */
  width: number;
  height: number;
  /** The text size that the user has set; 1 is the usual one. */
  fontScale: number;
}

/** An event of a placed widget. */
export type WidgetAction =
  | { action: 'WIDGET_ADDED' | 'WIDGET_UPDATE' | 'WIDGET_RESIZED' | 'WIDGET_DELETED' }
  /** "WIDGET_PINNED" tells that a widget that the app asked for has been placed; the data comes back with it. */
  | { action: 'WIDGET_CLICK'; clickAction: string; clickActionData: Record<string, unknown> };

export type WidgetEvent = WidgetAction & { widgetInfo: WidgetInfo };

/** "cancel" leaves the widget as it was, and takes one away that was just being placed. */
export type ConfigurationResult = 'ok' | 'cancel';

export interface ConfigurationRequest {
  widgetInfo: WidgetInfo;
  setResult(result: ConfigurationResult): void;
}

/** What the app implements to draw widgets. */
export interface WidgetTask {
  /** Answers an event; the home screen keeps the last drawing that it is given. */
  handle(event: WidgetEvent, show: (drawing: Drawing) => void): Promise<void>;
  /** A fresh drawing of one widget, for `redraw`. */
  draw(widgetInfo: WidgetInfo): Promise<Drawing>;
  /** Draws the configuration screen into an empty element that fills the phone; returns a function that ends it. */
  configure(place: HTMLElement, request: ConfigurationRequest): () => void;
}

/** The functions of the app's open page that the home screen calls. */
export interface WidgetPage {
  handle(event: WidgetEvent): void;
  configure(widgetInfo: WidgetInfo): Promise<ConfigurationResult>;
}

/** The functions of the home screen that the app's page calls. */
export interface HomeScreen {
  /** A page that comes later takes the place of an earlier one. */
  connect(page: WidgetPage): void;
  widgets(): WidgetInfo[];
  show(widgetId: number, drawing: Drawing): void;
  /** Asks the user whether to place a new widget. */
  pin(widgetName: string, data: Record<string, unknown>): void;
}

const homeScreen = () => device.system?.homeScreen;

/** Loaded with the first event: most starts need none of it. */
let loadTask: (() => Promise<WidgetTask>) | undefined;

function configure(widgetInfo: WidgetInfo): Promise<ConfigurationResult> {
  // A modal dialog, since the app beneath may have left one of its own open.
  const place = document.createElement('dialog');
  place.style.cssText = `inset: 0; box-sizing: border-box; inline-size: 100%; block-size: 100%; max-inline-size: none;
    max-block-size: none; margin: 0; padding: 0; border: 0; outline: none; overflow: clip; color: inherit`;
  document.body.append(place);
  place.showModal();
  const ends = [() => place.remove()];
  return new Promise<ConfigurationResult>((resolve, reject) => {
    const cancel = () => {
      resolve('cancel');
      return true;
    };
    ends.push(back.on(cancel));
    place.addEventListener('cancel', (event) => {
      event.preventDefault();
      cancel();
    });
    const open = async () => {
      const task = await loadTask!();
      if (place.isConnected) ends.unshift(task.configure(place, { widgetInfo, setResult: resolve }));
    };
    open().catch(reject);
  }).finally(() => ends.forEach((end) => end()));
}

export const widgetHost = {
  /** False on a phone whose home screen shows no widgets: nothing about them is offered there. */
  get isThere(): boolean {
    return Boolean(homeScreen());
  },

  /** From now on this page answers for the widgets. */
  register(load: () => Promise<WidgetTask>): void {
    loadTask = load;
    homeScreen()?.connect({
      handle(event) {
        const { widgetId } = event.widgetInfo;
        const answer = async () =>
          (await load()).handle(event, (drawing) => homeScreen()?.show(widgetId, drawing));
        answer().catch(reportError);
      },
      configure,
    });
  },

  /** The placed widgets of a provider. */
  widgets: (widgetName: string): WidgetInfo[] =>
    (homeScreen()?.widgets() ?? []).filter((widget) => widget.widgetName === widgetName),

  /** Draws all widgets of a provider anew, or only the one with that id. */
  async redraw(widgetName: string, widgetId?: number): Promise<void> {
    const widgets = widgetHost
      .widgets(widgetName)
      .filter((widget) => widgetId === undefined || widget.widgetId === widgetId);
    if (widgets.length === 0 || !loadTask) return;
    const task = await loadTask();
    await Promise.all(
      widgets.map(async (widget) => homeScreen()?.show(widget.widgetId, await task.draw(widget))),
    );
  },

  /**
   * Asks the user whether to place a new widget; its task hears of it by "WIDGET_PINNED", with the data. False when the
   * phone can't.
   */
  pin(widgetName: string, data: Record<string, unknown>): boolean {
    homeScreen()?.pin(widgetName, data);
    return widgetHost.isThere;
  },
};
