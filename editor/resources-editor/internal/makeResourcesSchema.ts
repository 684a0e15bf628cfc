/*
 * Builds the fields that a properties editor shows for the selected resources. Name and file come
 * first, for a single resource only, followed by the properties of the resource kinds themselves
 * and then the custom ones that a project defines. The getters and setters take the resource as an
 * argument, so one schema can read and write several resources in turn. Values of custom
 * properties go through the resource's metadata, the others through its own properties.
 */
import type { Project, Resource } from '@core/library';
import type { Schema, ValueField } from '@editor/properties/schema/PropertiesEditorField';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import type {
  ResourceCustomPropertyDefinition,
  ResourceManagementProps,
} from '@editor/resources/ResourceManagementProps';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import {
  getResourceCustomPropertyValue,
  setResourceCustomPropertyValue,
} from '@editor/resources/resourceMetadata';
import { chooseNewFile, getOfferedResourceSources } from '@editor/resources/sources/chooseResources';
import { i18n, t } from '@foundation/i18n';

function getFileFields(
  project: Project,
  resource: Resource,
  resourceManagement: ResourceManagementProps,
): Schema<Resource> {
  // With no source left, the edit button gets no handler. With one, the button opens it directly.
  // From two on there is also a menu, which lists the first source again.
  const sources = getOfferedResourceSources(resourceManagement, resource.getKind()).filter(
    ({ hideInResourceEditor }) => !hideInResourceEditor,
  );
  const chooseFrom = (source: ResourceSource) => () =>
    void chooseNewFile(project, resourceManagement, source, resource);
  return [
    {
      name: 'resource-name',
      valueType: 'string',
      getLabel: () => t('Resource name'),
      getValue: (edited) => edited.getName(),
      disabled: () => 'always',
    },
    {
      name: 'resource-file',
      valueType: 'string',
      getLabel: () => t('File'),
      getValue: (edited) => edited.getFile(),
      setValue: (edited, file) => {
        edited.setFile(file);
        // It is no longer the file of a store.
        edited.setOrigin('', '');
      },
      onEditButtonClick: sources[0] && chooseFrom(sources[0]),
      onEditButtonBuildMenuTemplate:
        sources.length > 1
          ? () => sources.map((source) => ({ label: i18n._(source.displayName), click: chooseFrom(source) }))
          : undefined,
    },
  ];
}

/** The properties that all of the resources have. */
function getOwnFields(resources: Resource[]): Schema<Resource> {
  // Resources of one kind have the same properties.
  const [properties, ...others] = [
    ...new Map(resources.map((resource) => [resource.kind, resource])).values(),
  ].map((resource) => resource.getProperties());
  if (!properties) return [];
  // Only the first kind's properties are walked. One that another selected kind lacks is marked
  // hidden, and one that only a later kind has isn't in this map at all, so what stays visible is
  // common to all kinds.
  for (const name of properties.keys().toJSArray())
    if (!others.every((other) => other.has(name))) properties.get(name).setHidden(true);
  return propertiesMapToSchema<Resource>({
    properties,
    // The map above describes the properties of one resource, so the value has to be looked up
    // again in the resource that is asked for.
    getPropertyValue: (resource, name) => resource.getProperties().get(name).getValue(),
    onUpdateProperty: (resource, name, value) => void resource.updateProperty(name, value),
  });
}

function getResourceCustomPropertySchemaField(
  definition: ResourceCustomPropertyDefinition,
): ValueField<Resource> {
  const { name, type, label, description = '' } = definition;
  const read = (resource: Resource) => getResourceCustomPropertyValue(resource, name, definition.default);
  const field = {
    name,
    getLabel: () => label,
    getDescription: () => description,
    setValue: (resource: Resource, value: unknown) => setResourceCustomPropertyValue(resource, name, value),
  };
  if (type === 'boolean')
    return {
      ...field,
      valueType: type,
      // Metadata can hold the flag as a boolean, a text or a number. The comparison is strict: 1
      // is true, but the text '1' is false.
      getValue: (resource) => [true, 'true', 1].includes(read(resource) as string),
    };
  if (type === 'number')
    return {
      ...field,
      valueType: type,
      getValue(resource) {
        // Number('') would be 0, so missing and empty values are sorted out first. '12' gives 12,
        // while '' and 'abc' give null.
        const value = read(resource) ?? '';
        return value === '' || Number.isNaN(Number(value)) ? null : Number(value);
      },
    };
  return { ...field, valueType: 'string', getValue: (resource) => String(read(resource) ?? '') };
}

/** The fields of one resource, or those that several have in common. */
export function makeResourcesSchema(
  project: Project,
  resources: Resource[],
  resourceManagement: ResourceManagementProps,
): Schema<Resource> {
  // A definition limited to kinds needs every selected resource to be of one of them. If it is for
  // images, selecting an image and a sound together leaves it out.
  const customDefinitions = resourceManagement.resourceCustomPropertyConfigs.filter(
    ({ resourceKinds }) =>
      !resourceKinds?.length || resources.every(({ kind }) => resourceKinds.includes(kind)),
  );
  return [
    ...(resources.length === 1 ? getFileFields(project, resources[0]!, resourceManagement) : []),
    ...getOwnFields(resources),
    ...customDefinitions.map(getResourceCustomPropertySchemaField),
  ];
}
