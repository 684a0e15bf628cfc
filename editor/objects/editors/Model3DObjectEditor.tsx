/*
 * Renders the settings form of a 3D model object and links its size to the dimensions of the
 * loaded model. The model is loaded from the resource named in the configuration, measured in its
 * default orientation, and compared with the configured size to show a single scaling factor;
 * typing a factor computes the size the other way round. The same model supplies the animation
 * names for the list at the end. Until there is a model, the factor is blank and no animation
 * names are offered.
 */
import type { Model3DObjectConfiguration } from '@core/library';
import { ResourceSelectorWithThumbnail } from '@editor/pickers/resources/ResourceSelectorWithThumbnail';
import { TextValueField } from '@editor/properties/valueFields';
import { msg, t } from '@foundation/i18n';
import { getModelBoundingBoxWithRotation } from '@runtime/drawing/models/measureModel';
import type { Model } from '@runtime/drawing/models/readModel';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import { useMemo } from 'react';
import { ClipAnimationsList } from './ClipAnimationsList';
import { chooseModel } from './chooseModel';
import { MissingLightWarning } from './MissingLightWarning';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { PropertyCheckbox, PropertyNumberField, PropertySelectField } from './propertyFields';
import { useModel } from './useModel';
import { useConfigurationEdit } from './valueFields';

/**
 * These are property names as well as keys of `size` and of the measured extents, which lets one
 * loop serve all three.
 */
const sizeNames = ['width', 'height', 'depth'] as const;
/** Below it, a model is flat along an axis. */
const smallestExtent = 1 / 65536;

/** The size of the model in its own units, once turned to its default orientation. */
function useModelExtents(model: Model | null, configuration: Model3DObjectConfiguration) {
  const rotationX = configuration.getRotationX();
  const rotationY = configuration.getRotationY();
  const rotationZ = configuration.getRotationZ();
  const keepsModelOrigin = configuration.getOriginLocation() === 'ModelOrigin';
  // The configuration is changed in place, so its reference stays the same after an edit. The
  // values read from it are the dependencies instead; with `configuration` alone, a new rotation
  // would leave the old measure in use.
  return useMemo(() => {
    if (!model) return null;
    const { min, max } = getModelBoundingBoxWithRotation(model.scene, {
      rotationX,
      rotationY,
      rotationZ,
      keepsModelOrigin,
    });
    // An extent under the threshold becomes exactly 0, which the scale computation can then
    // recognise and skip. Dividing by a tiny extent would give a huge ratio.
    const measure = (axis: 'x' | 'y' | 'z') =>
      max[axis] - min[axis] < smallestExtent ? 0 : max[axis] - min[axis];
    return { width: measure('x'), height: measure('y'), depth: measure('z') };
  }, [model, rotationX, rotationY, rotationZ, keepsModelOrigin]);
}

export function Model3DObjectEditor(props: ObjectEditorProps<Model3DObjectConfiguration>) {
  const { objectConfiguration: configuration, project } = props;
  const edit = useConfigurationEdit(props);
  // Follows the resource name, so choosing another model leads to new extents and new animation
  // names.
  const model = useModel(project, configuration.getModelResourceName());
  const extents = useModelExtents(model, configuration);
  // The name is typed as a plain string, so a misspelt property is not caught by the compiler.
  const bind = (propertyName: string) => ({
    objectConfiguration: configuration,
    propertyName,
    // The field has already written its value.
    onChange: () => edit(() => {}),
  });

  const size = {
    width: configuration.getWidth(),
    height: configuration.getHeight(),
    depth: configuration.getDepth(),
  };
  // Takes the smallest ratio between configured size and model extent. For a model of 2 × 4 × 0
  // and a size of 100 on each axis, the ratios are 50, 25 and Infinity for the flat axis, so the
  // factor is 25. Without a model all three are Infinity, and the field, which shows finite
  // numbers rounded to five significant digits, stays blank.
  const scale = Math.min(
    ...sizeNames.map((name) => (extents?.[name] ? size[name] / extents[name] : Infinity)),
  );
  // Sets the size to the model's extents times the factor, which replaces uneven proportions with
  // those of the model: for extents of 2 and 4, a factor of 10 gives a width of 20 and a height of
  // 40. Does nothing while the model is not available.
  const setScale = (text: string) => {
    if (!extents) return;
    // Text that does not start with a number gives NaN, which is turned into 0 so that "NaN" is
    // never written to a property.
    const factor = Number.parseFloat(text) || 0;
    // The three dimensions are written in one `edit` call, so they count as a single change.
    edit(() => {
      for (const name of sizeNames) configuration.updateProperty(name, String(factor * extents[name]));
    });
  };

  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <ResourceSelectorWithThumbnail
        id="model3d-object-modelResourceName"
        project={project}
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        resourceKind="model3D"
        floatingLabelText={configuration.getProperties().get('modelResourceName').getLabel()}
        resourceName={configuration.getModelResourceName()}
        onChange={(name) => edit(() => chooseModel(project, configuration, name))}
      />
      <Text size="block-title">{t('Default orientation')}</Text>
      <ResponsiveRowStack noMargin>
        {['rotationX', 'rotationY', 'rotationZ'].map((name) => (
          <PropertyNumberField key={name} {...bind(name)} />
        ))}
      </ResponsiveRowStack>
      <Text size="body-small" color="secondary" noMargin>
        {configuration.getProperties().get('rotationZ').getDescription()}
      </Text>
      <Text size="block-title">{t('Default size')}</Text>
      <ResponsiveRowStack noMargin>
        {sizeNames.map((name) => (
          <PropertyNumberField key={name} {...bind(name)} />
        ))}
      </ResponsiveRowStack>
      <TextValueField
        type="number"
        fullWidth
        floatingLabelFixed
        floatingLabelText={t('Scaling factor')}
        value={Number.isFinite(scale) ? String(Number(scale.toPrecision(5))) : ''}
        onChange={setScale}
      />
      <PropertyCheckbox {...bind('keepAspectRatio')} />
      <Text size="block-title">{t('Points')}</Text>
      <ResponsiveRowStack noMargin>
        <PropertySelectField {...bind('originLocation')} />
        <PropertySelectField {...bind('centerLocation')} />
      </ResponsiveRowStack>
      <Text size="block-title">{t('Lighting')}</Text>
      <PropertySelectField {...bind('materialType')} />
      <MissingLightWarning objectConfiguration={configuration} layout={props.layout} />
      <PropertyCheckbox {...bind('isCastingShadow')} />
      <PropertyCheckbox {...bind('isReceivingShadow')} />
      <Text size="block-title">{t('Animations')}</Text>
      <PropertyNumberField {...bind('crossfadeDuration')} />
      <ClipAnimationsList
        editorProps={props}
        sources={model?.animations.map(({ name }) => name) ?? []}
        makeAnimation={() => new vn.Model3DAnimation()}
        texts={{
          sourceLabel: t('GLB animation name'),
          emptyDescription: t('Animations are a sequence of images.'),
          nothingToScan: msg('Every animation from the GLB file is already in the list.'),
        }}
      />
    </ColumnStack>
  );
}
