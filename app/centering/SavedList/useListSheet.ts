import { useRef, useState } from 'react';
import type { BottomSheetHandle } from '@app/components/ui/BottomSheet';

/** Where the sheet of saved results stands, and where it returns to after a look at one of them. */
export function useListSheet() {
  const sheet = useRef<BottomSheetHandle>(null);
  const [isOpen, setOpen] = useState(false);
  const lastPlace = useRef(0);
  const placeToReturn = useRef<number>(undefined);
  return {
    sheet,
    isOpen,
    open: () => sheet.current?.snapToIndex(0),
    close: () => sheet.current?.close(),

    /** The sheet begins to move to this snap point; -1 is closed. */
    follow(place: number) {
      setOpen(place >= 0);
      if (place >= 0) lastPlace.current = place;
    },

    /** A result was opened from the list. */
    leaveForResult: () => void (placeToReturn.current = lastPlace.current),

    /** Shows the list again if the result that is closed now came from it. */
    returnFromResult() {
      if (placeToReturn.current !== undefined) sheet.current?.snapToIndex(placeToReturn.current);
      placeToReturn.current = undefined;
    },
  };
}
