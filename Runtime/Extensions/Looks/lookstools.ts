import { evtTools, type Layer, makeEffectData, type RuntimeScene, reportError } from '@runtime/engine';
import { type Look, looks } from './internal/looks';

const prefix = 'Look: ';
const gradeName = `${prefix}color grade`;

function clear({ effects }: Layer): void {
  for (const { name } of [...effects.effects]) if (name.startsWith(prefix)) effects.remove(name);
}

const add = (
  layer: Layer,
  name: string,
  type: string,
  parameters: Record<string, number | string | boolean>,
) => layer.effects.add(makeEffectData(prefix + name, type, parameters));

function addColors(layer: Layer, lookName: string, { grade, bloom, aberration }: Look): void {
  clear(layer);
  // The name stays with the effects, so that it is saved and cleared with them.
  add(layer, 'color grade', 'Looks::ColorGrade', { ...grade, lookName });
  if (bloom) add(layer, 'bloom', 'Effects::AdvancedBloom', { ...bloom, brightness: 1, blur: 6, quality: 3 });
  if (aberration) add(layer, 'aberration', 'Effects::RGBSplit', { redX: -aberration, blueX: aberration });
}

function addFinish(layer: Layer, { vignette, grain }: Look): void {
  add(layer, 'vignette', 'Looks::Vignette', vignette);
  if (grain) add(layer, 'grain', 'Effects::Noise', { noise: grain, coversTransparent: true });
}

/** The layers are given from the back to the front. */
function apply(layers: readonly Layer[], lookName: string): void {
  const look = Object.hasOwn(looks, lookName) ? looks[lookName] : undefined;
  if (!look) {
    reportError(`There is no look "${lookName}". Choose one of: ${Object.keys(looks).join(', ')}.`);
    return;
  }
  for (const layer of layers) addColors(layer, lookName, look);
  const top = layers.findLast((layer) => layer.isVisible());
  if (top) addFinish(top, look);
}

evtTools['looks'] = {
  applyLook: (scene: RuntimeScene, layer: string, lookName: string): void =>
    apply([scene.getLayer(layer)], lookName),
  applyLookToScene(scene: RuntimeScene, lookName: string, skippedLayers: string): void {
    const skipped = skippedLayers
      .split(',')
      .map((name) => name.trim())
      .filter(Boolean);
    apply(
      scene.getLayers().filter((layer) => !skipped.includes(layer.name) && !layer.isLightingLayer()),
      lookName,
    );
  },
  removeLook: (scene: RuntimeScene, layer: string): void => clear(scene.getLayer(layer)),
  getLook: (scene: RuntimeScene, layer: string): string =>
    scene.getLayer(layer).effects.find(gradeName)?.texts['lookName'] ?? '',
};
