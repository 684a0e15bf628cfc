import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type ReactNode, useContext, useEffect } from 'react';
import { TutorialIcon } from '../icons/icons';
import { TutorialContext } from '../status/TutorialContext';
import { TextButton } from './TextButton';

interface TutorialButtonProps {
  tutorialId?: string;
  label?: string;
  renderIfNotFound?: ReactNode;
}

export function TutorialButton({ tutorialId, label, renderIfNotFound = null }: TutorialButtonProps) {
  const { tutorials, fetchTutorials } = useContext(TutorialContext);
  useEffect(() => void fetchTutorials(), [fetchTutorials]);
  const tutorial = tutorials?.find(({ id }) => id === tutorialId);
  const isMissing = Boolean(tutorials && tutorialId && !tutorial);
  useEffect(() => {
    if (isMissing) console.warn(`Tutorial with id ${tutorialId} not found`);
  }, [isMissing, tutorialId]);

  if (!tutorial) return renderIfNotFound;
  return (
    <TextButton
      icon={<TutorialIcon fontSize="small" />}
      label={label ?? t('Tutorial')}
      onClick={() =>
        EditorWindow.openExternalURL(selectLocalizedText(i18n, tutorial.linkByLocale) || tutorial.link)
      }
    />
  );
}
