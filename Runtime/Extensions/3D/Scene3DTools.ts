import { type RuntimeObject, type RuntimeScene, toDegrees, toRadians, toScene } from '@runtime/engine';
import { Euler, Matrix4, Vector3, type Vector3Like } from 'three';
import { is3D } from '../internal/objectKinds';
import { getCenter } from '../internal/space';
import type { CustomRuntimeObject3D } from './CustomRuntimeObject3D';

/* The cameras of layers in 3D. There is one camera a layer: the numbers of cameras that events give are ignored. */

const getCameraZ = (scene: RuntimeScene, layer: string): number => scene.getLayer(layer).getCameraZ();
const setCameraZ = (scene: RuntimeScene, z: number, layer: string): void =>
  scene.getLayer(layer).setCameraZ(z);
const getCameraRotationX = (scene: RuntimeScene, layer: string): number =>
  scene.getLayer(layer).camera3D.rotationX;
function setCameraRotationX(scene: RuntimeScene, angle: number, layer: string): void {
  scene.getLayer(layer).camera3D.rotationX = angle;
}
const getCameraRotationY = (scene: RuntimeScene, layer: string): number =>
  scene.getLayer(layer).camera3D.rotationY;
function setCameraRotationY(scene: RuntimeScene, angle: number, layer: string): void {
  scene.getLayer(layer).camera3D.rotationY = angle;
}

const getNearPlane = (scene: RuntimeScene, layer: string): number => scene.getLayer(layer).camera3D.nearPlane;
function setNearPlane(scene: RuntimeScene, distance: number, layer: string): void {
  scene.getLayer(layer).camera3D.nearPlane = Math.max(0.0001, distance);
}
const getFarPlane = (scene: RuntimeScene, layer: string): number => scene.getLayer(layer).camera3D.farPlane;
function setFarPlane(scene: RuntimeScene, distance: number, layer: string): void {
  scene.getLayer(layer).camera3D.farPlane = Math.max(0.0001, distance);
}
const getFov = (scene: RuntimeScene, layer: string): number => scene.getLayer(layer).camera3D.fieldOfView;
function setFov(scene: RuntimeScene, angle: number, layer: string): void {
  scene.getLayer(layer).camera3D.fieldOfView = Math.min(179, Math.max(1, angle));
}

// --- Directions, in the coordinates of the scene: Y goes down

function getDirection(scene: RuntimeScene, layerName: string, unturned: Vector3): Vector3 {
  const layer = scene.getLayer(layerName);
  const { rotationX, rotationY } = layer.camera3D;
  const rotation = new Euler(
    toRadians(rotationX),
    toRadians(rotationY),
    -toRadians(layer.getCameraRotation()),
    'ZYX',
  );
  const direction = unturned.clone().applyEuler(rotation);
  return direction.setY(-direction.y);
}
const forward = new Vector3(0, 0, -1);
const up = new Vector3(0, 1, 0);
const right = new Vector3(1, 0, 0);
const makeGetter = (unturned: Vector3, axis: 'x' | 'y' | 'z') => (scene: RuntimeScene, layer: string) =>
  getDirection(scene, layer, unturned)[axis];

/** Stands upright on a ground that is seen from above, or from the side when it is on Y. */
function turnCameraTowardPosition(
  scene: RuntimeScene,
  x: number,
  y: number,
  z: number,
  layerName: string,
  _cameraNumber = 0,
  standsOnY = false,
): void {
  const layer = scene.getLayer(layerName);
  const eye = new Vector3(layer.getCameraX(), -layer.getCameraY(), layer.getCameraZ());
  const top = standsOnY ? new Vector3(0, 1, 0) : new Vector3(0, 0, 1);
  const rotation = new Matrix4().lookAt(eye, new Vector3(x, -y, z), top);
  const angles = new Euler().setFromRotationMatrix(rotation, 'ZYX');
  layer.camera3D.rotationX = toDegrees(angles.x);
  layer.camera3D.rotationY = toDegrees(angles.y);
  layer.setCameraRotation(-toDegrees(angles.z));
}
/** In the scene, also that of a part of a custom object. 2D objects are on the ground. */
function findCenter(object: RuntimeObject): Vector3Like {
  if (!is3D(object))
    return { ...toScene(object, object.getCenterXInScene(), object.getCenterYInScene()), z: 0 };
  let center = getCenter(object);
  for (let parent = object.getParent(); parent; parent = parent.getParent())
    if (is3D(parent)) center = (parent as CustomRuntimeObject3D).toOutside3D(center);
  return center;
}
function turnCameraTowardObject(
  scene: RuntimeScene,
  object: RuntimeObject | null,
  layer: string,
  cameraNumber = 0,
  standsOnY = false,
): void {
  if (!object) return;
  const { x, y, z } = findCenter(object);
  turnCameraTowardPosition(scene, x, y, z, layer, cameraNumber, standsOnY);
}

export const scene3d = {
  camera: {
    getCameraZ,
    setCameraZ,
    getCameraRotationX,
    setCameraRotationX,
    getCameraRotationY,
    setCameraRotationY,
    getCameraForwardX: makeGetter(forward, 'x'),
    getCameraForwardY: makeGetter(forward, 'y'),
    getCameraForwardZ: makeGetter(forward, 'z'),
    getCameraUpX: makeGetter(up, 'x'),
    getCameraUpY: makeGetter(up, 'y'),
    getCameraUpZ: makeGetter(up, 'z'),
    getCameraRightX: makeGetter(right, 'x'),
    getCameraRightY: makeGetter(right, 'y'),
    getCameraRightZ: makeGetter(right, 'z'),
    turnCameraTowardObject,
    turnCameraTowardPosition,
    getNearPlane,
    setNearPlane,
    getFarPlane,
    setFarPlane,
    getFov,
    setFov,
  },
};
