/*
 * Shows a block of editable fields for each extension of the current platform that declares at
 * least one project-wide property. Each extension gets its own schema, whose reads and writes go
 * straight to the values held by the project, and `onChange` is called after each write.
 */
import type { Project } from '@core/library';
import { mapVector } from '@editor/project/mapFor';
import { PropertiesEditor } from '@editor/properties/PropertiesEditor';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { memo } from 'react';

interface ExtensionsPropertiesEditorProps {
  project: Project;
  onChange(): void;
}

/** The properties that extensions declare for the whole project. They are edited in place. */
export const ExtensionsPropertiesEditor = memo(({ project, onChange }: ExtensionsPropertiesEditorProps) => {
  const values = project.getExtensionProperties();
  const blocks = mapVector(project.getCurrentPlatform().getAllPlatformExtensions(), (extension) => {
    const extensionName = extension.getName();
    // Asks the project again on each call, so a read after `setValue` isn't answered from the map
    // fetched at render. `properties` only supplies the list of fields and their types.
    const read = () => values.getAllExtensionProperties(extensionName, project);
    const properties = read();
    const schema = propertiesMapToSchema({
      properties,
      getPropertyValue: (_extension, name) => read().get(name).getValue(),
      onUpdateProperty(_extension, name, text) {
        const isBoolean = properties.get(name).getType().toLowerCase() === 'boolean';
        // A boolean is stored as a word: the text "1" becomes "true", and anything else, such as
        // "0", becomes "false".
        values.setValue(extensionName, name, isBoolean ? String(text === '1') : text);
        onChange();
      },
    });
    return (
      schema.length > 0 && (
        <ColumnStack key={extensionName} noMargin>
          <Text size="block-title">{extension.getFullName()}</Text>
          <PropertiesEditor schema={schema} instances={[extension]} project={project} />
        </ColumnStack>
      )
    );
  });
  return <ColumnStack noMargin>{blocks}</ColumnStack>;
});
