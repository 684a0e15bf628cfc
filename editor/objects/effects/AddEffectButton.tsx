/*
 * Offers a menu of the layers that can take one effect of the store, and installs the effect into
 * the layer chosen. The layers are filtered by rendering type before anything is shown. The
 * install hook then supplies the loaded asset and the effect name, and the change of the layer's
 * effects runs through the project's `edit`. The host hears of it once the install reports
 * success.
 */
import type { Layer, LayersContainer } from '@core/library';
import type { EditPlace } from '@editor/project/edits/EditTarget';
import { edit } from '@editor/project/edits/edit';
import { getLayerChoices } from '@editor/project/layerChoices';
import type { AssetShortHeader } from '@editor/services/asset';
import { doesEffectAssetSupportTarget } from '@editor/stores/assets/assetKinds';
import { addEffectAssetToContainer } from '@editor/stores/install/addAssetToProject';
import { useInstallEffectAsset } from '@editor/stores/install/useInstallEffectAsset';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { enumerateEffectsMetadata, findEffectMetadataByType, worksInDimension } from './effectsCatalogue';

interface AddEffectButtonProps {
  place: EditPlace;
  asset: AssetShortHeader;
  layers: LayersContainer;
  /**
   * Not called when the install ends without an added effect.
   */
  onAdded(): void;
}

/** Adds an effect of the store to a layer. Nothing is shown when no layer can have it. */
export function AddEffectButton({ place, asset, layers, onAdded }: AddEffectButtonProps) {
  const { install, isInstalling } = useInstallEffectAsset();
  const { project } = place;
  // Undefined when no extension of the platform declares the type. `worksInDimension` then accepts
  // every layer, so such an effect is offered for all of them.
  const metadata = findEffectMetadataByType(enumerateEffectsMetadata(project), asset.objectType);
  // An effect marked as working only in 3D is left out for a layer whose rendering type is "2d",
  // but is offered for a "3d" layer and for one that renders both.
  const choices = getLayerChoices(layers).filter(({ value }) =>
    worksInDimension(metadata, layers.getLayer(value).getRenderingType()),
  );
  if (choices.length === 0 || !doesEffectAssetSupportTarget(asset, 'layer')) return null;

  async function addTo(layer: Layer): Promise<void> {
    const effectsContainer = layer.getEffects();
    const isAdded = await install({
      project,
      asset,
      effectsContainer,
      add: (loaded, effectName) =>
        void addEffectAssetToContainer(
          {
            project,
            effectsContainer,
            effectName,
            // The layer is the target of the edit, and the edit is flagged as using a new type,
            // since the effect may be the first of its type in the project.
            editEffects: (change) => edit({ kind: 'layers', place, layer, isNewTypeUsed: true }, change),
          },
          loaded,
        ),
    });
    if (isAdded) onAdded();
  }

  return (
    <ElementWithContextMenu
      buildMenuTemplate={() =>
        choices.map(({ value, label }) => ({ label, click: () => void addTo(layers.getLayer(value)) }))
      }
      element={
        <RaisedButton
          id="add-asset-button"
          primary
          label={isInstalling ? t('Adding...') : t('Add to a layer')}
          disabled={isInstalling}
          onClick={() => {}}
        />
      }
    />
  );
}
