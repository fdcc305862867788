import { useEffect, useRef, type ComponentType } from 'react';
import { keyboard } from '@platform/keyboard';
import {
  BottomSheetCustom,
  type BottomSheetHandle,
  type BottomSheetProps,
} from '@app/components/ui/BottomSheet';
import type { SheetRequest } from '@app/lib/sheets/sheetRequest';
import type { HostedSheetProps } from '.';

export interface SheetContentProps<Payload> {
  request: SheetRequest<Payload>;
  /** Lets the sheet slide away. */
  close: () => void;
}

interface Props<Payload> extends HostedSheetProps<Payload>, Pick<BottomSheetProps, 'snapPoints'> {
  /** Begins anew with every request. */
  Content: ComponentType<SheetContentProps<Payload>>;
  accessibilityLabel: string;
  testID: string;
}

/** A sheet that is open while there is a request: as high as its content, or at one of its snap points. */
export function HostedSheet<Payload>({ request, onClose, Content, ...rest }: Props<Payload>) {
  const sheet = useRef<BottomSheetHandle>(null);

  // The next request may come while the sheet is on its way out.
  const seq = request?.seq;
  useEffect(() => {
    if (seq !== undefined) sheet.current?.snapToIndex(0);
  }, [seq]);

  const close = () => {
    keyboard.dismiss();
    sheet.current?.close();
  };
  return (
    <BottomSheetCustom
      {...rest}
      ref={sheet}
      index={request ? 0 : -1}
      onChange={(index) => index < 0 && onClose()}
    >
      {request && <Content key={request.seq} request={request} close={close} />}
    </BottomSheetCustom>
  );
}
