import { useState } from 'react';
import { pickPhoto } from '@app/lib/pickPhoto';

const COVER_SIZE = { width: 600, height: 400 };

const asAddress = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

/** A new cover for a list, as long as it is on the device alone. */
export function usePickedPhoto() {
  const [picked, setPicked] = useState<{ photo: File; address: string }>();
  return {
    photo: picked?.photo,
    /** Where it can be shown from. */
    address: picked?.address,
    /** The photo before stays when none is picked. */
    async pick() {
      const photo = await pickPhoto(COVER_SIZE);
      if (photo) setPicked({ photo, address: await asAddress(photo) });
    },
  };
}
