import { Component, type ReactNode } from 'react';
import { i18n } from '@app/lib/i18n';
import { noteCrash } from '@app/lib/lastRun';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './ErrorBoundary.module.css';
import { hideSplashNow } from './splash';

/**
 * The last resort: an error while drawing any screen takes all screens with it, and only a restart brings them back.
 */
export class ErrorBoundary extends Component<{ children: ReactNode }, { hasError: boolean }> {
  override state = { hasError: false };

  static getDerivedStateFromError() {
    return { hasError: true };
  }

  override componentDidCatch(error: unknown) {
    recordErrorOnce(error);
    noteCrash();
    // The splash would cover the message.
    hideSplashNow();
  }

  override render() {
    if (!this.state.hasError) return this.props.children;
    return (
      <main className={styles.screen}>
        <p className={styles.message} role="alert">
          {i18n.t('errorBoundary.message', 'Something went wrong. Please restart the app.')}
        </p>
      </main>
    );
  }
}
