import type { ImgHTMLAttributes } from 'react';
import { motion } from '@platform/motion';
import { retryPicture } from '@platform/pictures';
import { classNames } from '@app/utils/classNames';
import styles from './CachedImage.module.css';

interface Props extends Omit<ImgHTMLAttributes<HTMLImageElement>, 'src'> {
  uri: string | null | undefined;
  /** The whole picture within its box, or the whole box filled with it. */
  fit?: 'contain' | 'cover';
  /** The picture has just been fetched and can be painted at once. */
  isLoaded?: boolean;
}

/**
 * A picture from the network, which the browser keeps. Each address has an element of its own: an element that is given
 * another address goes on showing the old picture until the new one is there, and a card would wear another card's. It is
 * marked as `data-loaded` or `data-failed`, so that styles can follow without a component that renders.
 *
 * One that had to be waited for fades in; what stands behind it stays until that is done.
 */
export const CachedImage = ({
  uri,
  fit = 'contain',
  isLoaded = false,
  alt = '',
  className,
  onLoad,
  onError,
  ...rest
}: Props) => (
  <img
    decoding="async"
    draggable={false}
    {...rest}
    key={uri}
    ref={follow}
    src={uri ?? undefined}
    alt={alt}
    data-fit={fit}
    data-loaded={isLoaded ? '' : undefined}
    className={classNames(styles.image, className)}
    onError={(event) => {
      // Hides the browser's broken picture until a retry succeeds.
      event.currentTarget.dataset.failed = '';
      retryPicture(event.currentTarget);
      onError?.(event);
    }}
    onLoad={(event) => {
      delete event.currentTarget.dataset.failed;
      if (!isLoaded) void markLoaded(event.currentTarget);
      onLoad?.(event);
    }}
  />
);

/** Pictures that load faster come from the browser's cache, where fading in would only flicker. */
const KEPT_MS = 100;
const FADE_MS = 100;

const awaited = new WeakSet<HTMLImageElement>();

function follow(image: HTMLImageElement) {
  let waiting: ReturnType<typeof setTimeout> | undefined;
  if (image.dataset.loaded === undefined && !image.complete) {
    // Otherwise it could be seen before its fade begins.
    image.style.opacity = '0';
    // A timer, not a clock: when the page was busy, it hears first of a picture that came meanwhile.
    waiting = setTimeout(() => awaited.add(image), KEPT_MS);
  }
  // Browsers go on fetching for an element that has gone, and on a slow network those in sight would wait for that.
  return () => {
    clearTimeout(waiting);
    queueMicrotask(() => {
      if (!image.isConnected && !image.complete) image.removeAttribute('src');
    });
  };
}

/** Waits until the picture can be painted, or removing the placeholder would leave a hole. */
async function markLoaded(image: HTMLImageElement) {
  const wasAwaited = awaited.has(image);
  // When the fade ends, the browser paints it anew, and may leave that for later.
  image.decoding = 'sync';
  await image.decode().catch(() => {});
  image.style.opacity = '';
  if (wasAwaited && !motion.reduced)
    await image.animate({ opacity: [0, 1] }, FADE_MS).finished.catch(() => {});
  image.dataset.loaded = '';
}
