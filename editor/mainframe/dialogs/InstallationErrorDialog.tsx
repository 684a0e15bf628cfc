/*
 * Tells users that extensions failed to load and what they can do about it, followed by a table of
 * the errors for whoever has to find the cause. Outside development the dialog has no button and
 * can't be dismissed, so the editor behind it stays out of reach. In development a button lets one
 * go on despite the errors. The table has a row for each failed module and, if loading failed as a
 * whole, a last row for the general error.
 */
import type { LoadedExtensionModules } from '@editor/extensions/ExtensionsLoader';
import { Trans, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { OptionalLink } from '@ui/text/Link';
import { Text } from '@ui/text/Text';

interface InstallationErrorDialogProps {
  /**
   * Should contain failures only: each result becomes a row without a further check. It may be
   * empty if there is a genericError. The module path is the React key, so it must be unique.
   */
  erroredExtensionLoadingResults: LoadedExtensionModules['results'];
  /** Why none could be loaded. */
  genericError?: Error;
  /**
   * Reached only through the button that exists in development.
   */
  onClose: () => void;
}

const { productName, websiteUrl } = ProductConfig;
/**
 * The table has a fixed layout, with columns of 25%, 35% and 40%. Long module paths and lines of a
 * stack have no spaces to wrap at, so they must be allowed to break within a word, or they would
 * run into the next column.
 */
const cellStyle = {
  padding: '4px 8px 4px 0',
  textAlign: 'left',
  verticalAlign: 'top',
  wordBreak: 'break-word',
} as const;

/**
 * A raw error can be anything that was thrown. An Error gives its name and message, then its stack
 * on the next lines, which the cell keeps through pre-wrap. Other values are converted to a
 * string, and null or undefined leave the cell empty instead of showing those words.
 */
const describe = (error: unknown): string =>
  error instanceof Error ? `${error}\n${error.stack ?? ''}` : String(error ?? '');

/** The editor can't work without its built-in extensions. */
export const InstallationErrorDialog = ({
  erroredExtensionLoadingResults,
  genericError,
  onClose,
}: InstallationErrorDialogProps) => (
  <Dialog
    open
    title={t("{productName}'s installation is corrupted and can't be used", { productName })}
    cannotBeDismissed
    actions={
      EditorWindow.isDev()
        ? [<DialogPrimaryButton key="continue" primary label={t('Continue anyway')} onClick={onClose} />]
        : []
    }
  >
    <ColumnStack noMargin>
      <Text>
        {t('There were errors when loading extensions. You cannot continue using {productName}.', {
          productName,
        })}
      </Text>
      <Text>
        {t('If you are in a browser, ensure you close all {productName} tabs or restart the browser.', {
          productName,
        })}
      </Text>
      <Text>
        <Trans
          id="If you are on desktop, please re-install it by downloading the latest version from <0>the website</0>"
          components={[
            <OptionalLink
              key="website"
              href={websiteUrl}
              onClick={() => EditorWindow.openExternalURL(websiteUrl)}
            >
              {null}
            </OptionalLink>,
          ]}
        />
      </Text>
      <table style={{ tableLayout: 'fixed', width: '100%' }}>
        <thead>
          <tr>
            <th style={{ ...cellStyle, width: '25%' }}>{t('Extension name')}</th>
            <th style={{ ...cellStyle, width: '35%' }}>{t('Message')}</th>
            <th style={{ ...cellStyle, width: '40%' }}>{t('Raw error')}</th>
          </tr>
        </thead>
        <tbody>
          {erroredExtensionLoadingResults.map(({ extensionModulePath, result }) => (
            <tr key={extensionModulePath}>
              <td style={cellStyle}>{extensionModulePath}</td>
              <td style={cellStyle}>{result.message}</td>
              <td style={{ ...cellStyle, whiteSpace: 'pre-wrap' }}>{describe(result.rawError)}</td>
            </tr>
          ))}
          {genericError && (
            <tr>
              <td style={cellStyle}>-</td>
              <td style={cellStyle}>{String(genericError)}</td>
              <td style={cellStyle}>-</td>
            </tr>
          )}
        </tbody>
      </table>
    </ColumnStack>
  </Dialog>
);
