import { Component, type ReactNode } from 'react';
import { recordErrorOnce } from '@app/utils/logs';

/** Content that fails leaves an empty panel, which can still be closed. Shown again, it gets another chance. */
export class ModalErrorBoundary extends Component<{ children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError = () => ({ failed: true });

  override componentDidCatch(error: unknown) {
    recordErrorOnce(error);
  }

  override render() {
    return this.state.failed ? null : this.props.children;
  }
}
