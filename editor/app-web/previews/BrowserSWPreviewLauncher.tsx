/*
 * Gives the editor a launcher through a ref and renders nothing until a launch fails. A launch
 * first clears the former error, then hands the options and the component's props to the export.
 * On failure, the windows opened for it are closed and the error goes into state, which shows the
 * dialog. Closing the dialog or all previews clears that state.
 */
import type {
  PreviewLauncher,
  PreviewLauncherProps,
  PreviewLaunchOptions,
} from '@editor/preview/PreviewLauncher';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { getFailureText } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Text } from '@ui/text/Text';
import { type Ref, useImperativeHandle, useState } from 'react';
import { browserPreviewDebuggerServer } from './BrowserPreviewDebuggerServer';
import { immediatelyPreparePreviewWindows, launchBrowserPreview } from './launchBrowserPreview';

/** Plays the game in popups, or in frames of the editor. */
export function BrowserSWPreviewLauncher({
  ref,
  ...services
}: PreviewLauncherProps & { ref: Ref<PreviewLauncher> }) {
  const [error, setError] = useState<Error | null>(null);

  // The handle below is built once, with an empty dependency list. It therefore needs a callback
  // whose identity stays the same while it still sees the props of the latest render.
  const launchPreview = useStableCallback(async (options: PreviewLaunchOptions): Promise<boolean> => {
    setError(null);
    try {
      await launchBrowserPreview(options, services);
      return true;
    } catch (failure) {
      console.error('[BrowserSWPreviewLauncher] Unable to launch the preview:', failure);
      // These windows were opened before the export began, so without this they would stay open
      // with no game to show.
      for (const previewWindow of options.previewWindows ?? []) previewWindow.close();
      setError(failure as Error);
      // A gameplay test gets the rejection itself, as false would hide the reason from its caller.
      // The dialog appears in both cases, since the state is set first.
      if (options.isForGameplayTest) throw failure;
      return false;
    }
  });

  useImperativeHandle(
    ref,
    (): PreviewLauncher => ({
      launchPreview,
      immediatelyPreparePreviewWindows,
      canDoNetworkPreview: () => false,
      closeAllPreviews() {
        browserPreviewDebuggerServer.closeAllConnections();
        // The project of the one that failed may be closed, too.
        setError(null);
      },
      // One server is shared by the whole tab, so previews stay registered when this component is
      // mounted again.
      getPreviewDebuggerServer: () => browserPreviewDebuggerServer,
    }),
    [],
  );

  return error && <BrowserPreviewErrorDialog error={error} onClose={() => setError(null)} />;
}

/**
 * A failed `fetch` rejects with a TypeError, but so does a programming error, hence the extra
 * check of `navigator.onLine`. The final period of the failure text is cut because the sentence
 * adds its own: "The disk is full." doesn't end in two. A full storage gets its own advice, as a
 * better connection wouldn't help.
 */
const BrowserPreviewErrorDialog = ({ error, onClose }: { error: Error; onClose(): void }) => (
  <Dialog
    open
    title={t('Could not launch the preview')}
    maxWidth="sm"
    onRequestClose={onClose}
    actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
  >
    <Text>
      {error instanceof TypeError && !navigator.onLine
        ? t("The preview could not be launched because you're offline.")
        : t('The preview could not be launched because an error happened: {0}.', {
            0: getFailureText(error).replace(/\.$/, ''),
          })}
    </Text>
    <Text>
      {error.name === 'QuotaExceededError'
        ? t(
            'The storage of this browser is full. Free some space on the device, or delete projects that you no longer need.',
          )
        : t(
            "Make sure you're online, have a proper internet connection and try again. If you download and use Varnoth desktop application, you can also run previews without any internet connection.",
          )}
    </Text>
  </Dialog>
);
