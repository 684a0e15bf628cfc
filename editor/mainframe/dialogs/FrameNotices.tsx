/*
 * Turns parts of the frame's state into visible feedback: a loader, a snackbar and a dialog for
 * extensions that failed to load. The components read the store and write to it only to clear or
 * set a message, so whoever has something to report just updates the state. A page that the
 * browser has blocked takes the same path and becomes a snackbar message with a link. The snackbar
 * is a component of its own, so that it can be used without the other notices.
 */
import { i18n, msg } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { LoaderModal } from '@ui/dialogs/LoaderModal';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { Link } from '@ui/text/Link';
import { useCallback, useEffect, useState } from 'react';
import { PreviewNotices } from '../previews/PreviewNotices';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { SaveReminder } from '../toolbar/SaveReminder';
import { InstallationErrorDialog } from './InstallationErrorDialog';

/** The main frame's progress, success and error messages. */
export function FrameNotices() {
  const { frame } = useMainFrame();
  const loader = useMainFrameState((state) => state.loader);
  const isPreviewLoading = useMainFrameState(({ loadingPreview }) => loadingPreview === 'preview');
  const extensionModules = useMainFrameState((state) => state.extensionModules);
  // A click on the message counts as a user action, which browsers generally require before they
  // let a page open. The message stays open because the page would otherwise be lost with it.
  useEffect(() => {
    EditorWindow.onPageBlocked = (url) => {
      const message = msg('Your browser has blocked the page. Click here to open it.');
      frame.store.update({ snackMessage: { message, url, staysOpen: true } });
    };
  }, [frame]);
  // Before the extensions have been loaded, or after the error dialog was closed, extensionModules
  // is null and nothing has failed.
  const failedModules = extensionModules?.results.filter(({ result }) => result.error) ?? [];
  // A loader is shown at once, a loading preview only after a delay, so that a quick one doesn't
  // flash a modal. If both are present, the text is that of the preview, while the percentage and
  // the cancel action are still the loader's.
  return (
    <>
      <LoaderModal
        showImmediately={!!loader}
        showAfterDelay={isPreviewLoading}
        progress={loader?.percent}
        onCancel={loader?.onCancel}
        message={isPreviewLoading ? msg('Loading preview...') : loader?.message}
      />
      <FrameSnackbar />
      <SaveReminder />
      <PreviewNotices />
      {extensionModules && (failedModules.length > 0 || extensionModules.genericError) && (
        <InstallationErrorDialog
          erroredExtensionLoadingResults={failedModules}
          genericError={extensionModules.genericError}
          onClose={() => frame.store.update({ extensionModules: null })}
        />
      )}
    </>
  );
}

/** In milliseconds. */
const timeToReadCharacter = 70;

/** Shown in every window. */
export function FrameSnackbar() {
  const { frame } = useMainFrame();
  const snackMessage = useMainFrameState((state) => state.snackMessage);
  const hideSnackMessage = useCallback(() => frame.store.update({ snackMessage: null }), [frame]);

  // A message can still be read while it fades out.
  const [lastMessage, setLastMessage] = useState(snackMessage);
  // Sets state during rendering, which React answers by rendering again at once. The comparison
  // ends this after one round, and a null message is ignored, so lastMessage keeps the text.
  if (snackMessage && snackMessage !== lastMessage) setLastMessage(snackMessage);
  const text = lastMessage && i18n._(lastMessage.message);
  const url = lastMessage?.url;
  // Only used by the link, which is rendered only if there is a URL.
  const openBlockedPage = () => {
    hideSnackMessage();
    EditorWindow.openExternalURL(url!);
  };

  // Visibility follows snackMessage, whereas the text and link come from lastMessage. The time
  // grows with the length of the translated text: 100 characters give 7000 ms, and up to 42
  // characters (2940 ms) the minimum of 3000 ms applies. A message that stays open has a duration
  // of 0, and one with a link can be closed by hand.
  return (
    <MessageSnackbar
      visible={!!snackMessage}
      message={
        text && (
          <span id="snackbar-message">
            {url ? (
              <Link href={url} color="inherit" onClick={openBlockedPage}>
                {text}
              </Link>
            ) : (
              text
            )}
          </span>
        )
      }
      hide={hideSnackMessage}
      closable={!!url}
      duration={snackMessage?.staysOpen ? 0 : Math.max(3000, (text?.length ?? 0) * timeToReadCharacter)}
    />
  );
}
