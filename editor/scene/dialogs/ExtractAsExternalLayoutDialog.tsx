/*
 * Asks for a name and moves the selected instances to a new external layout with that name. The
 * suggestion built from the scene's name serves twice: as the first value of the text field, and
 * as the fallback when that field is left blank. The primary button and the dialog's own apply
 * event share one function, so both treat a blank name alike.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { useSceneEditor } from '../model/useSceneEditor';
import { extractAsExternalLayout, getUniqueExternalLayoutName } from '../operations/extractSelection';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export function ExtractAsExternalLayoutDialog({ onClose }: SceneDialogProps<'extractAsExternalLayout'>) {
  const editor = useSceneEditor();
  const { project, layout } = editor.target;
  // Worked out on each render, so the fallback follows the current names in the project, while
  // `useState` keeps only the suggestion of the first render. In English, a scene named "Level"
  // gives "Level part" as the name to start from.
  const suggestedName = getUniqueExternalLayoutName(project, t('{0} part', { 0: layout?.getName() }));
  const [name, setName] = useState(suggestedName);
  // Events couldn't refer to an external layout without a name.
  const apply = () => extractAsExternalLayout(editor, name.trim() || suggestedName);

  return (
    <Dialog
      open
      title={t('Extract as an external layout')}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <DialogPrimaryButton key="apply" primary label={t('Move instances')} onClick={apply} />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/interface/scene-editor/external-layouts/" />]}
    >
      <Text>{t('Selected instances will be moved to a new external layout.')}</Text>
      <TextField
        fullWidth
        autoFocus="desktop"
        floatingLabelText={t('External layout name')}
        value={name}
        onChange={(_event, text) => setName(text)}
      />
    </Dialog>
  );
}
