/*
 * Builds a schema from the properties of the first behavior and the metadata of its type, then
 * lets the properties editor apply it to all the edited behaviors. Changes are written straight
 * into the behaviors, and the host is told afterwards through onBehaviorUpdated.
 */
import type { Behavior } from '@core/library';
import { PropertiesEditorByVisibility } from '@editor/properties/PropertiesEditor';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { t } from '@foundation/i18n';
import type { BehaviorEditorProps } from './BehaviorEditorProps';
import { getBehaviorMetadata } from './enumerateBehaviorsMetadata';

/** Edits any behavior through the properties that its type declares. */
export function DefaultBehaviorEditor(
  props: BehaviorEditorProps & { isAdvancedSectionInitiallyUncollapsed?: boolean },
) {
  const [first] = props.behaviors;
  // With no behavior there is no type to get the metadata from.
  if (!first) return null;
  const metadata = getBehaviorMetadata(first.getTypeName());
  // One schema can serve several instances because they share a type; the default values come from
  // the metadata, not from the first instance.
  const schema = propertiesMapToSchema<Behavior>({
    properties: first.getProperties(),
    defaultValueProperties: metadata.getProperties(),
    // The accessors take the behavior as a parameter, so that values are read and written per
    // instance and mixed values can be noticed.
    getPropertyValue: (behavior, name) => behavior.getProperties().get(name).getValue(),
    onUpdateProperty: (behavior, name, value) => behavior.updateProperty(name, value),
    object: props.object,
    layersContainer: props.layersContainer,
    shouldDisabledFieldsWithMixedValues: true,
    propertyGroups: metadata.getPropertyGroups(),
  });
  return (
    <PropertiesEditorByVisibility
      schema={schema}
      instances={props.behaviors}
      project={props.project}
      projectScopedContainersAccessor={props.projectScopedContainersAccessor}
      isAdvancedSectionInitiallyUncollapsed={props.isAdvancedSectionInitiallyUncollapsed}
      placeholder={t(
        'There is nothing to configure for this behavior. You can still use events to interact with the object and this behavior.',
      )}
      onInstancesModified={() => props.onBehaviorUpdated()}
    />
  );
}
