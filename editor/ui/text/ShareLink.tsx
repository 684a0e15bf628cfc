/*
 * Shows an address as a link with a copy button and, on request, a button to open it. The link and
 * the open button share one handler, which hands the address to the system's browser. Copying ends
 * in one of two results, and a snackbar tells which until it is hidden.
 */
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { useCallback, useState } from 'react';
import { IconButton } from '../buttons/IconButton';
import { RaisedButton } from '../buttons/RaisedButton';
import { CopyIcon } from '../icons/icons';
import { RowStack } from '../layout/RowStack';
import { Surface } from '../layout/Surface';
import { MessageSnackbar } from '../status/MessageSnackbar';
import { Link } from './Link';
import { Text } from './Text';
import { textEllipsisStyle } from './textEllipsisStyle';

/** A URL to share. */
export function ShareLink({ url, withOpenButton }: { url: string; withOpenButton?: boolean }) {
  // Null means that there is nothing to tell; either of the other values shows the snackbar.
  const [result, setResult] = useState<'copied' | 'refused' | null>(null);
  // Keeps its identity, so that the snackbar gets the same function at each render.
  const hideResult = useCallback(() => setResult(null), []);
  const open = () => EditorWindow.openExternalURL(url);
  // Both outcomes are handled here, so a refusal by the clipboard reaches the user and doesn't end
  // as an unhandled rejection.
  const copy = () =>
    copyTextToSystemClipboard(url).then(
      () => setResult('copied'),
      (error) => {
        console.error('Unable to copy the link:', error);
        setResult('refused');
      },
    );
  return (
    <RowStack noMargin alignItems="center">
      <Surface
        background="light"
        style={{
          display: 'flex',
          alignItems: 'center',
          flex: 1,
          minWidth: 0,
          padding: '0 8px',
          borderRadius: 4,
        }}
      >
        <Text noMargin style={{ ...textEllipsisStyle, flex: 1 }}>
          <Link href={url} onClick={open}>
            {url.replace(/^https:\/\//, '')}
          </Link>
        </Text>
        <IconButton size="small" tooltip={msg('Copy')} onClick={copy}>
          <CopyIcon fontSize="small" />
        </IconButton>
      </Surface>
      {withOpenButton && (
        <RaisedButton id="open-online-export-button" primary label={t('Open')} onClick={open} />
      )}
      <MessageSnackbar
        visible={result !== null}
        message={result === 'refused' ? t('The link could not be copied.') : t('Copied to clipboard!')}
        hide={hideResult}
      />
    </RowStack>
  );
}
