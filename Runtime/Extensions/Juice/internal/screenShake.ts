/*
 * Shakes the camera of a layer without touching its position. shakeCamera adds trauma to the one
 * shake that a layer can have, and stepShakes, called with the elapsed seconds, lets it decay and
 * writes the resulting offset and angle to the layer. Once the trauma is used up, the shake is
 * removed and the layer is put back to zero.
 */
import { clamp, type Layer, perScene, type RuntimeScene, smoothNoise } from '@runtime/engine';

interface Shake {
  /**
   * From 0 to 1. The wobble follows its square, so half the trauma shakes a quarter as far.
   */
  trauma: number;
  /** Trauma per second. */
  decay: number;
  maxOffset: number;
  frequency: number;
  maxAngle: number;
  phase: number;
}

const getShakes = perScene(() => new Map<Layer, Shake>());

export function shakeCamera(
  scene: RuntimeScene,
  layerName: string,
  intensity: number,
  duration: number,
  maxOffset: number,
  frequency: number,
  maxAngle: number,
): void {
  // Negated so that NaN is turned away as well.
  if (!(intensity > 0 && duration > 0)) return;
  const layer = scene.getLayer(layerName);
  const running = getShakes(scene).get(layer);
  // Shakes add up, but not beyond 1: 0.3 and 0.3 give 0.6, 0.7 and 0.7 give 1.
  const trauma = clamp((running?.trauma ?? 0) + intensity, 0, 1);
  // A short shake doesn't cut a longer one off.
  const decay = trauma / Math.max(duration, running ? running.trauma / running.decay : 0);
  // Going on from the running phase avoids a jump in the noise. The frame number makes later
  // shakes differ.
  const phase = running?.phase ?? scene.getFrameNumber();
  getShakes(scene).set(layer, { trauma, decay, maxOffset, frequency, maxAngle, phase });
}

export function stopShake(scene: RuntimeScene, layerName: string): void {
  const layer = scene.getLayer(layerName);
  getShakes(scene).delete(layer);
  layer.shake = { x: 0, y: 0, angle: 0 };
}

export const trauma = (scene: RuntimeScene, layer: string): number =>
  getShakes(scene).get(scene.getLayer(layer))?.trauma ?? 0;
export const isShaking = (scene: RuntimeScene, layer: string): boolean => trauma(scene, layer) > 0;

export function stepShakes(scene: RuntimeScene, seconds: number): void {
  for (const [layer, shake] of getShakes(scene)) {
    shake.trauma -= shake.decay * seconds;
    shake.phase += shake.frequency * seconds * 2;
    const wobble = (axis: number) => shake.trauma ** 2 * smoothNoise(shake.phase, axis);
    layer.shake = {
      x: shake.maxOffset * wobble(0),
      y: shake.maxOffset * wobble(1),
      angle: shake.maxAngle * wobble(2),
    };
    // Has to come after the write above: the square of a trauma just below 0 is positive again,
    // and would leave the layer off its place.
    if (shake.trauma <= 0) stopShake(scene, layer.name);
  }
}
