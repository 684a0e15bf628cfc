import { ImageThumbnail, type ImageThumbnailProps } from './ImageThumbnail';

export const resourceKindsWithThumbnail = ['image', 'model3D'];

export function ResourceThumbnail({
  resourceKind,
  ...props
}: ImageThumbnailProps & { resourceKind: string }) {
  return resourceKind === 'image' ? <ImageThumbnail {...props} /> : null;
}
