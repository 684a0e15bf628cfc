/*
 * Asks where the selected instances should go as a new custom object, then starts the extraction.
 * The selection is checked first; mixed dimensions or unusable behaviors show an error and block
 * the action. The fields keep the raw input, and `apply` trims it, fills in default names and
 * closes the dialog before it calls `extractAsCustomObject`. The extension is either an existing
 * one or a new one, told apart by a special value in the select field.
 */
import { mapFor } from '@editor/project/mapFor';
import { FlagField } from '@editor/properties/valueFields';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useMemo, useState } from 'react';
import { useSceneEditor, useSelectedInstances } from '../model/useSceneEditor';
import { checkCustomObjectExtraction } from '../operations/checkCustomObjectExtraction';
import { extractAsCustomObject } from '../operations/extractSelection';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

/** No extension can have this name. */
const newExtensionValue = '<new>';

export function ExtractAsCustomObjectDialog({ onClose }: SceneDialogProps<'extractAsCustomObject'>) {
  const editor = useSceneEditor();
  const { project } = editor.target;
  const instances = useSelectedInstances();
  // Memoized so that typing in the fields, which renders the dialog on each key, doesn't repeat
  // the check. It runs again when the editor or the array of selected instances is a different
  // one.
  const { hasMixedDimensions, unusableBehaviors, areWholeObjectsSelected } = useMemo(
    () => checkCustomObjectExtraction(editor.target, instances),
    [editor, instances],
  );
  // Holds the name of an existing extension or the special value, which is also the initial
  // choice. Compare it with `newExtensionValue` before using it as a name.
  const [chosenExtension, setChosenExtension] = useState(newExtensionValue);
  const [newExtensionName, setNewExtensionName] = useState('');
  const [objectName, setObjectName] = useState('');
  // The user's wish, which counts only while `areWholeObjectsSelected` is true. Both the checkbox
  // and `apply` combine the two, so a disabled checkbox shows as off and nothing is removed,
  // although this still holds `true`.
  const [shouldRemoveObjects, setShouldRemoveObjects] = useState(true);

  const isNewExtension = chosenExtension === newExtensionValue;
  // One reason is enough to refuse. Each has its own message below, and both can show at the same
  // time.
  const isRefused = hasMixedDimensions || unusableBehaviors.length > 0;
  const apply = () => {
    // Closed first: the 3D editor takes a moment to answer, in which a second click would extract again.
    onClose();
    // The disabled button doesn't cover every way in: the dialog gets `apply` as its `onApply`
    // too. A refused request just closes the dialog.
    if (isRefused) return;
    // Not awaited, since the dialog is already closed and has no use for the result. A name of
    // nothing but spaces trims to an empty string and becomes the default, such as `MyObject`. The
    // name of an existing extension is passed unchanged, because it has to match the one in the
    // project.
    void extractAsCustomObject(editor, {
      extensionName: isNewExtension ? newExtensionName.trim() || t('UntitledExtension') : chosenExtension,
      isNewExtension,
      objectName: objectName.trim() || t('MyObject'),
      shouldRemoveSceneObjectsWhenNoMoreInstance: areWholeObjectsSelected && shouldRemoveObjects,
    });
  };

  return (
    <Dialog
      open
      title={t('Extract as a custom object')}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <DialogPrimaryButton
          key="apply"
          primary
          label={t('Move instances')}
          disabled={isRefused}
          onClick={apply}
        />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/objects/custom-objects-prefab-template/" />]}
    >
      <ColumnStack noMargin>
        <Text>{t('Selected instances will be moved to a new custom object.')}</Text>
        {hasMixedDimensions && (
          <NoticeMessage kind="error">
            {t("Custom objects can't contain both 2D or 3D.")}
            <br />
            {t('Please select either 2D instances or 3D instances.')}
          </NoticeMessage>
        )}
        {unusableBehaviors.length > 0 && (
          <NoticeMessage kind="error">
            {t("Objects inside custom objects can't contain the following behaviors:")}
            {unusableBehaviors.map((name) => (
              <span key={name} style={{ display: 'list-item', marginLeft: 20 }}>
                {name}
              </span>
            ))}
          </NoticeMessage>
        )}
        <ResponsiveRowStack noMargin noColumnMargin>
          <SelectField
            fullWidth
            floatingLabelText={t('Extension (storing the custom object)')}
            value={chosenExtension}
            onChange={(_event, _index, value) => {
              setChosenExtension(value);
              // A name typed for a new extension is dropped on every choice, so that going to an
              // existing extension and back starts with an empty field.
              setNewExtensionName('');
            }}
          >
            {mapFor(0, project.getEventsFunctionsExtensionsCount(), (index) => {
              const extension = project.getEventsFunctionsExtensionAt(index);
              const name = extension.getName();
              // The option's value is the name, which `apply` passes on to the extraction; the
              // full name is just the label, and an extension without one shows its name.
              return (
                <SelectOption
                  key={name}
                  value={name}
                  label={extension.getFullName() || name}
                  shouldNotTranslate
                />
              );
            })}
            <SelectOption value={newExtensionValue} label={msg('<Create a New Extension>')} />
          </SelectField>
          {isNewExtension && (
            <TextField
              fullWidth
              floatingLabelText={t('New extension name')}
              value={newExtensionName}
              onChange={(_event, text) => setNewExtensionName(text)}
            />
          )}
        </ResponsiveRowStack>
        <TextField
          fullWidth
          floatingLabelText={t('Custom object name')}
          value={objectName}
          onChange={(_event, text) => setObjectName(text)}
        />
        <FlagField
          label={t('Remove objects from the scene list')}
          disabled={!areWholeObjectsSelected}
          value={areWholeObjectsSelected && shouldRemoveObjects}
          onChange={setShouldRemoveObjects}
        />
      </ColumnStack>
    </Dialog>
  );
}
