import {
  formatExtensionErrorLocation,
  type InGameEditorExtensionError,
} from '@editor/preview/extensionErrors';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { StatusChip } from '@ui/chips/StatusChip';
import { RowStack } from '@ui/layout/RowStack';
import { Text } from '@ui/text/Text';
import { NoticeChip } from './NoticeChip';

interface InGameEditorExtensionErrorsIndicatorProps {
  errors: readonly InGameEditorExtensionError[];
  /** Whether the extension came from the store: its code isn't to be changed. */
  isFromStore: (error: InGameEditorExtensionError) => boolean;
  onDismiss: () => void;
  /** Null while there is no assistant to ask. */
  onAskAiToFix: (() => void) | null;
}

/** Errors of extensions don't stop the in-game editor, but the scene may not look as it should. */
export const InGameEditorExtensionErrorsIndicator = ({
  errors,
  isFromStore,
  onDismiss,
  onAskAiToFix,
}: InGameEditorExtensionErrorsIndicatorProps) =>
  errors.length > 0 && (
    <NoticeChip
      label={t('{0, plural, one {# extension error} other {# extension errors}}', { 0: errors.length })}
      title={t('Errors in the code of extensions')}
      renderContent={(close) => (
        <>
          <Text noMargin>
            {t(
              'The scene editor kept working, but the code of these extensions threw errors while displaying the scene.',
            )}
          </Text>
          {errors.map((error) => (
            <div key={error.id}>
              <RowStack noMargin alignItems="center">
                <Text noMargin>{error.extensionName ?? t('Unknown extension')}</Text>
                {isFromStore(error) && <StatusChip size="small" label={t('Store extension (read-only)')} />}
              </RowStack>
              <Text noMargin size="body-small" color="secondary">
                {formatExtensionErrorLocation(error)} ·{' '}
                {t('{0, plural, one {# time} other {# times}}', { 0: error.count })}
              </Text>
              <code style={{ userSelect: 'text', wordBreak: 'break-word' }}>{error.message}</code>
            </div>
          ))}
          <RowStack noMargin justifyContent="flex-end">
            <FlatButton
              label={t('Dismiss')}
              onClick={() => {
                close();
                onDismiss();
              }}
            />
            {onAskAiToFix && !errors.every(isFromStore) && (
              <RaisedButton
                color="ai"
                label={t('Ask the AI to fix')}
                onClick={() => {
                  close();
                  onAskAiToFix();
                }}
              />
            )}
          </RowStack>
        </>
      )}
    />
  );
