/**
 * As much of a browser as the platform's abilities look at while they load, for unit tests in Node. Imported first of
 * all. Tests that store something add:
 *
 *     vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
 */
const page = new EventTarget();

const drawn = Object.assign(new EventTarget(), {
  hidden: false,
  documentElement: { dataset: {}, style: { setProperty() {} }, appendChild: (child: unknown) => child },
  createElement: () => ({ style: {} }),
  querySelectorAll: () => [],
});

Object.assign(globalThis, {
  innerWidth: 390,
  innerHeight: 844,
  devicePixelRatio: 2,
  document: drawn,
  window: page,
  history: { state: null, back() {}, pushState() {}, replaceState() {} },
  location: new URL('http://localhost/'),
  addEventListener: page.addEventListener.bind(page),
  removeEventListener: page.removeEventListener.bind(page),
  getComputedStyle: () => ({ fontSize: '16px' }),
  ResizeObserver: class {
    observe() {}
    disconnect() {}
  },
  matchMedia: () => Object.assign(new EventTarget(), { matches: false }),
  localStorage: { getItem: () => null, setItem() {}, removeItem() {} },
});
Object.defineProperty(globalThis, 'navigator', {
  configurable: true,
  value: { languages: ['en-US'], onLine: true },
});

export {};
