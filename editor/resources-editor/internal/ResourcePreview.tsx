/*
 * Draws a picture, a sound player, a 3D model or a plain icon for a resource, with at most one
 * notice below it. Problems come from two sources: an asynchronous check of the file, and what the
 * preview itself meets while it shows the content. An error from either one replaces the preview
 * by the icon, while a warning leaves it in place.
 */
import type { Project, Resource } from '@core/library';
import { getResourceIconSrc } from '@editor/resources/getResourceIconSrc';
import { Model3DPreview } from '@editor/resources/resource3DPreview/Model3DPreview';
import { useResourceUrl } from '@editor/resources/useResourceUrl';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { ListIcon } from '@ui/lists/ListIcon';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { ImagePreview } from '@ui/media/ImagePreview';
import { SoundPlayer } from '@ui/media/SoundPlayer';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useState } from 'react';
import { findResourceProblem, getUnreadableMessage, type ResourceProblem } from './findResourceProblem';

const previewHeight = 280;
/** In pixels: what the graphics cards of most phones can still take. */
const maxTextureSize = 4096;

interface ResourcePreviewProps {
  project: Project;
  resource: Resource;
}

/** Shows a resource, and says what is wrong with its file. */
export function ResourcePreview({ project, resource }: ResourcePreviewProps) {
  // The URL is also the key of the inner component, so another URL mounts a fresh one. Without
  // that, an error found in the former file would stick to the new one.
  const url = useResourceUrl(project, resource.name);
  return url === null ? null : <FilePreview key={url} project={project} resource={resource} url={url} />;
}

function FilePreview({ project, resource, url }: ResourcePreviewProps & { url: string }) {
  // Set only by the callbacks of the image and sound previews, and not cleared by them afterwards.
  const [contentProblem, setContentProblem] = useState<ResourceProblem | null>(null);
  const { value: fileProblem = null } = useLoaded(
    () => findResourceProblem(project, resource),
    [project, resource],
  );
  // A file error wins, as it names the cause more closely than a failed preview. Otherwise what
  // the preview found goes before a file warning: for an image outside the project folder that is
  // also 5000 pixels wide, only the size is reported.
  const problem = fileProblem?.kind === 'error' ? fileProblem : (contentProblem ?? fileProblem);
  const onError = () => setContentProblem({ kind: 'error', message: getUnreadableMessage(resource.file) });

  const checkImageSize = ([width, height]: [number, number]) => {
    // The longer side decides: 4096 by 4096 passes, 5000 by 300 gets the warning.
    if (Math.max(width, height) <= maxTextureSize) return;
    const message = t(
      "This image is {width} by {height} pixels. Many devices can't display images with a side of more than {maxTextureSize}.",
      { width, height, maxTextureSize },
    );
    setContentProblem({ kind: 'warning', message });
  };

  const renderContent = () => {
    // An error turns the kind into null, which ends in the default case. Kinds without a preview
    // of their own end there too.
    switch (problem?.kind === 'error' ? null : resource.kind) {
      case 'image':
        return (
          <ImagePreview
            resourceName={resource.name}
            imageResourceSource={url}
            isImageResourceSmooth={resource.isSmooth()}
            fixedHeight={previewHeight}
            onImageSize={checkImageSize}
            onImageError={onError}
          />
        );
      case 'audio':
        return (
          <SoundPlayer soundSrc={url} title={resource.name} onSoundLoaded={() => {}} onSoundError={onError} />
        );
      case 'model3D':
        return <Model3DPreview modelUrl={url} size={previewHeight} fullWidth />;
      default:
        return (
          <div
            style={{ position: 'relative', display: 'grid', placeItems: 'center', height: previewHeight / 2 }}
          >
            <CheckeredBackground />
            <div style={{ position: 'relative' }}>
              <ListIcon iconSize={40} src={getResourceIconSrc(resource)} />
            </div>
          </div>
        );
    }
  };

  return (
    <>
      <div>{renderContent()}</div>
      {problem && <NoticeMessage kind={problem.kind}>{problem.message}</NoticeMessage>}
    </>
  );
}
