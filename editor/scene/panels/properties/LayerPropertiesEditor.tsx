import type { Layer } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { CompactPropertiesEditor } from '@editor/properties/compact/CompactPropertiesEditor';
import type { PropertiesEditorField, Schema } from '@editor/properties/schema/PropertiesEditorField';
import { rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { i18n, type MessageDescriptor, t } from '@foundation/i18n';
import { useState } from 'react';
import {
  cameraTypeChoices,
  defaultCameraBehaviorChoices,
  type LayerCameraField,
  layerCameraFields,
  renderingTypeChoices,
} from '../../model/layerCameraFields';
import { useSceneEditor } from '../../model/useSceneEditor';
import { LayerIcon } from './icons';
import { CompactEffectsSection } from './sections/CompactEffectsSection';
import { FoldableSection } from './sections/FoldableSection';
import { choiceField, PanelHeader, PanelScrollView } from './sections/PanelParts';
import { usePanelState } from './sections/usePanelState';

type Entry = PropertiesEditorField<Layer>;

const choice = (
  name: string,
  label: string,
  choices: Record<string, MessageDescriptor>,
  property: 'DefaultCameraBehavior' | 'RenderingType' | 'CameraType',
): Entry => ({ ...choiceField(property, label, choices), name });

const cameraNumber = (field: LayerCameraField): Entry => ({
  name: field.setting,
  valueType: 'number',
  getLabel: () => i18n._(field.label),
  disabled: ([layer]) => (layer && field.isDisabled?.(layer) ? 'always' : 'never'),
  getValue: (layer) => layer.getSetting(field.setting),
  setValue(layer, value) {
    if (field.accepts(layer, value)) layer.setSetting(field.setting, value);
  },
});

const makeLightingFields = (): Entry[] => [
  { name: 'Lighting settings', nonFieldType: 'sectionTitle', title: t('Lighting settings') },
  {
    name: 'Automatically follow the base layer',
    valueType: 'boolean',
    getLabel: () => t('Automatically follow the base layer.'),
    getValue: (layer) => layer.isFollowingBaseLayerCamera(),
    setValue: (layer, value) => layer.setFollowBaseLayerCamera(value),
  },
  {
    name: 'Ambient light color',
    valueType: 'color',
    getLabel: () => t('Ambient light color'),
    getValue: (layer) =>
      rgbColorToRgbString({
        r: layer.getAmbientLightColorRed(),
        g: layer.getAmbientLightColorGreen(),
        b: layer.getAmbientLightColorBlue(),
      }),
    setValue(layer, text) {
      const color = rgbStringToRgbColor(text);
      if (color) layer.setAmbientLightColor(color.r, color.g, color.b);
    },
  },
];

function buildLayerSchema(layer: Layer): Schema<Layer> {
  const cameraBehavior = choice(
    'Default camera behavior',
    t('Default camera behavior'),
    defaultCameraBehaviorChoices,
    'DefaultCameraBehavior',
  );
  if (layer.isLightingLayer()) return [cameraBehavior, ...makeLightingFields()];
  const common = [
    cameraBehavior,
    choice('Rendering type', t('Rendering type'), renderingTypeChoices, 'RenderingType'),
  ];
  if (layer.getRenderingType() === '2d') return common;
  return [
    ...common,
    { name: '3D settings', nonFieldType: 'sectionTitle', title: t('3D settings') },
    choice('Camera type', t('Camera type'), cameraTypeChoices, 'CameraType'),
    ...layerCameraFields.map(cameraNumber),
  ];
}

export function CompactLayerPropertiesEditor({ layer }: { layer: Layer }) {
  const editor = useSceneEditor();
  useEditRevision(['layers']);
  const panelId = layer.getName() || 'base-layer';
  const state = usePanelState('layer', panelId);
  // Once the user has chosen, it holds for the layers that are selected next.
  const [chosenFolding, setChosenFolding] = useState<boolean | null>(null);
  const isFolded = chosenFolding ?? !layer.isLightingLayer();
  const editTarget = { kind: 'layers', place: editor.target, layer } as const;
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
