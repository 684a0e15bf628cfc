import { isAssistantOffered, useAiChatsState } from '@editor/ai/AiChats';
import {
  formatExtensionErrorLocation,
  getCallChainFromStack,
  type InGameEditorExtensionError,
  isExtensionErrorFromStore,
} from '@editor/preview/extensionErrors';
import { useNavigation } from '@editor/workbench/useNavigation';
import { t } from '@foundation/i18n';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { InGameEditorExtensionErrorsIndicator } from './InGameEditorExtensionErrorsIndicator';
import { SlowGraphicsRenderingIndicator } from './SlowGraphicsRenderingIndicator';

/** For the assistant: where each error came from. */
const describeErrors = (errors: readonly InGameEditorExtensionError[]): string =>
  [
    t('The scene editor reported errors in the code of extensions:'),
    ...errors.map((error) => {
      const chain = getCallChainFromStack(error.stack);
      const place = `${formatExtensionErrorLocation(error)}: ${error.message}`;
      return `- ${place}${chain ? ` (in ${chain})` : ''}`;
    }),
    t('Can you fix them?'),
  ].join('\n');

/** Notices about the in-game editor, shown at the bottom of its iframe. */
export function InGameEditorNotices() {
  const { frame } = useMainFrame();
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const errors = useMainFrameState(({ previewReports }) => previewReports.inGameEditorExtensionErrors);
  const { onOpenAskAi } = useNavigation();
  const hasAssistant = useAiChatsState(isAssistantOffered);
  return (
    <div style={{ display: 'flex', gap: 8 }}>
      <InGameEditorExtensionErrorsIndicator
        errors={errors}
        isFromStore={(error) => isExtensionErrorFromStore(project, error)}
        onDismiss={() =>
          frame.store.update(({ previewReports }) => ({
            previewReports: { ...previewReports, inGameEditorExtensionErrors: [] },
          }))
        }
        onAskAiToFix={
          hasAssistant
            ? () => onOpenAskAi({ prefilledUserRequest: describeErrors(errors), prefillsCurrentChat: true })
            : null
        }
      />
      <SlowGraphicsRenderingIndicator />
    </div>
  );
}
