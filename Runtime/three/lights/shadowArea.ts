import { Matrix4, type OrthographicCamera, type PerspectiveCamera, Vector3 } from 'three';
import { toRadians } from '../../engine';

export interface ShadowArea {
  center: Vector3;
  radius: number;
}

/** The bounding sphere of a camera's frustum up to a distance, in the coordinates of the 3D renderer. */
export function getSeenArea(
  camera: PerspectiveCamera | OrthographicCamera,
  shadowDistance: number,
): ShadowArea {
  const { near } = camera;
  const far = Math.max(near, Math.min(camera.far, shadowDistance));
  const forward = new Vector3(0, 0, -1).applyQuaternion(camera.quaternion);
  const at = (distance: number) => forward.clone().multiplyScalar(distance).add(camera.position);
  if ('isOrthographicCamera' in camera) {
    const { right, top } = camera as OrthographicCamera;
    return { center: at((near + far) / 2), radius: Math.hypot(right, top, (far - near) / 2) };
  }
  const { fov, aspect } = camera as PerspectiveCamera;
  // The slope of the frustum's corners.
  const spread = Math.tan(toRadians(fov / 2)) * Math.hypot(1, aspect);
  const middle = Math.min(far, ((near + far) * (1 + spread ** 2)) / 2);
  return { center: at(middle), radius: Math.hypot(far - middle, far * spread) };
}

/**
 * Moves the center by less than a texel of the shadow map, so that the map always is on the same grid: the edges of
 * shadows don't crawl while the camera moves.
 */
export function alignToTexels(center: Vector3, sun: Vector3, texelSize: number): Vector3 {
  const up = Math.abs(sun.y) > 0.99 ? new Vector3(0, 0, 1) : new Vector3(0, 1, 0);
  const toLight = new Matrix4().lookAt(sun, new Vector3(), up).transpose();
  const aligned = center.clone().applyMatrix4(toLight);
  aligned.x = Math.round(aligned.x / texelSize) * texelSize;
  aligned.y = Math.round(aligned.y / texelSize) * texelSize;
  return aligned.applyMatrix4(toLight.transpose());
}
