/*
 * Shows the properties and effects of one layer in the compact side panel. getLayerFields says
 * which settings the layer has, makeEntry turns each into an entry of the generic properties
 * editor, and buildLayerSchema arranges them under titles. The entries read from and write to the
 * layer directly; edit is then called with a target that names the layer, and the panel renders
 * again when the layers' revision changes. The effects sections get the same edit target.
 */
import type { Layer } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { CompactPropertiesEditor } from '@editor/properties/compact/CompactPropertiesEditor';
import type { PropertiesEditorField, Schema } from '@editor/properties/schema/PropertiesEditorField';
import { i18n, t } from '@foundation/i18n';
import { LayerIcon } from '@ui/icons/icons';
import { useState } from 'react';
import { getLayerColor, getLayerFields, type LayerField, setLayerColor } from '../../model/layerFields';
import { useSceneEditor } from '../../model/useSceneEditor';
import { CompactEffectsSection } from './sections/CompactEffectsSection';
import { FoldableSection } from './sections/FoldableSection';
import { PanelHeader, PanelScrollView, toChoices } from './sections/PanelParts';
import { usePanelState } from './sections/usePanelState';

type Entry = PropertiesEditorField<Layer>;

/**
 * The type of a field decides how its value is read and written. Choices, numbers and flags go
 * straight to the layer's setting, while colours pass through getLayerColor and setLayerColor.
 */
function makeEntry(field: LayerField): Entry {
  const common = { name: field.setting, getLabel: () => i18n._(field.label) };
  switch (field.type) {
    case 'choice':
      return {
        ...common,
        valueType: 'string',
        getChoices: () => toChoices(field.choices),
        getValue: (layer) => layer.getSetting(field.setting),
        setValue: (layer, value) => layer.setSetting(field.setting, value),
      };
    case 'number':
      return {
        ...common,
        valueType: 'number',
        // The editor passes a list of layers and only the first is looked at. With an empty list,
        // or a field without isDisabled, the entry stays enabled.
        disabled: ([layer]) => (layer && field.isDisabled?.(layer) ? 'always' : 'never'),
        getValue: (layer) => layer.getSetting(field.setting),
        setValue(layer, value) {
          // A number that the field does not accept is dropped without a message here, and the
          // layer keeps its previous value.
          if (field.accepts(layer, value)) layer.setSetting(field.setting, value);
        },
      };
    case 'flag':
      return {
        ...common,
        valueType: 'boolean',
        getValue: (layer) => layer.getSetting(field.setting),
        setValue: (layer, value) => layer.setSetting(field.setting, value),
      };
    case 'color':
      return {
        ...common,
        valueType: 'color',
        getValue: (layer) => getLayerColor(layer, field),
        setValue: (layer, value) => setLayerColor(layer, field, value),
      };
  }
}

/**
 * A group without fields gives no entries, so that its title does not stand alone. The title also
 * serves as the name of its entry.
 */
const withTitle = (title: string, fields: readonly LayerField[]): Entry[] =>
  fields.length > 0 ? [{ name: title, nonFieldType: 'sectionTitle', title }, ...fields.map(makeEntry)] : [];

function buildLayerSchema(layer: Layer): Schema<Layer> {
  // The groups depend on the layer, so the schema is built for this layer at each render.
  // Positioning and rendering come first and share the start of the list without a title.
  const { positioning, rendering, camera, lighting } = getLayerFields(layer);
  return [
    ...[...positioning, ...rendering].map(makeEntry),
    ...withTitle(t('3D settings'), camera),
    ...withTitle(t('Lighting settings'), lighting),
  ];
}

export function CompactLayerPropertiesEditor({ layer }: { layer: Layer }) {
  const editor = useSceneEditor();
  // The result is not used: the call is there to render the panel again after an edit of the
  // layers, as the layer object itself stays the same.
  useEditRevision(['layers']);
  // The base layer has an empty name, so it needs a fixed id. The scroll view and the effects
  // sections keep their state under this id, which changes when the layer is renamed.
  const panelId = layer.getName() || 'base-layer';
  const state = usePanelState('layer', panelId);
  // Once the user has chosen, it holds for the layers that are selected next.
  const [chosenFolding, setChosenFolding] = useState<boolean | null>(null);
  // Until the user chooses, the properties are folded except on a lighting layer. A choice to
  // unfold is stored as false, which "??" keeps because it falls through only on null or
  // undefined.
  const isFolded = chosenFolding ?? !layer.isLightingLayer();
  const editTarget = { kind: 'layers', place: editor.target, layer } as const;
  // Shared by both effects sections below. A layer of type "2d" shows only the first and one of
  // type "3d" only the second; any other type shows both, except that a lighting layer has no 3D
  // section.
  const effects = {
    editTarget,
    effectsContainer: layer.getEffects(),
    persistedPanelStateId: panelId,
    onOpenFullEditor: () => editor.openDialog('layerEditor', { layer, initialTab: 'effects' }),
  };
  return (
    <PanelScrollView key={layer.ptr} id="layer-properties-editor" state={state}>
      <PanelHeader
        icon={LayerIcon}
        title={t('Layer')}
        helpPagePath="/interface/scene-editor/layers-and-cameras"
        name={layer.getName() || t('Base layer')}
      />
      <FoldableSection
        title={t('Properties')}
        isFolded={isFolded}
        toggleFolded={() => setChosenFolding(!isFolded)}
        onOpenFullEditor={() => editor.openDialog('layerEditor', { layer, initialTab: 'properties' })}
      >
        <CompactPropertiesEditor
          schema={buildLayerSchema(layer)}
          instances={[layer]}
          onInstancesModified={() => edit(editTarget)}
        />
      </FoldableSection>
      {layer.getRenderingType() !== '3d' && (
        <CompactEffectsSection
          {...effects}
          layerRenderingType="2d"
          title={t('2D effects')}
          emptyMessageId="There are no <0>2D effects</0> on this layer."
        />
      )}
      {layer.getRenderingType() !== '2d' && !layer.isLightingLayer() && (
        <CompactEffectsSection
          {...effects}
          layerRenderingType="3d"
          title={t('3D effects')}
          emptyMessageId="There are no <0>3D effects</0> on this layer."
        />
      )}
    </PanelScrollView>
  );
}
