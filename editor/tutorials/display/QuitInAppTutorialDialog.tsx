import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { useState } from 'react';

interface QuitInAppTutorialDialogProps {
  isSavingProject: boolean;
  /** Nothing would be lost. */
  canEndTutorial: boolean;
  onSaveProject(): void;
  endTutorial(): void;
  onClose(): void;
}

/** Asks what becomes of the project before a lesson with chapters ends. */
export function QuitInAppTutorialDialog(props: QuitInAppTutorialDialogProps) {
  const { isSavingProject, canEndTutorial, onSaveProject, endTutorial, onClose } = props;
  const [hasSaved, setHasSaved] = useState(false);
  const goOn = () => {
    if (isSavingProject) return;
    setHasSaved(true);
    if (canEndTutorial) endTutorial();
    else onSaveProject();
  };
  const getTitle = () => {
    if (hasSaved && isSavingProject) return t('Saving project');
    return hasSaved && canEndTutorial ? t('Project saved') : t('Leave the tutorial');
  };
  const getGoOnLabel = () => {
    if (isSavingProject) return t('Saving...');
    return canEndTutorial ? t('Close Project') : t('Save Project');
  };
  return (
    <Dialog
      open
      title={getTitle()}
      maxWidth="sm"
      cannotBeDismissed={isSavingProject}
      onRequestClose={onClose}
      onApply={goOn}
      secondaryActions={[
        <FlatButton
          key="exit"
          label={t('Exit without saving')}
          disabled={isSavingProject}
          onClick={endTutorial}
        />,
      ]}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} disabled={isSavingProject} onClick={onClose} />,
        <RaisedButton
          key="save"
          primary
          label={getGoOnLabel()}
          icon={isSavingProject ? <CircularProgress size={20} /> : undefined}
          disabled={isSavingProject}
          onClick={goOn}
        />,
      ]}
    >
      <Text>{t('You are about to quit the tutorial.')}</Text>
      <Text>{t('You can save your project to come back to it later. What do you want to do?')}</Text>
    </Dialog>
  );
}
