/*
 * Edits a layer in two tabs, one for its properties and one for its effects, with the changes
 * going straight to the layer. A cancelable editor spans both tabs: Cancel restores the layer
 * through it and Apply confirms the changes. Meanwhile the dialog collects what only Apply needs,
 * namely whether an effect was added and which ones were renamed.
 */
import { EffectsList } from '@editor/objects/effects/EffectsList';
import { useSerializableObjectCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { renameLayerEffect } from '@editor/project/layerEdits';
import { HotReloadPreviewButton } from '@editor/workbench/HotReloadPreviewButton';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Tabs } from '@ui/layout/Tabs';
import { useState } from 'react';
import { useSceneEditor } from '../../model/useSceneEditor';
import { getLayersEditTarget } from '../../operations/layers';
import type { SceneDialogProps } from '../SceneEditorDialogsHost';
import { LayerPropertiesTab } from './LayerPropertiesTab';

/** Edits the layer in place, and restores it on Cancel. */
export function LayerEditorDialog({ layer, initialTab, onClose }: SceneDialogProps<'layerEditor'>) {
  const { target, projectScopedContainersAccessor } = useSceneEditor();
  const [tab, setTab] = useState(initialTab);
  // Only ever set to true, so it stays so even if the added effect is removed again before Apply.
  const [wasEffectAdded, setEffectAdded] = useState(false);
  // Events only follow on Apply: Cancel couldn't restore them.
  const effectRenames = useLazyValue((): [oldName: string, newName: string][] => []);
  // Shared by the cancelable editor, the effects list and Apply, so they all report their changes
  // on the same target.
  const editTarget = getLayersEditTarget(target, layer);
  // The Cancel button and dismissing the dialog both call `onCancelChanges`. Calling `onClose`
  // directly would close without restoring the layer.
  const { onCancelChanges, applyChanges, notifyOfMinorChange } = useSerializableObjectCancelableEditor({
    serializableObject: layer,
    targets: [editTarget],
    onCancel: onClose,
  });

  const apply = () => {
    // Replayed in the order they were made. After A to B and then B to C, events that use A end up
    // with C; in reverse order they would stop at B.
    const renameInEvents = () => {
      for (const [oldName, newName] of effectRenames) renameLayerEffect(target, layer, oldName, newName);
    };
    // The change counts as a refactoring only if an effect was renamed; `isNewTypeUsed` tells that
    // an effect was added.
    applyChanges({ ...editTarget, isNewTypeUsed: wasEffectAdded }, renameInEvents, {
      refactors: effectRenames.length > 0,
    });
    onClose();
  };

  // The base layer has an empty name, hence its own title. Only the current tab is mounted and its
  // state is lost on switching, so whatever Apply needs is held in this component and not in the
  // tabs.
  return (
    <Dialog
      open
      id="layer-editor-dialog"
      title={layer.getName() ? t('{0} properties', { 0: layer.getName() }) : t('Base layer properties')}
      maxWidth="md"
      fullHeight
      flexColumnBody
      bodyKey={tab}
      onRequestClose={onCancelChanges}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onCancelChanges} />,
        <DialogPrimaryButton key="apply" primary label={t('Apply')} onClick={apply} />,
      ]}
      secondaryActions={[
        <HelpButton key="help" helpPagePath="/interface/scene-editor/layer-effects" />,
        <HotReloadPreviewButton key="preview" />,
      ]}
      fixedContent={
        <Tabs
          value={tab}
          onChange={setTab}
          options={[
            { value: 'properties', label: t('Properties') },
            { value: 'effects', label: t('Effects') },
          ]}
        />
      }
    >
      {tab === 'properties' ? (
        <LayerPropertiesTab layer={layer} onChoice={notifyOfMinorChange} />
      ) : (
        <EffectsList
          effectsContainer={layer.getEffects()}
          editTarget={editTarget}
          layerRenderingType={layer.getRenderingType()}
          projectScopedContainersAccessor={projectScopedContainersAccessor}
          onEffectAdded={() => setEffectAdded(true)}
          onEffectsRenamed={(oldName, newName) => effectRenames.push([oldName, newName])}
        />
      )}
    </Dialog>
  );
}
