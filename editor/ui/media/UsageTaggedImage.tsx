import { isBlockedServiceUrl } from '@foundation/services/privacyFilter';
import { type ComponentProps, type Ref, useMemo } from 'react';
import { useDrawableImage } from './useDrawableImage';

/** One transparent pixel: what is shown in place of an image that must not be requested. */
export const transparentImage =
  'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

export function getUsageTaggedUrl(src: string | undefined): string | undefined {
  if (!src) return undefined;
  if (isBlockedServiceUrl(src)) return transparentImage;
  if (/^(data|blob):/.test(src)) return src;
  return `${src}${src.includes('?') ? '&' : '?'}vnUsage=img`;
}

interface UsageTaggedImageProps extends ComponentProps<'img'> {
  imageRef?: Ref<HTMLImageElement>;
}

/** Browsers report an error for it. */
const brokenImage = 'data:image/png,';

/**
 * An image whose URL says that it is shown as one, so that servers and caches can tell it from a download. One that would
 * freeze the page counts as broken.
 */
export function UsageTaggedImage({
  src,
  imageRef,
  alt = '',
  style,
  onLoad,
  ...imageProps
}: UsageTaggedImageProps) {
  const { state, measure } = useDrawableImage(src);
  const taggedUrl = useMemo(() => getUsageTaggedUrl(src), [src]);
  const hiddenImages = { unread: transparentImage, refused: brokenImage };
  const isHidden = state === 'unread' || state === 'refused';
  return (
    <img
      ref={imageRef}
      alt={alt}
      {...imageProps}
      // What is transparent isn't decoded.
      style={state === 'unmeasured' ? { ...style, opacity: 0 } : style}
      src={isHidden ? hiddenImages[state] : taggedUrl}
      onLoad={(event) => {
        if (isHidden) return;
        measure(event.currentTarget);
        onLoad?.(event);
      }}
    />
  );
}
