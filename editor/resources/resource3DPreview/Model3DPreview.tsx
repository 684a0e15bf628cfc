import { t } from '@foundation/i18n';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { useSyncExternalStore } from 'react';
import { getResource3DPreviewOrRequest, subscribeToResource3DPreviewUpdates } from './previewCache';

interface Model3DPreviewProps {
  modelUrl: string | null;
  size?: number;
  expand?: boolean;
  fullWidth?: boolean;
}

export function Model3DPreview({ modelUrl, size, expand, fullWidth }: Model3DPreviewProps) {
  const preview = useSyncExternalStore(subscribeToResource3DPreviewUpdates, () =>
    modelUrl ? getResource3DPreviewOrRequest(modelUrl) : null,
  );
  return (
    <div
      style={{
        position: 'relative',
        display: 'flex',
        flexDirection: 'column',
        flex: expand ? 1 : 'none',
        minHeight: 0,
        width: fullWidth ? '100%' : size,
        height: size ?? '100%',
      }}
    >
      <CheckeredBackground borderRadius={4} />
      {preview ? (
        <UsageTaggedImage
          src={preview}
          alt={t('3D Model Preview')}
          draggable={false}
          style={{ position: 'absolute', width: '100%', height: '100%', objectFit: 'contain' }}
        />
      ) : (
        modelUrl && <LoadingPlaceholder size={24} style={{ padding: 0, position: 'relative' }} />
      )}
    </div>
  );
}
