/*
 * Builds the form for a layer from the field descriptions of `getLayerFields`, choosing a control
 * by the type of each field. Values are read from the layer on each render and written back to it,
 * with no copy in between. Flags, colors and numbers are written through `edit`, while choices are
 * written directly and announced with `onChoice`. As the layer is changed in place, the form
 * depends on edit revisions and forced updates to show new values.
 */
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
  getLayerColor,
  getLayerFields,
  type LayerField,
  type LayerNumberField,
  setLayerColor,
} from '../../model/layerFields';
import { useSceneEditor } from '../../model/useSceneEditor';
import { getZOrderRange } from '../../operations/addInstances';
import { getLayersEditTarget, setLayerVisibility } from '../../operations/layers';

interface LayerPropertiesTabProps {
  layer: Layer;
  /** Choices are quickly made again: they aren't reported as edits, so Cancel restores them without asking. */
  onChoice(): void;
}

export function LayerPropertiesTab({ layer, onChoice }: LayerPropertiesTabProps) {
  const { target } = useSceneEditor();
  const forceUpdate = useForceUpdate();
  // Re-renders after edits to layers; React can't notice by itself that the layer was changed in
  // place.
  useEditRevision(['layers']);
  // Memoized so that the re-renders caused by editing fields don't go through the instances again.
  const { instancesCount, highest } = useMemo(
    () => ({
      instancesCount: target.initialInstances.getLayerInstancesCount(layer.getName()),
      ...getZOrderRange(target.initialInstances, layer.getName()),
    }),
    [target, layer],
  );
  // Read again on each render, because a choice can change the other fields and the forced update
  // has to pick that up.
  const fields = getLayerFields(layer);
  // Choices bypass `edit`, so the tab can't count on an edit revision and has to re-render itself.
  const onChosen = () => {
    onChoice();
    // Other fields depend on it.
    forceUpdate();
  };
  // The setting is the key, so it must occur only once within a list of fields.
  const showField = (field: LayerField) => (
    <FieldControl key={field.setting} layer={layer} field={field} onChosen={onChosen} />
  );

  // If the highest Z order on the layer is 12, the message announces 13 for objects created by
  // events. The checkbox is about hiding while the layer stores visibility, so the value is
  // negated both when read and when written.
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
      {fields.positioning.map(showField)}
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
      <Text size="block-title">{layer.isLightingLayer() ? t('Lighting settings') : t('3D settings')}</Text>
      {[...fields.rendering, ...fields.lighting].map(showField)}
      {pairUp(fields.camera).map((pair) => (
        <ResponsiveRowStack key={pair[0]?.setting} noMargin noColumnMargin>
          {pair.map(showField)}
        </ResponsiveRowStack>
      ))}
    </ColumnStack>
  );
}

/**
 * Each even index starts a row of two and odd ones add nothing. Five fields give rows of 2, 2 and
 * 1, and an empty list gives no rows.
 */
const pairUp = (fields: readonly LayerField[]) =>
  fields.flatMap((_, index) => (index % 2 === 0 ? [fields.slice(index, index + 2)] : []));

interface FieldControlProps {
  layer: Layer;
  field: LayerField;
  /**
   * Called after a choice only; the other controls report their changes through `edit`.
   */
  onChosen(): void;
}

/**
 * Switching on `type` also narrows the field, so `choices` can only be read in the branch that has
 * them.
 */
function FieldControl({ layer, field, onChosen }: FieldControlProps) {
  const editTarget = getLayersEditTarget(useSceneEditor().target, layer);
  const label = i18n._(field.label);
  switch (field.type) {
    case 'choice':
      return (
        <ChoiceField
          label={label}
          choices={field.choices}
          value={layer.getSetting(field.setting)}
          onChange={(value) => {
            // Has to come before `onChosen`, whose re-render reads the setting back from the
            // layer.
            layer.setSetting(field.setting, value);
            onChosen();
          }}
        />
      );
    case 'number':
      // What it accepts depends on the camera type, so a rejected entry is forgotten with it.
      return <NumberField key={layer.getCameraType()} layer={layer} field={field} />;
    // Goes through `edit`, unlike a choice, so it counts as a real edit when the user cancels.
    case 'flag':
      return (
        <FlagField
          label={label}
          value={layer.getSetting(field.setting)}
          onChange={(isOn) => edit(editTarget, () => layer.setSetting(field.setting, isOn))}
        />
      );
    case 'color': {
      // Kept so that `onChange` can tell a new color from the one already shown.
      const color = getLayerColor(layer, field);
      return (
        <ColorField
          fullWidth
          disableAlpha
          floatingLabelText={label}
          color={color}
          onChange={(text) => {
            // Text that doesn't parse as an RGB color is ignored, and so is the current color;
            // neither makes an edit.
            if (rgbStringToRgbColor(text) && text !== color)
              edit(editTarget, () => setLayerColor(layer, field, text));
          }}
        />
      );
    }
  }
}

/**
 * Checks an entry when the field loses focus and writes it only if the field's `accepts` allows
 * it. A refused entry leaves the layer as it was and shows the error of the field.
 */
function NumberField({ layer, field }: { layer: Layer; field: LayerNumberField }) {
  const { target } = useSceneEditor();
  // Only remembers that the last entry was refused, not the entry itself.
  const [wasRejected, setRejected] = useState(false);
  const value = layer.getSetting(field.setting);
  const commit = (text: string) => {
    // Text that gives no finite number counts as 0, which then has to pass `accepts` like any
    // other value.
    const entered = parseFiniteNumber(text) ?? 0;
    const isAccepted = field.accepts(layer, entered);
    setRejected(!isAccepted);
    // `setRejected` has run by now, so typing the current value again clears an earlier error
    // without making an edit.
    if (isAccepted && entered !== value)
      edit(getLayersEditTarget(target, layer), () => layer.setSetting(field.setting, entered));
  };
  // The error also shows for the stored value itself, which may no longer be accepted after
  // another setting has changed.
  return (
    <SemiControlledTextField
      type="number"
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
