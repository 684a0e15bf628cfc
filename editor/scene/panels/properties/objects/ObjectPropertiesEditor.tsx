import type { ObjectConfiguration, vnObject } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { CompactPropertiesEditorByVisibility } from '@editor/properties/compact/CompactPropertiesEditor';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import type { ObjectEditorTab } from '../../../model/SceneEditorState';
import { getObjectMetadata } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { editObjectByName } from '../../../operations/selection';
import { Object2DIcon, Object3DIcon } from '../icons';
import { CompactEffectsSection } from '../sections/CompactEffectsSection';
import { FoldableSection } from '../sections/FoldableSection';
import { PanelHeader, PanelScrollView } from '../sections/PanelParts';
import { usePanelState } from '../sections/usePanelState';
import { ObjectBehaviorsSection } from './ObjectBehaviorsSection';
import { ObjectVariablesSection } from './ObjectVariablesSection';

export function ObjectPropertiesEditor({ object }: { object: vnObject }) {
  const editor = useSceneEditor();
  const { target } = editor;
  useEditRevision(['objects', 'layers', 'extensions']);
  const state = usePanelState('object', object.getPersistentUuid());
  const metadata = getObjectMetadata(target, object);
  const configuration = object.getConfiguration();
  const editTarget = { kind: 'objects', place: target, object } as const;
  const open = (initialTab: ObjectEditorTab) => () =>
    editObjectByName(editor, { objectName: object.getName(), initialTab });
  const schema = propertiesMapToSchema<ObjectConfiguration>({
    properties: configuration.getProperties(),
    object,
    layersContainer: target.layersContainer,
    propertyGroups: metadata.getPropertyGroups(),
    getPropertyValue: (each, name) => each.getProperties().get(name).getValue(),
    onUpdateProperty: (each, name, value) => each.updateProperty(name, value),
  });
  return (
    <PanelScrollView id="object-properties-editor" state={state}>
      <PanelHeader
        icon={metadata.isRenderedIn3D() ? Object3DIcon : Object2DIcon}
        title={metadata.getFullName()}
        helpPagePath={metadata.getHelpPath()}
        name={object.getName()}
      />
      <FoldableSection
        title={t('Properties')}
        {...state.getFolding('properties')}
        onOpenFullEditor={open('properties')}
      >
        <CompactPropertiesEditorByVisibility
          project={target.project}
          schema={schema}
          instances={[configuration]}
          placeholder={metadata.getOpenFullEditorLabel() ? null : t('This object has no properties.')}
          onInstancesModified={() => edit(editTarget)}
        />
        {metadata.getOpenFullEditorLabel() && (
          <FlatButton
            fullWidth
            primary
            label={metadata.getOpenFullEditorLabel()}
            onClick={open('properties')}
          />
        )}
      </FoldableSection>
      <ObjectBehaviorsSection
        object={object}
        {...state.getFolding('behaviors')}
        onOpenFullEditor={open('behaviors')}
      />
      <ObjectVariablesSection
        object={object}
        {...state.getFolding('variables')}
        onOpenFullEditor={open('variables')}
      />
      {metadata.hasDefaultBehavior('EffectCapability::EffectBehavior') && (
        <CompactEffectsSection
          title={t('Effects')}
          emptyMessageId="There are no <0>effects</0> on this object."
          layerRenderingType="2d"
          effectsContainer={object.getEffects()}
          editTarget={editTarget}
          persistedPanelStateId={object.getPersistentUuid()}
          onOpenFullEditor={open('effects')}
        />
      )}
    </PanelScrollView>
  );
}
