import type { Layer } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { parseFiniteNumber } from '@editor/properties/schema/fieldValues';
import { ChoiceField, FlagField } from '@editor/properties/valueFields';
import { rgbStringToRgbColor } from '@foundation/colors';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { i18n, t } from '@foundation/i18n';
import { Checkbox } from '@ui/fields/Checkbox';
import { ColorField } from '@ui/fields/ColorField';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Surface } from '@ui/layout/Surface';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { Text } from '@ui/text/Text';
import { useMemo, useState } from 'react';
import {
  ambientLightField,
  cameraTypeField,
  defaultCameraBehaviorField,
  followBaseLayerField,
  type LayerCameraField,
  type LayerChoiceField,
  layerCameraFields,
  renderingTypeField,
} from '../../model/layerFields';
import { useSceneEditor } from '../../model/useSceneEditor';
import { getZOrderRange } from '../../operations/addInstances';
import { getLayersEditTarget, setLayerVisibility } from '../../operations/layers';

interface LayerChoiceProps {
  layer: Layer;
  field: LayerChoiceField;
  /** Other fields depend on the choice. */
  onChange(): void;
}

/** Choices are quickly made again: they aren't reported as edits, so Cancel restores them without asking. */
const LayerChoice = ({ layer, field: { setting, label, choices }, onChange }: LayerChoiceProps) => (
  <ChoiceField
    label={i18n._(label)}
    choices={choices}
    value={layer.getSetting(setting)}
    onChange={(value) => {
      layer.setSetting(setting, value);
      onChange();
    }}
  />
);

export function LayerPropertiesTab({ layer }: { layer: Layer }) {
  const { target } = useSceneEditor();
  const forceUpdate = useForceUpdate();
  useEditRevision(['layers']);
  const { instancesCount, highest } = useMemo(
    () => ({
      instancesCount: target.initialInstances.getLayerInstancesCount(layer.getName()),
      ...getZOrderRange(target.initialInstances, layer.getName()),
    }),
    [target, layer],
  );

  return (
    <ColumnStack noMargin>
      {layer.isLightingLayer() && (
        <DismissableNoticeMessage kind="info" identifier="lighting-layer-usage">
          {t(
            'The lighting layer renders an ambient light on the scene. All lights should be placed on this layer so that shadows are properly rendered. By default, the layer follows the base layer camera. Uncheck this if you want to manually move the camera using events.',
          )}
        </DismissableNoticeMessage>
      )}
      <Text size="block-title">{t('Camera positioning')}</Text>
      <LayerChoice layer={layer} field={defaultCameraBehaviorField} onChange={forceUpdate} />
      <Text size="block-title">{t('Visibility and instances ordering')}</Text>
      <Text noMargin>
        {t('There are {instancesCount} instances of objects on this layer.', { instancesCount })}
      </Text>
      {!target.project.getUseDeprecatedZeroAsDefaultZOrder() && (
        <Surface background="light" variant="outlined" style={{ padding: '0 12px' }}>
          <Text>
            {t(
              'Objects created using events on this layer will be given a "Z order" of {0}, so that they appear in front of all objects of this layer. You can change this using the action to change an object Z order, after using an action to create it.',
              { 0: highest + 1 },
            )}
          </Text>
        </Surface>
      )}
      <Checkbox
        label={t('Hide the layer')}
        tooltipOrHelperText={t(
          'This setting changes the visibility of the entire layer. Objects on the layer will not be treated as "hidden" for event conditions or actions.',
        )}
        checked={!layer.getVisibility()}
        onCheck={(_event, isHidden) => setLayerVisibility(target, layer, !isHidden)}
      />
      {layer.isLightingLayer() ? <LightingSettings layer={layer} /> : <CameraSettings layer={layer} />}
    </ColumnStack>
  );
}

const [firstField, ...otherFields] = layerCameraFields;
const pairUp = (fields: readonly LayerCameraField[]) =>
  fields.flatMap((_, index) => (index % 2 === 0 ? [fields.slice(index, index + 2)] : []));

function CameraSettings({ layer }: { layer: Layer }) {
  const forceUpdate = useForceUpdate();
  const cameraType = layer.getCameraType();
  return (
    <ColumnStack noMargin>
      <Text size="block-title">{t('3D settings')}</Text>
      <LayerChoice layer={layer} field={renderingTypeField} onChange={forceUpdate} />
      {layer.getRenderingType() !== '2d' && (
        <ColumnStack noMargin>
          <ResponsiveRowStack noMargin noColumnMargin>
            <LayerChoice layer={layer} field={cameraTypeField} onChange={forceUpdate} />
            {firstField && <CameraField layer={layer} field={firstField} />}
          </ResponsiveRowStack>
          {pairUp(otherFields).map((pair) => (
            <ResponsiveRowStack key={pair[0]?.setting} noMargin noColumnMargin>
              {/* What they accept depends on the camera type, so a rejected entry is forgotten with it. */}
              {pair.map((field) => (
                <CameraField key={`${field.setting} ${cameraType}`} layer={layer} field={field} />
              ))}
            </ResponsiveRowStack>
          ))}
        </ColumnStack>
      )}
    </ColumnStack>
  );
}

function CameraField({ layer, field }: { layer: Layer; field: LayerCameraField }) {
  const { target } = useSceneEditor();
  const [wasRejected, setRejected] = useState(false);
  const value = layer.getSetting(field.setting);
  const commit = (text: string) => {
    const entered = parseFiniteNumber(text) ?? 0;
    const isAccepted = field.accepts(layer, entered);
    setRejected(!isAccepted);
    if (isAccepted && entered !== value)
      edit(getLayersEditTarget(target, layer), () => layer.setSetting(field.setting, entered));
  };
  return (
    <SemiControlledTextField
      commitOnBlur
      fullWidth
      floatingLabelFixed
      floatingLabelText={i18n._(field.label)}
      disabled={field.isDisabled?.(layer)}
      errorText={wasRejected || !field.accepts(layer, value) ? i18n._(field.error) : undefined}
      value={String(value)}
      onChange={commit}
    />
  );
}

function LightingSettings({ layer }: { layer: Layer }) {
  const editTarget = getLayersEditTarget(useSceneEditor().target, layer);
  const color = ambientLightField.getValue(layer);
  const setColor = (text: string) => {
    if (rgbStringToRgbColor(text) && text !== color)
      edit(editTarget, () => ambientLightField.setValue(layer, text));
  };
  return (
    <ColumnStack noMargin>
      <Text size="block-title">{t('Lighting settings')}</Text>
      <FlagField
        label={i18n._(followBaseLayerField.label)}
        value={layer.getSetting(followBaseLayerField.setting)}
        onChange={(isFollowing) =>
          edit(editTarget, () => layer.setSetting(followBaseLayerField.setting, isFollowing))
        }
      />
      <ColorField
        fullWidth
        disableAlpha
        floatingLabelText={i18n._(ambientLightField.label)}
        color={color}
        onChange={setColor}
      />
    </ColumnStack>
  );
}
