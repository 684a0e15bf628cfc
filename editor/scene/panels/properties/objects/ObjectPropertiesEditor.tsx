/*
 * Shows everything editable about one scene object: properties, behaviors, variables and, if the
 * object supports them, effects. The property schema is built anew on each render from the
 * object's configuration and metadata, and custom objects get their variant or child fields in
 * addition. The sections change the object in place and record this with a shared edit target, and
 * edits of objects, layers or extensions render the panel again. Each section can also open the
 * full editor on its matching tab.
 */
import type { ObjectConfiguration, vnObject } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { followObjectVariables } from '@editor/project/objects/followObjectVariables';
import { findCustomObjectType } from '@editor/project/objects/variants';
import { CompactPropertiesEditorByVisibility } from '@editor/properties/compact/CompactPropertiesEditor';
import type { Schema, StringField } from '@editor/properties/schema/PropertiesEditorField';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { findUsedObjectVariables } from '@editor/variables/dialogs/variablesTabs';
import { msg, t } from '@foundation/i18n';
import { useCallback } from 'react';
import type { ObjectEditorTab } from '../../../model/SceneEditorState';
import { areListsLocked, getObjectMetadata, type SceneTarget } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { editObject } from '../../../operations/objects';
import { Object2DIcon, Object3DIcon } from '../icons';
import { BehaviorsSection } from '../sections/BehaviorsSection';
import { CompactEffectsSection } from '../sections/CompactEffectsSection';
import { FoldableSection } from '../sections/FoldableSection';
import {
  accessProperties,
  FullEditorButton,
  PanelHeader,
  PanelScrollView,
  TextWithHelpLink,
  toChoices,
} from '../sections/PanelParts';
import { usePanelState } from '../sections/usePanelState';
import { VariablesSection } from '../sections/VariablesSection';
import { CustomObjectFields } from './CustomObjectFields';

/**
 * The keys are the values stored on the object, so changing one would no longer match what is
 * already saved; the messages are only labels.
 */
const resourcesPreloadingChoices = {
  'with-scene': msg('Preload with the scene'),
  manually: msg('Preload with an action'),
};

/**
 * Turns the configuration's properties into fields. For a custom object the default values come
 * from its events-based object; for other types no type is found and the defaults are undefined.
 */
function buildObjectSchema(target: SceneTarget, object: vnObject): Schema<ObjectConfiguration> {
  const { project, layout, layersContainer } = target;
  const schema = propertiesMapToSchema<ObjectConfiguration>({
    ...accessProperties,
    properties: object.getConfiguration().getProperties(),
    defaultValueProperties: findCustomObjectType(
      project,
      object.getType(),
    )?.eventsBasedObject.getPropertyDescriptors(),
    object,
    layersContainer,
    propertyGroups: getObjectMetadata(target, object).getPropertyGroups(),
  });
  // The loading field is added only for an object in the layout's own container. Without a layout,
  // or for an object held elsewhere, such as a global one, the schema is returned as it is.
  if (!layout?.getObjects().hasObjectNamed(object.getName())) return schema;
  const preloading: StringField<unknown> = {
    name: 'ResourcesPreloading',
    valueType: 'string',
    visibility: 'advanced',
    defaultValue: 'with-scene',
    // Label and choices are functions, so the translation is looked up when the field is shown.
    getLabel: () => t('Resources preloading'),
    getChoices: () => toChoices(resourcesPreloadingChoices),
    getValue: () => object.getResourcesPreloading(),
    // The panel's instances are configurations, but this setting belongs to the object. The first
    // argument is therefore ignored, and the object is taken from the enclosing function.
    setValue: (_, value) => object.setResourcesPreloading(value),
  };
  // Placed after the object's own properties, in a column of its own.
  return [
    ...schema,
    { name: 'LoadingSettings', type: 'column', title: t('Loading'), children: [preloading] },
  ];
}

export function ObjectPropertiesEditor({ object }: { object: vnObject }) {
  const editor = useSceneEditor();
  const { target, projectScopedContainersAccessor: accessor } = editor;
  // The returned revision is not needed. The call is there for the render it triggers, because the
  // object changes in place and React would not notice.
  useEditRevision(['objects', 'layers', 'extensions']);
  // Keyed by the persistent identifier and not by the name, so the state of the panel survives a
  // rename.
  const state = usePanelState('object', object.getPersistentUuid());
  const metadata = getObjectMetadata(target, object);
  const configuration = object.getConfiguration();
  // Shared by the sections, so that their edits all name this object and the place it belongs to.
  const editTarget = { kind: 'objects', place: target, object } as const;
  const open = (initialTab: ObjectEditorTab) => () => editObject(editor, object, initialTab);
  const name = object.getName();
  // Found only for custom objects, which is what makes the conversion to a custom configuration
  // below valid.
  const customType = findCustomObjectType(target.project, object.getType());
  // Keeps the same function between renders until the accessor or the name changes. The name has
  // to be a dependency, or a renamed object would be searched for under its old name.
  const findUsedVariables = useCallback(
    () => findUsedObjectVariables(accessor.getScope(), name),
    [accessor, name],
  );
  // Runs after the field has written its value, so the edit gets no change function and only
  // records what happened.
  const onPropertyModified = (_: unknown, field: string) => {
    // The properties are read again instead of being taken from the schema, as a change of one
    // value can alter the set. The presence test matters because the schema also has a field that
    // is not among them: ResourcesPreloading is looked up, not found, and hasResourceChanged is
    // false.
    const properties = configuration.getProperties();
    edit({
      ...editTarget,
      hasResourceChanged:
        properties.has(field) && properties.get(field).getType().toLowerCase() === 'resource',
    });
  };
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
          schema={buildObjectSchema(target, object)}
          instances={[configuration]}
          placeholder={metadata.getOpenFullEditorLabel() ? null : t('This object has no properties.')}
          onInstancesModified={onPropertyModified}
        />
        <FullEditorButton label={metadata.getOpenFullEditorLabel()} onClick={open('properties')} />
        {customType && (
          <CustomObjectFields
            configuration={vn.asCustomObjectConfiguration(configuration)}
            eventsBasedObject={customType.eventsBasedObject}
            onObjectUpdated={() => edit({ ...editTarget, hasResourceChanged: true })}
            onOpenFullEditor={open('properties')}
          />
        )}
      </FoldableSection>
      <BehaviorsSection
        objects={[object]}
        {...state.getFolding('behaviors')}
        onOpenFullEditor={open('behaviors')}
      />
      <VariablesSection
        title={t('Object Variables')}
        variablesContainer={object.getVariables()}
        editTarget={editTarget}
        isListLocked={areListsLocked(target)}
        refactor={(snapshot) =>
          edit(editTarget, () => followObjectVariables(target, object, snapshot), { refactors: true })
        }
        onComputeAllVariableNames={findUsedVariables}
        emptyText={
          <TextWithHelpLink
            id="There are no <0>variables</0> on this object."
            helpPagePath="/all-features/variables/object-variables"
          />
        }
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
          isListLocked={areListsLocked(target)}
          persistedPanelStateId={object.getPersistentUuid()}
          onOpenFullEditor={open('effects')}
        />
      )}
    </PanelScrollView>
  );
}
