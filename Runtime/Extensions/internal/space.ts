import { type Point, type RuntimeObject, type RuntimeScene, toDegrees, toRadians } from '@runtime/engine';
import { Euler, Quaternion, Ray, Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import type { FirstPersonController } from '../FirstPerson/firstpersonbehavior';
import type { Physics3DRuntimeBehavior } from '../Physics3DBehavior/Physics3DRuntimeBehavior';

export const zero: Vector3Like = { x: 0, y: 0, z: 0 };
export const forward: Vector3Like = { x: 1, y: 0, z: 0 };
export const right: Vector3Like = { x: 0, y: 1, z: 0 };
export const up: Vector3Like = { x: 0, y: 0, z: 1 };

export const rotate = (vector: Vector3Like, rotation: Quaternion): Vector3 =>
  new Vector3().copy(vector).applyQuaternion(rotation);

/** One value that isn't finite would spread to every body that it touches. */
export const isFiniteVector = ({ x, y, z }: Vector3Like): boolean => Number.isFinite(x + y + z);

export const getCenter = (object: RuntimeObject3D): Vector3 =>
  new Vector3(object.getCenterXInScene(), object.getCenterYInScene(), object.getCenterZInScene());
export const getRotation = (object: RuntimeObject3D): Quaternion =>
  new Quaternion().setFromEuler(
    new Euler(
      toRadians(object.getRotationX()),
      toRadians(object.getRotationY()),
      toRadians(object.angle),
      'ZYX',
    ),
  );
export const getSize = (object: RuntimeObject3D): Vector3 =>
  new Vector3(object.getWidth(), object.getHeight(), object.getDepth());

/** Saved games hold plain records, not the classes of the 3D library. */
export const toPlain = ({ x, y, z }: Vector3Like): Vector3Like => ({ x, y, z });
export const toVector = (point: Vector3Like): Vector3 => new Vector3().copy(point);
export const getWay = (from: Vector3Like, to: Vector3Like): Vector3 => new Vector3().subVectors(to, from);
export const getYaw = ({ x, y }: Vector3Like): number => toDegrees(Math.atan2(y, x));
export const getPitch = ({ x, y, z }: Vector3Like): number => toDegrees(Math.atan2(z, Math.hypot(x, y)));

/** In degrees. A positive pitch raises the nose. */
export const makeTurn = (yaw: number, pitch = 0, roll = 0): Quaternion =>
  new Quaternion().setFromEuler(new Euler(toRadians(roll), -toRadians(pitch), toRadians(yaw), 'ZYX'));
export const turnAlong = (way: Vector3Like): Quaternion => makeTurn(getYaw(way), getPitch(way));

/** A random direction within a cone around another one. */
export function scatter(direction: Vector3Like, degrees: number): Vector3 {
  const away = toRadians(Math.min(180, Math.max(0, degrees))) * Math.sqrt(Math.random());
  const around = 2 * Math.PI * Math.random();
  return new Vector3(
    Math.cos(away),
    Math.sin(away) * Math.cos(around),
    Math.sin(away) * Math.sin(around),
  ).applyQuaternion(turnAlong(direction));
}

export function setPose(object: RuntimeObject3D, center: Vector3Like, rotation: Quaternion): void {
  const { x, y, z } = new Euler().setFromQuaternion(rotation, 'ZYX');
  object.setCenterPositionInScene(center.x, center.y);
  object.setCenterZInScene(center.z);
  object.setRotationX(toDegrees(x));
  object.setRotationY(toDegrees(y));
  object.setAngle(toDegrees(z));
}

/** Where a layer's camera is, and the rotation from X forward and Z up to its view. */
export function getCameraPose(
  scene: RuntimeScene,
  layerName: string,
): { eye: Vector3; rotation: Quaternion } {
  const layer = scene.getLayer(layerName);
  const { rotationX, rotationY } = layer.camera3D;
  // The angles of a camera have Y going up, and at rest it looks down.
  const rotation = new Quaternion()
    .setFromEuler(
      new Euler(-toRadians(rotationX), toRadians(rotationY), toRadians(layer.getCameraRotation()), 'ZYX'),
    )
    .multiply(makeTurn(-90, -90));
  return { eye: new Vector3(layer.getCameraX(), layer.getCameraY(), layer.getCameraZ()), rotation };
}

/** From the camera of a layer through a point of the screen. */
export function getRayThrough(scene: RuntimeScene, layerName: string, { x, y }: Point): Ray {
  const { eye, rotation } = getCameraPose(scene, layerName);
  const layer = scene.getLayer(layerName);
  const [width, height] = [scene.game.getResolutionWidth(), scene.game.getResolutionHeight()];
  const beside = { x: 0, y: x - width / 2, z: height / 2 - y };
  if (layer.data.cameraType === 'orthographic')
    return new Ray(
      eye.add(rotate(beside, rotation).divideScalar(layer.getCameraZoom())),
      rotate(forward, rotation),
    );
  return new Ray(eye, rotate({ ...beside, x: layer.getHeightOfFullSize() }, rotation).normalize());
}

/** How loud a sound there is for the camera: half as loud at 15 meters. */
export const getLoudness = (scene: RuntimeScene, layer: string, position: Vector3Like): number =>
  1 / (1 + (getCameraPose(scene, layer).eye.distanceTo(position) / 1500) ** 2);

export function getPlayer(object: RuntimeObject): FirstPersonController | null {
  const player = object.findBehavior<FirstPersonController>('FirstPerson::FirstPersonController');
  return player?.activated() ? player : null;
}
export const findPhysics = (object: RuntimeObject): Physics3DRuntimeBehavior | null =>
  object.findBehavior('Physics3D::Physics3DBehavior');
export function getDynamicBody(object: RuntimeObject): Physics3DRuntimeBehavior | null {
  const physics = findPhysics(object);
  return physics?.activated() && physics.isDynamic() ? physics : null;
}

/** Adds to the velocity of a player or a physics object, in pixels per second. Returns false for other objects. */
export function pushObject(object: RuntimeObject, { x, y, z }: Vector3Like): boolean {
  const player = getPlayer(object);
  const body = player ? null : getDynamicBody(object);
  player?.push(x, y, z);
  body?.setLinearVelocityX(body.getLinearVelocityX() + x);
  body?.setLinearVelocityY(body.getLinearVelocityY() + y);
  body?.setLinearVelocityZ(body.getLinearVelocityZ() + z);
  return !!(player ?? body);
}

/** How many times longer than high and wide they are. */
const longShape = 1.5;

/**
 * Where a body of some size falls that is hit that way. Long ones, such as dogs and cars, fall on their side: on their front or back,
 * they would stand on end.
 */
export function getFallWay(way: Vector3Like, rotation: Quaternion, { x, y, z }: Vector3Like): Vector3 {
  const isLong = Math.max(x, y) > longShape * Math.max(z, Math.min(x, y));
  if (!isLong) return toVector(way);
  const side = rotate(x < y ? forward : right, rotation)
    .setZ(0)
    .normalize();
  return side.dot(way) < 0 ? side.negate() : side;
}
