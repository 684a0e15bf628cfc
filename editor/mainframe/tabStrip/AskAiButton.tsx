/*
 * Shows a button that opens the assistant's tab in the right pane, and draws attention to it by a
 * glow and a turning avatar. The outer component decides whether the button is there at all; the
 * inner one holds the timer, which therefore only runs while the button is shown.
 */
import { AiAvatar } from '@editor/ai/AiAvatar';
import { getWorkingAiRequest, isAssistantOffered, useAiChatsState } from '@editor/ai/AiChats';
import { aiPreferences } from '@editor/ai/preferences';
import { t } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { keyframes, styled } from '@mui/material/styles';
import { TextButton } from '@ui/buttons/TextButton';
import { useEffect, useState } from 'react';
import { getEditorTabOpenedWithKey } from '../EditorTabsState';
import { openTab } from '../navigation/openProjectItems';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';

/** For a second, of the five that the animation takes. */
const glow = keyframes({ '10%': { boxShadow: '0 0 10px 3px #8f6bff' }, '20%': { boxShadow: 'none' } });

/**
 * Glows once for "back" and over and over for "working". Neither happens if the user prefers
 * reduced motion.
 */
const Glow = styled('span')({
  borderRadius: 8,
  '@media (prefers-reduced-motion: no-preference)': {
    '&.back': { animation: `${glow} 5s` },
    '&.working': { animation: `${glow} 5s infinite` },
  },
});

/** In milliseconds. */
const reminderInterval = 20 * 60 * 1000;

function ShownButton({ isBack }: { isBack: boolean }) {
  const { frame } = useMainFrame();
  const isWorking = useAiChatsState((state) => getWorkingAiRequest(state) !== null);
  const [reminders, setReminders] = useState(0);
  // Each tick changes the key of the avatar. React then mounts a new one, which repeats its brief
  // turn.
  useEffect(() => {
    const timer = setInterval(() => setReminders((count) => count + 1), reminderInterval);
    return () => clearInterval(timer);
  }, []);
  // Work in progress wins over the return of the button.
  let attention = isBack ? 'back' : '';
  if (isWorking) attention = 'working';
  return (
    <Glow className={`title-bar-non-draggable-part ${attention}`}>
      <TextButton
        id="ask-ai-button"
        label={t('Ask AI')}
        icon={<AiAvatar key={reminders} size={20} rotating={isWorking || 'briefly'} />}
        onClick={() => openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' })}
      />
    </Glow>
  );
}

/** Leads to the assistant, unless its tab is shown already. */
export function AskAiButton() {
  const isOffered = useAiChatsState(isAssistantOffered);
  const isWanted = usePreference(aiPreferences.showAiAskButtonInTitleBar);
  // A side pane may be closed with the tab still in it, so there the drawer decides. Elsewhere it
  // is enough that the tab exists.
  const isTabShown = useMainFrameState(({ editorTabs, openDrawers }) => {
    const pane = getEditorTabOpenedWithKey(editorTabs, 'ask-ai')?.paneIdentifier;
    return pane === 'left' || pane === 'right' ? openDrawers[pane] : !!pane;
  });
  // Set during render and never reset, so a button that appears after the tab was shown glows. The
  // check of the old value keeps this from rendering endlessly.
  const [wasTabShown, setWasTabShown] = useState(false);
  if (isTabShown && !wasTabShown) setWasTabShown(true);
  return isOffered && isWanted && !isTabShown ? <ShownButton isBack={wasTabShown} /> : null;
}
