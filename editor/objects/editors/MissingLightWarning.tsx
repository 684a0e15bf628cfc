/*
 * Warns that an object will appear black when its material reacts to light and no layer of the
 * scene has a light effect. The material is checked first, so a 'Basic' one skips the search
 * through the layers.
 */
import type { Layout } from '@core/library';
import { t } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import type { ObjectEditorProps } from './ObjectEditorProps';

/**
 * Compared with the effect types as exact strings, so a new kind of light has to be added here to
 * count.
 */
const lightTypes = ['Scene3D::AmbientLight', 'Scene3D::DirectionalLight', 'Scene3D::HemisphereLight'];

/** True without a scene: nothing tells where the object will be shown. */
function hasLightEffectInScene(layout: Layout | null): boolean {
  if (!layout) return true;
  for (let layerIndex = 0; layerIndex < layout.getLayersCount(); layerIndex++) {
    const layer = layout.getLayerAt(layerIndex);
    // Lights on a purely 2D layer do not count; layers with any other rendering type are searched.
    if (layer.getRenderingType() === '2d') continue;
    const effects = layer.getEffects();
    for (let index = 0; index < effects.getEffectsCount(); index++) {
      // One match on any of those layers settles the question for the whole scene.
      if (lightTypes.includes(effects.getEffectAt(index).getEffectType())) return true;
    }
  }
  return false;
}

export function MissingLightWarning({
  objectConfiguration,
  layout,
}: Pick<ObjectEditorProps, 'objectConfiguration' | 'layout'>) {
  const material = objectConfiguration.getProperties().get('materialType').getValue();
  if (material === 'Basic' || hasLightEffectInScene(layout)) return null;
  return (
    <NoticeMessage kind="error">
      {t(
        'Make sure to set up a light in the effects of the layer or choose "No lighting effect" - otherwise the object will appear black.',
      )}
    </NoticeMessage>
  );
}
