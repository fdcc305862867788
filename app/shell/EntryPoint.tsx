/*
 * Draws the navigation inside the error boundary, and both inside the provider of the Redux store.
 */
import { Provider } from 'react-redux';
import { store } from '@app/store';
import { ErrorBoundary } from './ErrorBoundary';
import { RootNavigation } from './RootNavigation';

export function EntryPoint() {
  return (
    <Provider store={store}>
      <ErrorBoundary>
        <RootNavigation />
      </ErrorBoundary>
    </Provider>
  );
}
