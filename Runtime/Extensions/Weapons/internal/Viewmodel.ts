/*
 * Poses the weapon's objects in front of the camera for each frame. `show` first updates the
 * smoothed motion (lag behind the view, stride, kick), then blends a hip position with an aimed
 * one, and finally moves each part from where it was built into the hand by changing its look. The
 * same transform gives the muzzle and breech in the scene. Boxes are measured where the objects
 * were built, with X as the weapon's forward axis and Z as up.
 */
import { clamp, getAngleDifference, lerp, type RuntimeScene } from '@runtime/engine';
import { Box3, Matrix4, type Quaternion, Vector3 } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { findNamedObjects } from '../../internal/findNamedObjects';
import { is3D } from '../../internal/objectKinds';
import {
  forward,
  getCameraPose,
  getCenter,
  getPitch,
  getRotation,
  getYaw,
  makeTurn,
  rotate,
} from '../../internal/space';
import { combat } from '../A_weaponstools';
import type { WeaponProperties } from './weaponProperties';

/** What the hands do, each from 0 to 1. */
export interface Handling {
  aim: number;
  lowered: number;
  reload: number;
  /** 1 at walking speed. */
  pace: number;
}

const getBounds = (part: RuntimeObject3D): Box3 =>
  part
    .getLocalBox()
    .applyMatrix4(new Matrix4().makeRotationFromQuaternion(getRotation(part)).setPosition(getCenter(part)));

/** The names of its objects and groups, separated by commas. */
export const listViewmodelNames = (properties: WeaponProperties): string => {
  const { viewmodelObjects, magazinePart, muzzlePart, sightPart } = properties;
  return [viewmodelObjects, magazinePart, muzzlePart, sightPart].join();
};
/**
 * The set keeps an object once, even if it is in a group and also named as the magazine or sight.
 */
export const findViewmodelParts = (scene: RuntimeScene, names: string): RuntimeObject3D[] =>
  [...new Set(findNamedObjects(scene, names).flat())].filter(is3D);

/** The weapon in hand. Its objects stay where they were built: only their picture follows the camera. */
export class Viewmodel {
  private kick = 0;
  private stride = 0;
  private pace = 0;
  private lag = { yaw: 0, pitch: 0 };
  private lastView: { yaw: number; pitch: number } | null = null;

  /**
   * Shots add up to at most 1.6, and `follow` lets the kick die away within a fraction of a
   * second.
   */
  onShot(): void {
    this.kick = Math.min(1.6, this.kick + 1);
  }

  /** Returns where the muzzle is and where shells leave, in the scene. */
  show(scene: RuntimeScene, properties: WeaponProperties, handling: Handling, seconds: number) {
    const camera = getCameraPose(scene, properties.layer);
    // Has to come before `getHold`, which reads the lag, pace, stride and kick updated here.
    this.follow(camera.rotation, handling.pace, seconds);
    const parts = findViewmodelParts(scene, listViewmodelNames(properties));
    const boundsOf = (name: string) => parts.filter((part) => part.name === name.trim()).map(getBounds)[0];
    const all = parts.map(getBounds);
    const whole = all.reduce((sum, bounds) => sum.union(bounds), new Box3());
    const middle = whole.getCenter(new Vector3());
    const scale = properties.viewmodelScale;

    const sight = boundsOf(properties.sightPart);
    // Measured from its top, so that a tall weapon doesn't cover the crosshair.
    const top = (whole.getSize(new Vector3()).z / 2) * scale;
    // The top of the weapon ends up `aimHeight` below the eye: with a height of 20, a scale of 0.5
    // and an `aimHeight` of 2, the middle is at -7.
    const aimed = new Vector3(properties.viewmodelForward, 0, -properties.aimHeight - top);
    // Puts the top of the sight exactly in line with the eye. If it is 4 above the middle at a
    // scale of 0.5, the weapon goes down by 2.
    if (sight)
      aimed.set(
        aimed.x,
        (middle.y - (sight.min.y + sight.max.y) / 2) * scale,
        (middle.z - sight.max.z) * scale,
      );
    const { offset, turn } = this.getHold(properties, handling, aimed);
    const rotation = camera.rotation.clone().multiply(turn);
    const grip = offset.applyQuaternion(camera.rotation).add(camera.eye);
    // Scales and turns a point about the middle of the weapon, which lands on the grip. It changes
    // the vector it is given.
    const toScene = (point: Vector3) =>
      point.sub(middle).multiplyScalar(scale).applyQuaternion(rotation).add(grip);

    for (const part of parts) {
      const center = getCenter(part);
      // The magazine drops and returns during the first three quarters of a reload: 40 down at
      // 0.375, back in place at 0.75.
      if (part.name === properties.magazinePart.trim())
        center.z -= 40 * Math.sin(Math.PI * Math.min(1, handling.reload / 0.75)) ** 2;
      const inHand = {
        center: toScene(center),
        rotation: rotation.clone().multiply(getRotation(part)),
        scale,
      };
      combat.changeLook(part, { inHand, isHidden: false });
    }

    // Without a muzzle part, the part that reaches farthest forward serves as the barrel. Sorting
    // reorders `all`, which is no longer needed by then.
    const barrel = boundsOf(properties.muzzlePart) ?? all.sort((a, b) => b.max.x - a.max.x)[0];
    const muzzle = barrel ? barrel.getCenter(new Vector3()).setX(barrel.max.x) : new Vector3(20, 0, 0);
    muzzle.add({
      x: properties.muzzleOffsetForward,
      y: properties.muzzleOffsetRight,
      z: properties.muzzleOffsetUp,
    });
    return { muzzle: toScene(muzzle), breech: grip, rotation };
  }

