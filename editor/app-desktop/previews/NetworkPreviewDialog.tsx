import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { QrCode } from '@ui/media/QrCode';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { ShareLink } from '@ui/text/ShareLink';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';

interface NetworkPreviewDialogProps {
  isInNetwork: boolean;
  /** Null until the game is served. */
  url: string | null;
  error: Error | null;
  onExport?: () => void;
  onClose: () => void;
  onRunPreviewLocally: () => void;
}

/** Shows how other devices on the same network reach the game. */
export const NetworkPreviewDialog = ({
  isInNetwork,
  url,
  error,
  onExport,
  onClose,
  onRunPreviewLocally,
}: NetworkPreviewDialogProps) => (
  <Dialog
    open
    title={t('Preview')}
    maxWidth="sm"
    onRequestClose={onClose}
    actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={onClose} />]}
    secondaryActions={[
      onExport && <FlatButton key="export" label={t('Export game')} onClick={onExport} />,
      <FlatButton key="run-locally" label={t('Run on this computer')} onClick={onRunPreviewLocally} />,
    ]}
  >
    {error ? (
      <Text>
        {t(
          'Unable to start the server for the preview! Make sure that you are authorized to run servers on this computer. Otherwise, use classic preview to test your game.',
        )}
      </Text>
    ) : !isInNetwork ? (
      <Text>
        {t(
          'This computer is in no local network, where other devices could reach the preview. Connect it to the same network as your device, and start the preview again.',
        )}
      </Text>
    ) : url ? (
      <ServedGame url={url} />
    ) : (
      <LoadingPlaceholder />
    )}
  </Dialog>
);

function ServedGame({ url }: { url: string }) {
  const { isMobile } = useWindowSize();
  return (
    <ColumnStack noMargin>
      <Text noMargin>
        {t(
          'Your preview is ready! On your mobile or tablet, open your browser and enter in the address bar:',
        )}
      </Text>
      <ShareLink url={url} />
      <Text noMargin>{t('Or flash this QR code:')}</Text>
      <div style={{ display: 'flex', justifyContent: 'center' }}>
        <QrCode url={url} size={isMobile ? 100 : 150} />
      </div>
      <Text noMargin>
        {t('Please note that your device should be connected on the same network as this computer.')}
      </Text>
    </ColumnStack>
  );
}
