import type { Layer } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { CompactPropertiesEditor } from '@editor/properties/compact/CompactPropertiesEditor';
import type { PropertiesEditorField, Schema } from '@editor/properties/schema/PropertiesEditorField';
import { i18n, t } from '@foundation/i18n';
import { useState } from 'react';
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
import { LayerIcon } from './icons';
import { CompactEffectsSection } from './sections/CompactEffectsSection';
import { FoldableSection } from './sections/FoldableSection';
import { PanelHeader, PanelScrollView, toChoices } from './sections/PanelParts';
import { usePanelState } from './sections/usePanelState';

type Entry = PropertiesEditorField<Layer>;

const choice = ({ setting, label, choices }: LayerChoiceField): Entry => ({
  name: label.id,
  valueType: 'string',
  getLabel: () => i18n._(label),
  getChoices: () => toChoices(choices),
  getValue: (layer) => layer.getSetting(setting),
  setValue: (layer, value) => layer.setSetting(setting, value),
});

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
    getLabel: () => i18n._(followBaseLayerField.label),
    getValue: (layer) => layer.getSetting(followBaseLayerField.setting),
    setValue: (layer, value) => layer.setSetting(followBaseLayerField.setting, value),
  },
  {
    ...ambientLightField,
    name: 'Ambient light color',
    valueType: 'color',
    getLabel: () => i18n._(ambientLightField.label),
  },
];

function buildLayerSchema(layer: Layer): Schema<Layer> {
  const cameraBehavior = choice(defaultCameraBehaviorField);
  if (layer.isLightingLayer()) return [cameraBehavior, ...makeLightingFields()];
  const common = [cameraBehavior, choice(renderingTypeField)];
  if (layer.getRenderingType() === '2d') return common;
  return [
    ...common,
    { name: '3D settings', nonFieldType: 'sectionTitle', title: t('3D settings') },
    choice(cameraTypeField),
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
