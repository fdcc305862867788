import { Component, type ReactNode } from 'react';
import { recordErrorOnce } from '@app/utils/logs';

interface Props {
  visible: boolean;
  children: ReactNode;
}

/** Content that fails leaves an empty panel, which can still be closed. Shown again, it gets another chance. */
export class ModalErrorBoundary extends Component<Props, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError = () => ({ failed: true });

  override componentDidCatch(error: unknown) {
    recordErrorOnce(error);
  }

  override componentDidUpdate({ visible }: Props) {
    if (this.state.failed && this.props.visible && !visible) this.setState({ failed: false });
  }

  override render() {
    return this.state.failed ? null : this.props.children;
  }
}
