import { AiAvatar } from '@editor/ai/AiAvatar';
import { getWorkingAiRequest, isAssistantOffered, useAiChatsState } from '@editor/ai/AiChats';
import { aiPreferences } from '@editor/ai/preferences';
import { t } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { TextButton } from '@ui/buttons/TextButton';
import { getEditorTabOpenedWithKey } from '../EditorTabsState';
import { openTab } from '../navigation/openProjectItems';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';

/** Leads to the assistant, unless its tab is shown already. */
export function AskAiButton() {
  const { frame } = useMainFrame();
  const isOffered = useAiChatsState(isAssistantOffered);
  const isWanted = usePreference(aiPreferences.showAiAskButtonInTitleBar);
  const isWorking = useAiChatsState((state) => getWorkingAiRequest(state) !== null);
  const isTabShown = useMainFrameState(({ editorTabs, openDrawers }) => {
    const pane = getEditorTabOpenedWithKey(editorTabs, 'ask-ai')?.paneIdentifier;
    return pane === 'left' || pane === 'right' ? openDrawers[pane] : !!pane;
  });
  if (!isOffered || !isWanted || isTabShown) return null;
  return (
    <span className="title-bar-non-draggable-part">
      <TextButton
        id="ask-ai-button"
        label={t('Ask AI')}
        icon={<AiAvatar size={20} rotating={isWorking} />}
        onClick={() => openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' })}
      />
    </span>
  );
}
