/*
 * Provides the editors for objects that need no dedicated form. One turns the properties declared
 * by an object's type into a schema, and a generic properties editor reads and writes the
 * configuration through it. The other shows only the name field and a message.
 */
import type { ObjectConfiguration } from '@core/library';
import { PropertiesEditor } from '@editor/properties/PropertiesEditor';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { t } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { TutorialHints } from '@ui/status/TutorialHints';
import { getTutorialIdsForObjectType } from '../suggestedTutorials';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { ObjectTypeHints } from './ObjectTypeHints';

/** Edits any object through the properties that its type declares. */
export function DefaultObjectPropertiesEditor(props: ObjectEditorProps) {
  // The configuration is edited in place, and onObjectUpdated tells the parent after each
  // modification.
  const { objectConfiguration, project } = props;
  const type = objectConfiguration.getType();
  const schema = propertiesMapToSchema<ObjectConfiguration>({
    properties: objectConfiguration.getProperties(),
    // The accessors use the configuration they are handed, not the one above, because the
    // properties editor applies the schema to its list of instances.
    getPropertyValue: (configuration, name) => configuration.getProperties().get(name).getValue(),
    onUpdateProperty: (configuration, name, value) => configuration.updateProperty(name, value),
    propertyGroups: vn.MetadataProvider.getObjectMetadata(
      project.getCurrentPlatform(),
      type,
    ).getPropertyGroups(),
  });
  // An empty schema means the type has nothing to edit, so a message replaces the form and the
  // type hints are left out too.
  return (
    <ColumnStack noMargin expand>
      {props.renderObjectNameField?.()}
      <TutorialHints tutorialIds={getTutorialIdsForObjectType(type)} />
      {schema.length > 0 && <ObjectTypeHints objectType={type} />}
      {schema.length > 0 ? (
        <PropertiesEditor
          schema={schema}
          instances={[objectConfiguration]}
          project={project}
          projectScopedContainersAccessor={props.projectScopedContainersAccessor}
          onInstancesModified={() => props.onObjectUpdated?.()}
        />
      ) : (
        <CenteredEmptyMessage>
          {t(
            'There is nothing to configure for this object. You can still use events to interact with the object.',
          )}
        </CenteredEmptyMessage>
      )}
    </ColumnStack>
  );
}

/**
 * Reads nothing from the configuration: the name is the only thing that can be edited here.
 */
export const TextEntryObjectEditor = ({ renderObjectNameField }: ObjectEditorProps) => (
  <ColumnStack noMargin expand>
    {renderObjectNameField?.()}
    <CenteredEmptyMessage>
      {t(
        'This object does not have any specific configuration. Add it on the scene and use events to interact with it.',
      )}
    </CenteredEmptyMessage>
  </ColumnStack>
);
