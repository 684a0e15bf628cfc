import { getAiAttachmentFile } from '@editor/generation-api/attachments';
import type { AiMessageAttachment } from '@editor/services/generation';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { CloseIcon, FileIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import { useEffect, useState } from 'react';
import { useAiChats } from '../AiChats';

const formatFileSize = (size: number): string =>
  size < 1_000_000 ? `${Math.ceil(size / 1000)} KB` : `${(size / 1_000_000).toFixed(1)} MB`;

const Chip = styled('div')({
  display: 'flex',
  alignItems: 'center',
  gap: 6,
  maxWidth: 220,
  padding: '4px 6px',
  borderRadius: 6,
  fontSize: 12,
  lineHeight: '15px',
  border: '1px solid var(--theme-toolbar-separator-color)',
  '&.errored': { borderColor: 'var(--theme-message-error-color)' },
  '& img': { width: 30, height: 30, objectFit: 'cover', borderRadius: 4 },
  '& .texts': { minWidth: 0 },
  '& .name': { overflow: 'hidden', whiteSpace: 'nowrap', textOverflow: 'ellipsis' },
  '& .detail': { color: 'var(--theme-text-secondary-color)' },
});

interface AttachmentChipProps {
  name: string;
  /** In bytes. */
  size: number;
  thumbnailUrl?: string | null;
  isUploading?: boolean;
  error?: MessageDescriptor | null;
  onRemove?: () => void;
}

export function AttachmentChip({
  name,
  size,
  thumbnailUrl,
  isUploading,
  error,
  onRemove,
}: AttachmentChipProps) {
  const problem = error && i18n._(error);
  return (
    <Chip className={problem ? 'errored' : undefined} title={problem ? `${name}: ${problem}` : name}>
      {thumbnailUrl ? (
        <img src={thumbnailUrl} alt="" />
      ) : isUploading ? (
        <CircularProgress size={18} />
      ) : (
        <FileIcon style={{ fontSize: 18 }} />
      )}
      <div className="texts">
        <div className="name">{name}</div>
        <div className="detail">{problem ?? (isUploading ? t('Uploading...') : formatFileSize(size))}</div>
      </div>
      {onRemove && (
        <IconButton
          size="small"
          tooltip={msg('Remove')}
          onClick={(event) => {
            event.preventDefault();
            onRemove();
          }}
        >
          <CloseIcon style={{ fontSize: 14 }} />
        </IconButton>
      )}
    </Chip>
  );
}

interface Preview {
  url?: string;
  isGone?: boolean;
}

/** The pictures by their id: those that this window still has, and those that the service has kept. */
function usePreviews(attachments: readonly AiMessageAttachment[]): ReadonlyMap<string, Preview> {
  const { getService } = useAiChats();
  const [previews, setPreviews] = useState<ReadonlyMap<string, Preview>>(new Map());
  const ids = attachments
    .filter(({ mimeType }) => mimeType.startsWith('image/'))
    .map(({ attachmentId }) => attachmentId)
    .join();
  useEffect(() => {
    const found = new Map<string, Preview>();
    const localUrls: string[] = [];
    const missing = ids.split(',').filter((id) => {
      const file = id && getAiAttachmentFile(id);
      if (!file) return id;
      const url = URL.createObjectURL(file);
      localUrls.push(url);
      found.set(id, { url });
      return false;
    });
    setPreviews(found);
    let isOutdated = false;
    if (missing.length > 0)
      getService()
        .then((service) => service.createAiAttachmentDownloads(missing))
        .then((downloads) => {
          if (isOutdated) return;
          for (const { attachmentId, previewUrl, error } of downloads)
            found.set(attachmentId, { url: previewUrl, isGone: !!error });
          setPreviews(new Map(found));
        })
        .catch((error) => console.error('Unable to get attachment URLs:', error));
    return () => {
      isOutdated = true;
      for (const url of localUrls) URL.revokeObjectURL(url);
    };
  }, [ids, getService]);
  return previews;
}

/** What the user has sent with a message. */
export function MessageAttachmentsList({ attachments }: { attachments: readonly AiMessageAttachment[] }) {
  const previews = usePreviews(attachments);
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 6, marginTop: 4 }}>
      {attachments.map(({ attachmentId, name, size }) => {
        const preview = previews.get(attachmentId);
        return preview?.url ? (
          <img
            key={attachmentId}
            src={preview.url}
            alt={name}
            title={name}
            style={{ maxWidth: 200, maxHeight: 200, borderRadius: 6 }}
          />
        ) : (
          <AttachmentChip
            key={attachmentId}
            name={name}
            size={size}
            error={preview?.isGone ? msg('No longer available') : null}
          />
        );
      })}
    </div>
  );
}
