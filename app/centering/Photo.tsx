/*
 * Draws nothing until lendAddress has answered, then the image, or the icon if there is no address
 * or the image fails to load; a new picture promise starts the loan again.
 */
import { useEffect, useState } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { lendAddress } from './lendAddress';

/** A card's photo, or an icon where it is gone. */
export function Photo({ picture }: { picture: Promise<Blob | null> }) {
  const [shown, setShown] = useState<{ address?: string }>();
  useEffect(() => lendAddress(picture, (address) => setShown({ address })), [picture]);
  if (!shown) return null;
  return shown.address ? (
    <img src={shown.address} alt="" onError={() => setShown({})} />
  ) : (
    <MaterialDesignIcons name="image-off-outline" size={18} />
  );
}
