import { isBlockedServiceUrl } from '@foundation/services/privacyFilter';
import type { ComponentProps, Ref } from 'react';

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

/** An image whose URL says that it is shown as one, so that servers and caches can tell it from a download. */
export const UsageTaggedImage = ({ src, imageRef, alt = '', ...imageProps }: UsageTaggedImageProps) => (
  <img ref={imageRef} alt={alt} {...imageProps} src={getUsageTaggedUrl(src)} />
);
