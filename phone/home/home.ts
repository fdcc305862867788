/**
 * The drawn phone's home screen, which only shows widgets. It stores which ones are placed; their drawings come from
 * whichever page of the app is open.
 */
import type {
  ClickAction,
  ConfigurationResult,
  Drawing,
  HomeScreen,
  WidgetAction,
  WidgetInfo,
  WidgetPage,
} from '@platform/widgetHost';
import { showDrawing } from '@platform/widgetHost/render';
import type { Ask } from '../questions';
import { KINDS } from './kinds';
import { resizeByHand } from './resize';

interface Options {
  /** The element that holds the widgets. */
  place: HTMLElement;
  ask: Ask;
  isDark(): boolean;
  fontScale(): number;
  openLink(address: string): void;
  /** Called when the app's configuration screen opens or closes. The app's page must be visible meanwhile. */
  onConfigure(isOpen: boolean): void;
}

type Placed = Omit<WidgetInfo, 'fontScale'>;

interface Widget extends Placed {
  element: HTMLElement;
  face: HTMLElement;
  drawing?: Drawing;
  /** Whether the widget has been resized since it was last drawn. */
  isBehind?: boolean;
}

const STORED = 'phone.widgets';
/** Milliseconds between updates of a widget, as on usual phones. */
const UPDATES_MS = 30 * 60 * 1000;

export function createHomeScreen(options: Options) {
  const { place, ask, isDark, fontScale } = options;
  const widgets = new Map<number, Widget>();
  let page: WidgetPage | undefined;
  /** Calls for the next page of the app, while none is open. */
  let waiting: ((page: WidgetPage) => void)[] = [];
  let leaveConfiguration: (() => void) | undefined;

  const withPage = (work: (page: WidgetPage) => void) => void (page ? work(page) : waiting.push(work));

  const placedOf = ({ widgetId, widgetName, width, height }: Placed): Placed => {
    return { widgetId, widgetName, width, height };
  };
  const infoOf = (widget: Placed): WidgetInfo => ({ ...placedOf(widget), fontScale: fontScale() });
  const tell = (widget: Placed, action: WidgetAction) =>
    withPage((page) => page.handle({ ...action, widgetInfo: infoOf(widget) }));
  const update = () => widgets.forEach((widget) => tell(widget, { action: 'WIDGET_UPDATE' }));

  const store = () => localStorage.setItem(STORED, JSON.stringify([...widgets.values()].map(placedOf)));

  function draw({ face, drawing }: Widget) {
    if (!drawing) return;
    const part = 'light' in drawing ? drawing[isDark() ? 'dark' : 'light'] : drawing;
    showDrawing(face, part, { fontScale: fontScale(), click });
  }

  function click(action: ClickAction) {
    if (action.action === 'OPEN_URI') return options.openLink(action.uri);
    const widget = widgets.get(action.widgetId);
    if (widget) void configure(widget);
  }

  function add(placed: Placed): Widget {
    const { label } = KINDS[placed.widgetName]!;
    const element = document.createElement('section');
    element.className = 'widget';
    element.ariaLabel = `${label} widget`;
    const face = document.createElement('div');
    face.className = 'face';
    const widget: Widget = { ...placed, element, face };
    const menu = document.createElement('button');
    menu.type = 'button';
    menu.className = 'menu';
    menu.ariaLabel = 'Change this widget';
    menu.textContent = '⋯';
    menu.addEventListener('click', () => void change(widget));
    element.addEventListener('contextmenu', () => void change(widget));
    const handle = resizeByHand(element, widget, (isSettled) => {
      if (isSettled) store();
      else if (widget.isBehind) return;
      widget.isBehind = true;
      tell(widget, { action: 'WIDGET_RESIZED' });
    });
    element.append(face, menu, handle);
    place.append(element);
    widgets.set(widget.widgetId, widget);
    store();
    return widget;
  }

  function remove(widget: Widget) {
    widget.element.remove();
    widgets.delete(widget.widgetId);
    store();
    tell(widget, { action: 'WIDGET_DELETED' });
  }

  function create(widgetName: string): Widget {
    const { width, height } = KINDS[widgetName]!;
    // Ids are never reused, since the settings of a deleted widget may still be stored.
    const widgetId = Number(localStorage.getItem(`${STORED}.last`)) + 1;
    localStorage.setItem(`${STORED}.last`, String(widgetId));
    const widget = add({ widgetId, widgetName, width, height });
    widget.element.scrollIntoView({ block: 'nearest' });
    return widget;
  }

  const configure = (widget: Placed) =>
    new Promise<ConfigurationResult>((resolve) => {
      withPage((page) => {
        leaveConfiguration?.();
        const end = (result: ConfigurationResult) => {
          if (leaveConfiguration === leave) {
            leaveConfiguration = undefined;
            options.onConfigure(false);
          }
          resolve(result);
        };
        const leave = () => end('cancel');
        leaveConfiguration = leave;
        options.onConfigure(true);
        page.configure(infoOf(widget)).then(end, leave);
      });
    });

  async function change(widget: Widget) {
    const { label } = KINDS[widget.widgetName]!;
    const choice = await ask(label, { configure: 'Settings', remove: 'Remove', close: 'Close' });
    if (choice === 'configure') await configure(widget);
    else if (choice === 'remove') remove(widget);
  }

  /** Opens the configuration first, as phones do. Cancelling it places no widget. */
  async function placeNew() {
    const labels = Object.entries(KINDS).map(([name, { label }]) => [name, label]);
    const choice = await ask<string>('Which widget?', { ...Object.fromEntries(labels), close: 'Close' });
    if (choice === 'close') return;
    const widget = create(choice);
    if ((await configure(widget)) === 'ok') tell(widget, { action: 'WIDGET_ADDED' });
    else remove(widget);
  }

  const homeScreen: HomeScreen = {
    connect(next) {
      page = next;
      const now = waiting;
      waiting = [];
      for (const work of now) work(next);
      for (const widget of widgets.values()) if (!widget.drawing) tell(widget, { action: 'WIDGET_UPDATE' });
    },
    widgets: () => [...widgets.values()].map(infoOf),
    show(widgetId, drawing) {
      const widget = widgets.get(widgetId);
      if (!widget) return;
      // A copy, since the page's own object becomes unusable when the page closes.
      widget.drawing = structuredClone(drawing);
      widget.isBehind = false;
      draw(widget);
    },
    async pin(widgetName, data) {
      const { label } = KINDS[widgetName]!;
      const choice = await ask(`Add the ${label} widget to the home screen?`, {
        add: 'Add',
        refuse: 'Cancel',
      });
      if (choice !== 'add') return;
      const widget = create(widgetName);
      tell(widget, { action: 'WIDGET_ADDED' });
      tell(widget, { action: 'WIDGET_CLICK', clickAction: 'WIDGET_PINNED', clickActionData: data });
    },
  };

  for (const placed of JSON.parse(localStorage.getItem(STORED) ?? '[]') as Placed[]) add(placed);
  setInterval(update, UPDATES_MS);

  return {
    homeScreen,
    placeNew,
    update,
    /** Called when the app's page is replaced by another one, which isn't ready yet. */
    disconnect() {
      page = undefined;
      leaveConfiguration?.();
    },
    /** Called when the phone has switched between light and dark. */
    redraw: () => widgets.forEach(draw),
    /** Called when the text size has changed, on which layouts depend. */
    refit: () => widgets.forEach((widget) => tell(widget, { action: 'WIDGET_RESIZED' })),
  };
}
