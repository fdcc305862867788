import { setGlobalDialog } from '@app/actions/tempActions';
import { Dialog } from '@app/components/ui/Dialog';
import { useAppDispatch, useAppState } from '@app/store/useAppState';

/** A dialog over every screen, shown while its texts are in the store. */
export function GlobalDialog() {
  const request = useAppState((state) => state.tempReducer.globalDialog);
  const dispatch = useAppDispatch();
  return (
    <Dialog
      visible={request !== null && Object.keys(request).length > 0}
      titleText={request?.titleText}
      bodyText={request?.bodyText}
      cancelText={request?.cancelText}
      onDismiss={() => dispatch(setGlobalDialog(null))}
    />
  );
}
