/*
 * Renders the settings form of a box object, from its default size down to one block of texture
 * fields per face, directly from the string properties of the configuration. Values are read again
 * on each render, and changes go back by two routes: the property fields write their value and
 * then call `edit`, while the colour, tile scale and image fields hand theirs to `write`, which
 * updates the property inside `edit`. The face blocks come from one table whose ids double as
 * prefixes of property names.
 */
import { ResourceSelectorWithThumbnail } from '@editor/pickers/resources/ResourceSelectorWithThumbnail';
import { TextValueField } from '@editor/properties/valueFields';
import { msg, t } from '@foundation/i18n';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import { MissingLightWarning } from './MissingLightWarning';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { PropertyCheckbox, PropertyNumberField, PropertySelectField } from './propertyFields';
import { RgbField, useConfigurationEdit } from './valueFields';

/**
 * Each id is a prefix of property names, so `topFace` gives `topFaceVisible`,
 * `topFaceResourceRepeat` and `topFaceResourceName`; changing an id would point the fields at
 * other properties. The suffix ends the default name of a new image: an object named Crate gets
 * `Crate_Top`. Titles are functions so that `t` runs when the form renders and not when the module
 * loads.
 */
const faces = [
  { id: 'frontFace', suffix: 'Front', getTitle: () => t('Front face') },
  { id: 'backFace', suffix: 'Back', getTitle: () => t('Back face') },
  { id: 'leftFace', suffix: 'Left', getTitle: () => t('Left face') },
  { id: 'rightFace', suffix: 'Right', getTitle: () => t('Right face') },
  { id: 'topFace', suffix: 'Top', getTitle: () => t('Top face') },
  { id: 'bottomFace', suffix: 'Bottom', getTitle: () => t('Bottom face') },
];

export function Box3DObjectEditor(props: ObjectEditorProps) {
  const { objectConfiguration } = props;
  const edit = useConfigurationEdit(props);
  const properties = objectConfiguration.getProperties();
  // For fields that report a value without writing it: the update runs inside the callback given
  // to `edit`. Properties take strings, so the tile scale is passed on as the typed text.
  const write = (name: string, value: string) => edit(() => objectConfiguration.updateProperty(name, value));
  // Props shared by the property fields. The name is both the property key and the end of the
  // element id, so `width` gives `cube3d-object-width`.
  const bind = (propertyName: string) => ({
    objectConfiguration,
    propertyName,
    id: `cube3d-object-${propertyName}`,
    // The field has already written its value.
    onChange: () => edit(() => {}),
  });
  // The field built from this property is enabled as soon as one face repeats its texture. With
  // `topFaceResourceRepeat` at 'true' and the other five at 'false', `some` finds a match and
  // `disabled` becomes false. The comparison is with the text 'true' because booleans are held as
  // strings too.
  const tileScale = properties.get('tileScale');

  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <Text size="block-title">{t('Default size')}</Text>
      <ResponsiveRowStack noMargin>
        {['width', 'height', 'depth'].map((name) => (
          <PropertyNumberField key={name} {...bind(name)} commitOnBlur />
        ))}
      </ResponsiveRowStack>
      <Text size="block-title">{t('Settings')}</Text>
      <PropertyCheckbox {...bind('enableTextureTransparency')} />
      <PropertySelectField {...bind('facesOrientation')} />
      <PropertySelectField {...bind('backFaceUpThroughWhichAxisRotation')} />
      <Text size="block-title">{t('Lighting')}</Text>
      <PropertySelectField {...bind('materialType')}>
        <SelectOption value="Basic" label={msg('No lighting effect')} />
        <SelectOption value="StandardWithoutMetalness" label={msg('React to lights')} />
      </PropertySelectField>
      <PropertyCheckbox {...bind('isCastingShadow')} />
      <PropertyCheckbox {...bind('isReceivingShadow')} />
      <MissingLightWarning objectConfiguration={objectConfiguration} layout={props.layout} />
      <Text size="block-title">{t('Textures')}</Text>
      <ResponsiveRowStack noMargin>
        <RgbField
          label={properties.get('tint').getLabel()}
          value={properties.get('tint').getValue()}
          onChange={(color) => write('tint', color)}
        />
        <TextValueField
          id="cube3d-object-tileScale"
          type="number"
          commitOnBlur
          fullWidth
          floatingLabelFixed
          floatingLabelText={tileScale.getLabel()}
          helperMarkdownText={tileScale.getDescription()}
          disabled={!faces.some(({ id }) => properties.get(`${id}ResourceRepeat`).getValue() === 'true')}
          value={tileScale.getValue()}
          onChange={(text) => write('tileScale', text)}
        />
      </ResponsiveRowStack>
      {faces.map(({ id, suffix, getTitle }) => (
        <ColumnStack key={id} noMargin>
          <Text size="block-title">{getTitle()}</Text>
          <Text size="body-small" color="secondary" noMargin>
            {properties.get(`${id}ResourceName`).getDescription()}
          </Text>
          <PropertyCheckbox {...bind(`${id}Visible`)} label={t('Visible')} />
          <PropertyCheckbox {...bind(`${id}ResourceRepeat`)} label={t('Tile')} />
          <ResourceSelectorWithThumbnail
            id={`cube3d-object-${id}ResourceName`}
            project={props.project}
            projectScopedContainersAccessor={props.projectScopedContainersAccessor}
            resourceKind="image"
            floatingLabelText={properties.get(`${id}ResourceName`).getLabel()}
            resourceName={properties.get(`${id}ResourceName`).getValue()}
            defaultNewResourceName={`${props.objectName}_${suffix}`}
            onChange={(name) => write(`${id}ResourceName`, name)}
          />
        </ColumnStack>
      ))}
    </ColumnStack>
  );
}
