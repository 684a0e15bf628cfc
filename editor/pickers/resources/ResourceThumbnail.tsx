import { Model3DPreview } from '@editor/resources/resource3DPreview/Model3DPreview';
import { useResourceUrl } from '@editor/resources/useResourceUrl';
import { ImageThumbnail, type ImageThumbnailProps } from './ImageThumbnail';

export const resourceKindsWithThumbnail = ['image', 'model3D'];

const ModelThumbnail = ({ project, resourceName, size = 100 }: ImageThumbnailProps) => (
  <Model3DPreview modelUrl={useResourceUrl(project, resourceName)} size={size} />
);

export function ResourceThumbnail({
  resourceKind,
  ...props
}: ImageThumbnailProps & { resourceKind: string }) {
  if (resourceKind === 'model3D') return <ModelThumbnail {...props} />;
  return resourceKind === 'image' ? <ImageThumbnail {...props} /> : null;
}
