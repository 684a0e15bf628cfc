import { BlobObjectUrl } from '@foundation/files/BlobObjectUrl';
import { openBlobDownloadUrl } from '@foundation/files/blobs';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';

interface DownloadBlobButtonProps {
  blob: Blob;
  fileName: string;
  label: string;
  /** What to do with the file, below the button. */
  hint?: string;
}

export const DownloadBlobButton = ({ blob, fileName, label, hint }: DownloadBlobButtonProps) => (
  <ColumnStack noMargin alignItems="center">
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
    {hint && (
      <Text size="body-small" color="secondary" align="center" noMargin>
        {hint}
      </Text>
    )}
  </ColumnStack>
);