  private follow(camera: Quaternion, pace: number, seconds: number): void {
    const looking = rotate(forward, camera);
    const view = { yaw: getYaw(looking), pitch: getPitch(looking) };
    // On the first frame the view is compared with itself, so the weapon doesn't swing in.
    const last = this.lastView ?? view;
    const kept = Math.exp(-10 * seconds);
    // The weapon trails the view: looking up by 10 degrees at once takes 1.5 off the pitch lag,
    // which then decays. The limit of 6 holds it in view after a sudden turn.
    this.lag = {
      yaw: clamp(this.lag.yaw * kept - 0.15 * getAngleDifference(last.yaw, view.yaw), -6, 6),
      pitch: clamp(this.lag.pitch * kept - 0.15 * (view.pitch - last.pitch), -6, 6),
    };
    this.lastView = view;
    this.pace = lerp(pace, this.pace, kept);
    // Summed up over time, so a change of pace alters the speed of the bob without a jump in its
    // phase.
    this.stride += 11 * this.pace * seconds;
    this.kick *= Math.exp(-16 * seconds);
  }

  /** From the eye, with X forward. */
  private getHold(properties: WeaponProperties, { aim, lowered, reload }: Handling, aimed: Vector3) {
    // Full aim leaves 15% of the sway and bob.
    const loose = 1 - 0.85 * aim;
    const [sway, bob, kick] = [
      properties.sway * loose,
      properties.bob * this.pace * loose,
      properties.kick * this.kick,
    ];
    // Rises over the first fifth of a reload and falls over the last: 0.5 at 0.1, 1 from 0.2 to
    // 0.8, and 0 at both ends.
    const tilt = Math.min(1, 5 * reload, 5 * (1 - reload));
    const offset = new Vector3(
      properties.viewmodelForward,
      properties.viewmodelRight,
      -properties.viewmodelDown,
    )
      .lerp(aimed, aim)
      .add({
        x: -2.5 * kick,
        y: 0.7 * bob * Math.sin(this.stride) + 0.25 * sway * this.lag.yaw,
        z: 0.45 * bob * Math.cos(2 * this.stride) + 0.25 * sway * this.lag.pitch - 25 * lowered - 2 * tilt,
      });
    const turn = makeTurn(
      sway * this.lag.yaw - properties.viewmodelTurn * (1 - aim) - 15 * tilt,
      sway * this.lag.pitch + 3 * kick * loose - 40 * lowered + 14 * tilt,
      -25 * tilt,
    );
    return { offset, turn };
  }
}
