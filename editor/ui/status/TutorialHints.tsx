/*
 * Shows an info notice for each given id that the loaded tutorials contain and the preferences
 * don't list as hidden. Mounting asks the context to fetch the tutorials; as long as they are
 * null, nothing appears. Hiding a notice stores its id as a preference, which is read here again
 * and filters the notice out.
 */
import { t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { useContext, useEffect } from 'react';
import { TutorialButton } from '../buttons/TutorialButton';
import { uiPreferences } from '../preferences';
import { NoticeMessage } from './NoticeMessage';
import { TutorialContext } from './TutorialContext';

/** Suggests tutorials: those that are loaded, and that the user hasn't hidden. */
export function TutorialHints({ tutorialIds }: { tutorialIds: readonly string[] }) {
  const { tutorials, fetchTutorials } = useContext(TutorialContext);
  // `void` drops whatever the call returns, since React would take a returned function for the
  // cleanup of the effect.
  useEffect(() => void fetchTutorials(), [fetchTutorials]);
  const { setEntry } = usePreferences();
  const hidden = usePreference(uiPreferences.hiddenTutorialHints);
  return tutorialIds
    .filter((id) => !hidden[id] && tutorials?.some((tutorial) => tutorial.id === id))
    .map((id) => (
      <NoticeMessage
        key={id}
        kind="info"
        onHide={() => setEntry(uiPreferences.hiddenTutorialHints, id, true)}
        renderRightButton={() => <TutorialButton tutorialId={id} />}
      >
        {t('A tutorial explains this step by step.')}
      </NoticeMessage>
    ));
}
