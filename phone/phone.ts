/**
 * The drawn phone: it shows the app in a frame and drives the app's `device` as a real phone's system would. The
 * controls beside it hold all that the phone knows, so that an app that starts again finds everything as it was.
 */
import type { Facts, Launch, Signals } from '@platform/device';
import { appAddress } from './address';
import { cameraWith, endStreams, setTaken, showCard, type View } from './camera/camera';
import { createHomeScreen } from './home/home';
import { drawKeys } from './keys';
import { createQuestions } from './questions';
import { createSystem } from './system';

// The same measures as in phone.css.
const BODY = { length: 868, breadth: 414 };
const MARGIN = 32;

const UPRIGHT = { top: 44, bottom: 24, left: 0, right: 0 };
const ON_ITS_SIDE = { top: 0, bottom: 24, left: 44, right: 0 };

const stage = document.querySelector('main')!;
const phone = document.querySelector<HTMLElement>('.phone')!;
const frame = document.querySelector('iframe')!;
const keys = document.querySelector<HTMLElement>('.keys')!;
const form = document.querySelector('form')!;
const control = (name: string) => form.elements.namedItem(name) as HTMLInputElement;
const [network, keyboard, background] = [control('network'), control('keyboard'), control('background')];
const [turned, dark, refuses, link] = [
  control('turned'),
  control('dark'),
  control('refuses'),
  control('link'),
];
const [view, held, permission, taken] = [
  control('view'),
  control('held'),
  control('permission'),
  control('taken'),
];

// Simulates nothing in a narrow window, which has no room for the controls to undo it.
const wide = matchMedia('(min-width: 700px)');

let lock: Facts['orientationLock'];
let launch: Launch = {};

/** Cached, because the app looks for cameras again whenever this object changes. */
let camera: { source: Facts['camera']; made: string } | undefined;

function drawnCamera(isTurned: boolean): Facts['camera'] {
  if (view.value === 'own') return undefined;
  const made = `${permission.value} ${isTurned}`;
  if (camera?.made !== made)
    camera = { made, source: cameraWith(permission.value as PermissionState, isTurned) };
  return camera.source;
}

async function holdCard() {
  if (view.value === 'own') return endStreams();
  const isFound = await showCard(view.value as View, held.value.trim());
  held.setCustomValidity(isFound ? '' : 'There is no such card.');
  held.reportValidity();
}

// Stored like on a phone, since the app remembers that it has asked for the permission.
const PERMISSION_KEY = 'phone.notifications';
const [fingerprint, notifications, older] = [
  control('fingerprint'),
  control('notifications'),
  control('older'),
];

function notificationPermission(): NotificationPermission {
  if (notifications.checked) return 'granted';
  return localStorage.getItem(PERMISSION_KEY) ? 'denied' : 'default';
}

function allowNotifications(allowed: boolean) {
  notifications.checked = allowed;
  localStorage.setItem(PERMISSION_KEY, allowed ? 'granted' : 'denied');
  update();
}

const ask = createQuestions(document.querySelector('.system')!);

const fontScale = control('fontScale');
let isConfiguring = false;
const home = createHomeScreen({
  place: document.querySelector('.widgets')!,
  ask,
  isDark: () => dark.checked,
  fontScale: () => Number(fontScale.value),
  openLink: (address) => openApp('link', address),
  onConfigure(isOpen) {
    isConfiguring = isOpen;
    draw();
  },
});

const system = createSystem({
  place: document.querySelector('.system')!,
  ask,
  homeScreen: home.homeScreen,
  hasFingerprint: () => fingerprint.checked,
  allowNotifications,
  openSettings: () => notifications.focus(),
  open: ({ id, data }) => openApp('notification', { id, data }),
});

/** The app's `device`, once it has loaded. Each start creates a new one. */
const app = () => frame.contentDocument?.defaultView?.device;

const APP = appAddress(location.href);
/** The page that draws the widgets while the app is closed. */
const CLOSED = `${location.origin}/widgets.html`;
let isClosed = false;

function load(address: string) {
  home.disconnect();
  isClosed = address === CLOSED;
  // Replaces the address without an entry in the history, which belongs to the app.
  frame.contentWindow!.location.replace(address);
}

function closeApp() {
  launch = {};
  keyboard.checked = false;
  background.checked = true;
  update();
  load(CLOSED);
}

/** Closes the app's configuration screen as the back button would. */
function leaveConfiguration() {
  if (isConfiguring) app()?.send('back', undefined);
}

/** Brings the app to the front, and starts it if it was closed. */
function openApp<Name extends 'link' | 'notification'>(name?: Name, value?: Signals[Name]) {
  leaveConfiguration();
  background.checked = false;
  update();
  if (name && value && (isClosed || !app())) launch = { [name]: value };
  else if (name && value) app()!.send(name, value);
  if (isClosed) load(APP);
}

