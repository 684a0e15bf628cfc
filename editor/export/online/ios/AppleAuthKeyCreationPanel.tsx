/*
 * Collects an App Store Connect API key, its issuer and the key file, and sends them to the build
 * service in one request. The two identifiers come first: the file chooser and the send button
 * stay disabled until both are filled in. One state value drives the loader and the error notice,
 * while the success notice depends on the key that was stored last. The credentials list isn't
 * touched here; the dialogs around this panel load it again when they close.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { buildApi } from '@editor/services/build';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { useState } from 'react';
import { FileChooser } from './FileChooser';
import { readFileAsBase64 } from './readFileAsBase64';

/** Stores a key with which the build service uploads apps to the App Store. */
export function AppleAuthKeyCreationPanel() {
  const session = useAuthenticatedUser((user) => user.session);
  // Optional: it plays no part in enabling the button and is sent as typed, even when empty.
  const [name, setName] = useState('');
  const [apiKey, setApiKey] = useState('');
  const [apiIssuer, setApiIssuer] = useState('');
  const [file, setFile] = useState<File | null>(null);
  const [state, setState] = useState<'editing' | 'sending' | 'failed'>('editing');
  // Kept apart from apiKey so that the success notice goes on naming the stored key while the user
  // types another one.
  const [storedApiKey, setStoredApiKey] = useState<string | null>(null);
  const isSending = state === 'sending';
  // Blank text doesn't count, in line with the trimming in send: an identifier made of spaces
  // would be sent as an empty one.
  const isIdentified = apiKey.trim() !== '' && apiIssuer.trim() !== '';

  // Uses the values of the render in which the button was clicked. The text fields stay editable
  // while sending, but later typing changes neither the request nor the key named in the notice.
  const send = async () => {
    if (!session || !file) return;
    setState('sending');
    // Removes the notice of an earlier success, which would otherwise stay next to the loader or a
    // new error.
    setStoredApiKey(null);
    try {
      // The file is read inside the try block, so an unreadable file ends in the same error notice
      // as a refused request.
      await buildApi('POST /signing-credential/action/upload-auth-key', {
        body: {
          name,
          appleAuthKeyP8AsBase64: await readFileAsBase64(file),
          appleApiKey: apiKey.trim(),
          appleApiIssuer: apiIssuer.trim(),
        },
        session,
      });
      setStoredApiKey(apiKey.trim());
      // Without a file the button is disabled, so a second click can't send the same key again.
      // The text fields keep their values.
      setFile(null);
      setState('editing');
    } catch (error) {
      console.error('Error while storing the auth key:', error);
      // The file and the fields are kept, so the user can press the button again to retry.
      setState('failed');
    }
  };

  return (
    <ColumnStack noMargin>
      <MarkdownText
        allowParagraphs
        source={t(
          'Go to the [App Store Connect API page](https://appstoreconnect.apple.com/access/integrations/api) and create an API key. Give it a name and **administrator** rights. Download the Auth Key file and upload it here, with the information shown on that page.',
        )}
      />
      <TextField
        fullWidth
        floatingLabelText={t('Name (optional)')}
        value={name}
        onChange={(_event, text) => setName(text)}
      />
      <TextField
        fullWidth
        floatingLabelText={t('API key given by Apple')}
        hintText="XXXXXXXXXX"
        value={apiKey}
        onChange={(_event, text) => setApiKey(text)}
      />
      <TextField
        fullWidth
        floatingLabelText={t('API Issuer given by Apple')}
        hintText="XXXXXXXX-XXXX-XXXX-XXXX-XXXXXXXXXXXX"
        value={apiIssuer}
        onChange={(_event, text) => setApiIssuer(text)}
      />
      <RowStack noMargin>
        <FileChooser
          label={t('Auth Key file')}
          fileName={file?.name}
          disabled={!isIdentified || isSending}
          onChoose={setFile}
        />
        <InlineLoader isLoading={isSending}>
          <RaisedButton
            primary
            label={t('Send the Auth Key')}
            disabled={!file || !isIdentified || isSending}
            onClick={() => send()}
          />
        </InlineLoader>
      </RowStack>
      {storedApiKey && (
        <NoticeMessage kind="valid">
          {t(
            "The auth key {lastUploadedApiKey} was properly stored. It can now be used to automatically upload your app to the app store - verify you've declared an app for it.",
            { lastUploadedApiKey: storedApiKey },
          )}
        </NoticeMessage>
      )}
      {state === 'failed' && (
        <NoticeMessage kind="error">{t('An error occured while storing the auth key.')}</NoticeMessage>
      )}
    </ColumnStack>
  );
}
