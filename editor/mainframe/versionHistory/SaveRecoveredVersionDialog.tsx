/*
 * Offers two ways to keep a recovered version: saving it as the project's main version, or saving
 * it elsewhere. The frame's saving flag disables both buttons and keeps the dialog from being
 * dismissed while a save runs.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { saveProject } from '../project/saveProject';
import { saveProjectAs } from '../project/saveProjectAs';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';

/** Asks where to save a version that was opened because the latest one can't be read. */
export function SaveRecoveredVersionDialog({ onClose }: { onClose: () => void }) {
  const { frame } = useMainFrame();
  const isSaving = useMainFrameState(({ isSavingProject }) => isSavingProject);
  const saveAsMainVersion = async () => {
    // The option tells the save that it takes the place of one that can't be read. Closing waits
    // for it, so the dialog stays up with its buttons disabled meanwhile, and stays open if the
    // save throws.
    await saveProject(frame, { replacesDamagedSave: true });
    onClose();
  };
  return (
    <Dialog
      open
      title={t('What would you like to do with this uncorrupted version of your project?')}
      maxWidth="sm"
      cannotBeDismissed={isSaving}
      onRequestClose={onClose}
      onApply={() => saveAsMainVersion()}
      actions={[
        <FlatButton
          key="copy"
          label={t('Save as...')}
          disabled={isSaving}
          onClick={() => saveProjectAs(frame)}
        />,
        <DialogPrimaryButton
          key="main"
          primary
          label={t('Save as main version')}
          disabled={isSaving}
          onClick={() => saveAsMainVersion()}
        />,
      ]}
    />
  );
}
