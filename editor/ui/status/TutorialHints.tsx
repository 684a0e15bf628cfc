import { t } from '@foundation/i18n';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { useContext } from 'react';
import { TutorialButton } from '../buttons/TutorialButton';
import { NoticeMessage } from './NoticeMessage';
import { TutorialContext } from './TutorialContext';

/** Suggests tutorials: those that are loaded, and that the user hasn't hidden. */
export function TutorialHints({ tutorialIds }: { tutorialIds: readonly string[] }) {
  const { tutorials } = useContext(TutorialContext);
  const { values, showTutorialHint } = useContext(PreferencesContext);
  return tutorialIds
    .filter((id) => !values.hiddenTutorialHints[id] && tutorials?.some((tutorial) => tutorial.id === id))
    .map((id) => (
      <NoticeMessage
        key={id}
        kind="info"
        onHide={() => showTutorialHint(id, false)}
        renderRightButton={() => <TutorialButton tutorialId={id} />}
      >
        {t('A tutorial explains this step by step.')}
      </NoticeMessage>
    ));
}
