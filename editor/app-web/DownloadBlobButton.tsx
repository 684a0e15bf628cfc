import { BlobObjectUrl } from '@foundation/files/BlobObjectUrl';
import { openBlobDownloadUrl } from '@foundation/files/blobs';
import { RaisedButton } from '@ui/buttons/RaisedButton';

export const DownloadBlobButton = ({
  blob,
  fileName,
  label,
}: {
  blob: Blob;
  fileName: string;
  label: string;
}) => (
  <BlobObjectUrl blob={blob}>
    {(url) => (
      <RaisedButton
        primary
        label={label}
        disabled={!url}
        onClick={() => openBlobDownloadUrl(url, fileName)}
      />
    )}
  </BlobObjectUrl>
);
