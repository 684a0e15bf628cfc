import type { EffectData } from '@core/tables/savedFormat';
import { evtTools, type Layer, makeEffectData, type RuntimeScene, reportError } from '@runtime/engine';
import { type Look, looks } from './internal/looks';

const prefix = 'Look: ';
const gradeName = `${prefix}color grade`;

const make = (
  name: string,
  type: string,
  parameters: Record<string, number | string | boolean>,
): EffectData => makeEffectData(prefix + name, type, parameters);

function makeColors(lookName: string, { grade, bloom, aberration }: Look): EffectData[] {
  // The name stays with the effects, so that it is saved and cleared with them.
  const made = [make('color grade', 'Looks::ColorGrade', { ...grade, lookName })];
  if (bloom)
    made.push(make('bloom', 'Effects::AdvancedBloom', { ...bloom, brightness: 1, blur: 6, quality: 3 }));
  if (aberration)
    made.push(make('aberration', 'Effects::RGBSplit', { redX: -aberration, blueX: aberration }));
  return made;
}
function makeFinish({ vignette, grain }: Look): EffectData[] {
  const made = [make('vignette', 'Looks::Vignette', vignette)];
  if (grain) made.push(make('grain', 'Effects::Noise', { noise: grain, coversTransparent: true }));
  return made;
}

/** The layers are given from the back to the front. */
function apply(layers: readonly Layer[], lookName: string): void {
  const look = Object.hasOwn(looks, lookName) ? looks[lookName] : undefined;
  if (!look) {
    reportError(`There is no look "${lookName}". Choose one of: ${Object.keys(looks).join(', ')}.`);
    return;
  }
  const top = layers.findLast((layer) => layer.isVisible());
  for (const layer of layers)
    layer.effects.replaceGroup(prefix, [
      ...makeColors(lookName, look),
      ...(layer === top ? makeFinish(look) : []),
    ]);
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
  removeLook: (scene: RuntimeScene, layer: string): void =>
    scene.getLayer(layer).effects.replaceGroup(prefix, []),
  getLook: (scene: RuntimeScene, layer: string): string =>
    scene.getLayer(layer).effects.find(gradeName)?.texts['lookName'] ?? '',
};
