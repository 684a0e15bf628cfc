/*
 * Asks what becomes of the instances on a layer before removing it: they can move to another layer
 * or be removed too, and an empty layer only needs a confirmation. Counts and names are read again
 * on each render, which edits to layers and instances trigger, so the question stays current. Each
 * answer but Cancel ends in `remove`, which closes the dialog and then removes the layer.
 */
import type { Layer } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { removeLayer } from '@editor/project/layerEdits';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { useSceneEditor } from '../../model/useSceneEditor';
import { countLayerInstances } from '../../operations/layers';
import type { SceneDialogProps } from '../SceneEditorDialogsHost';

export function LayerRemoveDialog({ layer, onClose }: SceneDialogProps<'layerRemove'>) {
  const { target } = useSceneEditor();
  // Holds the layer and not its name, so a rename after the choice is followed: pick "Layer", have
  // it renamed to "Sky", and the instances go to "Sky".
  const [chosenHeir, setHeir] = useState<Layer | null>(null);
  // Agents go on working while the question is open.
  useEditRevision(['layers', 'instances']);
  // Falls back to the base layer, whose name is empty, when nothing was chosen or the chosen layer
  // has been deleted since. `isAlive` is checked before the name is read.
  const heir = chosenHeir?.isAlive ? chosenHeir.getName() : '';
  const name = layer.getName();
  // Can change while the dialog is open, which switches it between the plain confirmation and the
  // choice of an heir.
  const instancesCount = countLayerInstances(target, name);
  const isEmpty = instancesCount === 0;
  // A layer can't be its own heir. The comparison is by identity, so a layer is excluded even if
  // it was renamed while the dialog was open.
  const otherNames = target.layersContainer.layers
    .filter((each) => each !== layer)
    .map((each) => each.getName());

  // A name moves the instances to that layer, an empty one meaning the base layer, while null
  // removes them with the layer. Closing comes first because the dialog reads the layer on each
  // render, and the layer is about to go.
  const remove = (instancesHeir: string | null) => {
    onClose();
    removeLayer(target, layer, instancesHeir);
  };
  // An empty layer has nothing to move, so it gets null whatever was chosen before.
  const apply = () => remove(isEmpty ? null : heir);

  // "Remove objects" only appears when there are instances to lose. The select works with names,
  // so `onChange` looks the layer up again to store the object.
  return (
    <Dialog
      open
      title={t('Objects on {0}', { 0: name })}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} keyboardFocused onClick={onClose} />,
        ...(isEmpty
          ? []
          : [<FlatButton key="remove" label={t('Remove objects')} onClick={() => remove(null)} />]),
        <DialogPrimaryButton
          key="apply"
          primary
          label={isEmpty ? t('Continue') : t('Move objects')}
          onClick={apply}
        />,
      ]}
    >
      {isEmpty ? (
        <Text>{t('The layer {0} does not contain any object instances. Continue?', { 0: name })}</Text>
      ) : (
        <>
          <Text>
            {t(
              'There are {instancesCountInLayout} object instances on this layer. Should they be moved to another layer?',
              { instancesCountInLayout: instancesCount },
            )}
          </Text>
          <SelectField
            fullWidth
            floatingLabelText={t('Move objects from layer {0} to:', { 0: name })}
            value={heir}
            onChange={(_event, _index, value) => setHeir(target.layersContainer.getLayer(value))}
          >
            {otherNames.map((each) => (
              <SelectOption key={each} value={each} label={each || t('Base layer')} shouldNotTranslate />
            ))}
          </SelectField>
        </>
      )}
      <Text>{t("This can't be undone.")}</Text>
    </Dialog>
  );
}
