import { readColor } from '../colors';
import { toScene } from '../objects/sceneCoordinates';
import type { InstanceContainer } from '../scene/InstanceContainer';
import type { Layer } from '../scene/Layer';
import type { RuntimeScene } from '../scene/RuntimeScene';
import type { ObjectLists } from './lists';

export const getCameraX = (scene: RuntimeScene, layer: string): number => scene.getLayer(layer).getCameraX();
export const setCameraX = (scene: RuntimeScene, x: number, layer: string): void =>
  scene.getLayer(layer).setCameraX(x);
export const getCameraY = (scene: RuntimeScene, layer: string): number => scene.getLayer(layer).getCameraY();
export const setCameraY = (scene: RuntimeScene, y: number, layer: string): void =>
  scene.getLayer(layer).setCameraY(y);
export const getCameraRotation = (scene: RuntimeScene, layer: string): number =>
  scene.getLayer(layer).getCameraRotation();
export const setCameraRotation = (scene: RuntimeScene, rotation: number, layer: string): void =>
  scene.getLayer(layer).setCameraRotation(rotation);
export const getCameraZoom = (scene: RuntimeScene, layer: string): number =>
  scene.getLayer(layer).getCameraZoom();
export const setCameraZoom = (scene: RuntimeScene, zoom: number, layer: string): void =>
  scene.getLayer(layer).setCameraZoom(zoom);
export const getCameraWidth = (scene: RuntimeScene, layer: string): number =>
  scene.getLayer(layer).getCameraWidth();
export const getCameraHeight = (scene: RuntimeScene, layer: string): number =>
  scene.getLayer(layer).getCameraHeight();

export const getBorderLeft = (scene: RuntimeScene, layer: string): number =>
  getCameraX(scene, layer) - getCameraWidth(scene, layer) / 2;
export const getBorderTop = (scene: RuntimeScene, layer: string): number =>
  getCameraY(scene, layer) - getCameraHeight(scene, layer) / 2;
export const getBorderRight = (scene: RuntimeScene, layer: string): number =>
  getCameraX(scene, layer) + getCameraWidth(scene, layer) / 2;
export const getBorderBottom = (scene: RuntimeScene, layer: string): number =>
  getCameraY(scene, layer) + getCameraHeight(scene, layer) / 2;

/** On the first of the picked objects. */
export function centerOnObject(scene: RuntimeScene, lists: ObjectLists, layerName: string): void {
  const object = [...lists.values()].find((list) => list.length > 0)?.[0];
  if (!object) return;
  const layer = scene.getLayer(layerName);
  const { x, y } = toScene(object, object.getCenterXInScene(), object.getCenterYInScene());
  layer.setCameraX(x);
  layer.setCameraY(y);
}

/** Where the view is larger than the area, the area is in its middle. */
export function clampInside(
  scene: RuntimeScene,
  left: number,
  top: number,
  right: number,
  bottom: number,
  layerName: string,
): void {
  const clamp = (at: number, least: number, most: number) =>
    least > most ? (least + most) / 2 : Math.min(most, Math.max(least, at));
  const layer = scene.getLayer(layerName);
  const halfWidth = layer.getCameraWidth() / 2;
  const halfHeight = layer.getCameraHeight() / 2;
  layer.setCameraX(clamp(layer.getCameraX(), left + halfWidth, right - halfWidth));
  layer.setCameraY(clamp(layer.getCameraY(), top + halfHeight, bottom - halfHeight));
  // Smooth cameras move after the events.
  layer.keptInside = [left, top, right, bottom];
  scene.runAtEndOfStep(() => {
    layer.keptInside = null;
  });
}

// --- Layers

/** Custom objects have layers of their own. They can also be told of one of the scene. */
const findLayer = (container: InstanceContainer, name: string): Layer =>
  (container.hasLayer(name) ? container : container.getScene()).getLayer(name);

export const getLayerTimeScale = (container: InstanceContainer, layer: string): number =>
  findLayer(container, layer).getTimeScale();
export const setLayerTimeScale = (container: InstanceContainer, layer: string, scale: number): void =>
  findLayer(container, layer).setTimeScale(scale);
export const isLayerVisible = (container: InstanceContainer, layer: string): boolean =>
  (container.hasLayer(layer) || container.getScene().hasLayer(layer)) &&
  findLayer(container, layer).isVisible();
export const showLayer = (container: InstanceContainer, layer: string): void =>
  findLayer(container, layer).show(true);
export const hideLayer = (container: InstanceContainer, layer: string): void =>
  findLayer(container, layer).show(false);
export function setAmbientLightColor(container: InstanceContainer, layer: string, color: string): void {
  findLayer(container, layer).ambientColor = readColor(color);
}

export const isLayerEffectEnabled = (container: InstanceContainer, layer: string, effect: string): boolean =>
  findLayer(container, layer).effects.isEnabled(effect);
export const enableLayerEffect = (
  container: InstanceContainer,
  layer: string,
  effect: string,
  isEnabled: boolean,
): void => findLayer(container, layer).effects.setEnabled(effect, isEnabled);
export const setLayerEffectDoubleParameter = (
  container: InstanceContainer,
  layer: string,
  effect: string,
  parameter: string,
  value: number,
): void => findLayer(container, layer).effects.setNumber(effect, parameter, value);
export const setLayerEffectStringParameter = (
  container: InstanceContainer,
  layer: string,
  effect: string,
  parameter: string,
  value: string,
): void => findLayer(container, layer).effects.setText(effect, parameter, value);
export const setLayerEffectBooleanParameter = (
  container: InstanceContainer,
  layer: string,
  effect: string,
  parameter: string,
  value: boolean,
): void => findLayer(container, layer).effects.setBoolean(effect, parameter, value);