function facts(): Facts {
  const landscape = turned.checked && !lock;
  const driven = {
    online: network.checked ? undefined : false,
    appState: background.checked ? 'background' : 'active',
    keyboardHeight: keyboard.checked ? keys.offsetHeight : 0,
    insets: landscape ? ON_ITS_SIDE : UPRIGHT,
    colorScheme: dark.checked ? 'dark' : 'light',
    orientation: landscape ? 'landscape' : 'portrait',
    refusesAddresses: refuses.checked,
    camera: drawnCamera(landscape),
    olderSignIn: older.value,
    notifications: notificationPermission(),
    presence: { kinds: ['fingerprint'], isEnrolled: fingerprint.checked, hasCode: true },
  } satisfies Facts;
  return wide.matches ? driven : Object.fromEntries(Object.keys(driven).map((name) => [name, undefined]));
}

function draw() {
  phone.dataset.stands = !turned.checked ? 'upright' : lock ? 'sideways' : 'landscape';
  phone.classList.toggle('offline', !network.checked);
  phone.classList.toggle('typing', keyboard.checked);
  phone.classList.toggle('away', background.checked && !isConfiguring);
  phone.style.colorScheme = dark.checked ? 'dark' : 'light';
  const [width, height] = turned.checked ? [BODY.length, BODY.breadth] : [BODY.breadth, BODY.length];
  const room = Math.min((stage.clientWidth - MARGIN) / width, (stage.clientHeight - MARGIN) / height);
  phone.style.setProperty('--scale', String(Math.min(1, room)));
}

function update() {
  draw();
  app()?.change(facts());
}

/** Shows what the app has changed itself: it may hide the keyboard and lock the screen in portrait. */
function follow() {
  const { keyboardHeight, orientationLock, olderSignIn = '' } = app()!.facts;
  if (wide.matches) {
    keyboard.checked = Boolean(keyboardHeight);
    older.value = olderSignIn;
  }
  if (orientationLock === lock) return draw();
  lock = orientationLock;
  update();
}

function pressBack() {
  if (background.checked && !isConfiguring) return;
  if (keyboard.checked) keyboard.checked = false;
  else if (!app()?.send('back', undefined)) background.checked = true;
  update();
}

function restart() {
  launch = { restored: true };
  keyboard.checked = background.checked = false;
  update();
  if (isClosed) return load(APP);
  home.disconnect();
  frame.contentDocument?.location.reload();
}

function openLink() {
  const address = URL.parse(link.value, location.origin)?.href;
  link.setCustomValidity(address ? '' : 'This is not an address.');
  if (link.reportValidity() && address) openApp('link', address);
}

function showClock() {
  const now = new Date();
  const text = now.toLocaleTimeString([], { hour: 'numeric', minute: '2-digit' });
  for (const clock of document.querySelectorAll('time')) clock.textContent = text;
  setTimeout(showClock, 60_000 - (now.getTime() % 60_000));
}

globalThis.deviceAtStart = {
  get facts() {
    return facts();
  },
  get launch() {
    return launch;
  },
  get system() {
    return wide.matches ? system : undefined;
  },
  started() {
    launch = {};
    lock = undefined;
    home.disconnect();
    app()!.watch(follow);
    draw();
  },
};

const systemIsDark = matchMedia('(prefers-color-scheme: dark)');
const takeSystemScheme = () => {
  dark.checked = systemIsDark.matches;
  home.redraw();
  update();
};
systemIsDark.addEventListener('change', takeSystemScheme);
takeSystemScheme();

control('back').addEventListener('click', pressBack);
control('restart').addEventListener('click', restart);
control('hold').addEventListener('click', () => void holdCard());
for (const field of [view, held]) field.addEventListener('change', () => void holdCard());
held.addEventListener('input', () => held.setCustomValidity(''));
taken.addEventListener('change', () => setTaken(taken.checked));
link.addEventListener('input', () => link.setCustomValidity(''));
notifications.checked = localStorage.getItem(PERMISSION_KEY) === 'granted';
notifications.addEventListener('change', () => allowNotifications(notifications.checked));
form.addEventListener('change', update);
form.addEventListener('submit', (event) => {
  event.preventDefault();
  openLink();
});
document.querySelector('.dock [name=app]')!.addEventListener('click', () => openApp());
document.querySelector('.dock [name=widgets]')!.addEventListener('click', () => void home.placeNew());
document.querySelector('.home')!.addEventListener('contextmenu', (event) => {
  // Opened by a long press on a touch screen. On a widget that has another meaning.
  event.preventDefault();
  if (!(event.target as Element).closest('.widget')) void home.placeNew();
});
control('home').addEventListener('click', () => {
  leaveConfiguration();
  background.checked = true;
  update();
});
control('close').addEventListener('click', closeApp);
control('updateWidgets').addEventListener('click', home.update);
fontScale.addEventListener('change', home.refit);
dark.addEventListener('change', home.redraw);
wide.addEventListener('change', update);
new ResizeObserver(draw).observe(stage);
drawKeys(keys, frame, () => {
  keyboard.checked = false;
  update();
});
showClock();
frame.src = APP;
