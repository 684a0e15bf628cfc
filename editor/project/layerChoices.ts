import type { LayersContainer } from '@core/library';
import { mapFor } from './mapFor';

export interface LayerChoice {
  value: string;
  label: string;
  /** When false, the label is to be translated. */
  labelIsUserDefined: boolean;
}

export const getLayerChoices = (layers: LayersContainer): LayerChoice[] =>
  mapFor(0, layers.getLayersCount(), (index) => {
    const name = layers.getLayerAt(index).getName();
    return { value: name, label: name || 'Base layer', labelIsUserDefined: name !== '' };
  });
