// Every piece of the kit in every state, for people and journeys to look at. The address chooses how:
// ?scheme=dark, ?texts=long (German, where words are) and ?texts=mirrored (Hebrew, from right to left).
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { combineReducers, createStore } from 'redux';
import { setIsDarkTheme } from '@app/actions/themeActions';
import { bindStore, type AppStore } from '@app/store/handle';
import { rootReducers } from '@app/store/reducers';
import '@platform/safeArea';
import { Gallery } from './Gallery';
import { texts } from './texts';

const dark = new URLSearchParams(location.search).get('scheme') === 'dark';
const store = createStore(combineReducers(rootReducers)) as unknown as AppStore;
bindStore(store);
store.dispatch(setIsDarkTheme(dark));

const page = document.documentElement;
page.dataset.scheme = dark ? 'dark' : 'light';
page.dir = texts.direction;

createRoot(document.getElementById('root')!).render(
  <Provider store={store}>
    <Gallery />
  </Provider>,
);
