/*
 * Shows the card's picture, or a text where there is none or it failed to load, and opens it in
 * the full-screen modal on a tap. ImageMain decides what is shown and measures the box for the
 * modal; ImagePinchable follows the loading of one source and reports its outcome upwards. A tap
 * passes through only once the picture has loaded.
 */
import { useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { CachedImage } from '@app/components/ui/CachedImage';
import { PinchableView, PressableDelayed } from '@app/components/ui/PinchableView';
import { Spinner } from '@app/components/ui/Spinner';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { liftedPicture } from '@app/lib/liftedPicture';
import { useLiveValue } from '@app/utils/liveValue';
import styles from './ImageMain.module.css';

interface Props {
  imageSrc: string | null;
  cardId: string;
  cardName: string;
}

/** The card's picture in its usual size. It grows under two fingers, and a tap gives it the whole screen. */
export function ImageMain({ imageSrc, cardId, cardName }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const box = useRef<HTMLDivElement>(null);
  // Holds the source that failed and not a mere flag, so a new imageSrc is free of the old failure
  // without any reset.
  const [failedSource, setFailedSource] = useState<string>();
  // True while the shared live value names this very picture; the attribute set from it lets the
  // stylesheet treat the lifted picture differently.
  const isLifted = useLiveValue(liftedPicture) === imageSrc;

  function open() {
    // Measured at the tap, since scrolling or a new layout would make an earlier rectangle wrong.
    // The box is mounted by then, as the tap comes from inside it, and a source exists, as the
    // pressable is drawn only with one.
    const { x, y, width, height } = box.current!.getBoundingClientRect();
    navigation.navigate('ImageModal', {
      imageSrc: imageSrc!,
      cardId,
      sourceLayout: { x, y, width, height },
      sourceBorderRadius: parseFloat(getComputedStyle(box.current!).borderStartStartRadius),
    });
  }

  return (
    <div ref={box} className={styles.box}>
      {(!imageSrc || failedSource === imageSrc) && (
        <CustomText className={styles.none}>{t('components.imageMain.noImageYet')}</CustomText>
      )}
      {imageSrc && (
        <div className={styles.picture} data-lifted={isLifted || undefined}>
          <ImagePinchable
            key={imageSrc}
            imageSrc={imageSrc}
            accessibilityLabel={
              cardName
                ? t('components.imageMain.cardImageNamed', { name: cardName })
                : t('components.imageMain.cardImage')
            }
            onPress={open}
            onLoad={() => setFailedSource(undefined)}
            onError={() => setFailedSource(imageSrc)}
          />
        </div>
      )}
    </div>
  );
}

interface PinchableProps {
  imageSrc: string;
  accessibilityLabel: string;
  onPress: () => void;
  onLoad: () => void;
  onError: () => void;
}

function ImagePinchable({ imageSrc, accessibilityLabel, onPress, onLoad, onError }: PinchableProps) {
  const { t } = useTranslation();
  // Starts at loading for each source, because the parent keys this component by the source and so
  // mounts it afresh. Both other states remove the spinner.
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  return (
    <PinchableView>
      <PressableDelayed
        accessibilityLabel={accessibilityLabel}
        onPress={() => state === 'loaded' && onPress()}
      >
        <CachedImage
          uri={imageSrc}
          // A picture that is here already shows with the card's name, not a moment after it.
          decoding="sync"
          className={styles.image}
          onLoad={() => {
            setState('loaded');
            onLoad();
          }}
          onError={() => {
            // The local state ends the spinner and blocks the tap, while the parent's callback
            // brings up the text that there is no image.
            setState('failed');
            onError();
          }}
        />
        {state === 'loading' && (
          <span
            className={styles.loading}
            role="progressbar"
            aria-busy
            aria-label={t('components.imagePinchable.loadingImage')}
          >
            <Spinner size={36} color="var(--primary)" />
          </span>
        )}
      </PressableDelayed>
    </PinchableView>
  );
}
