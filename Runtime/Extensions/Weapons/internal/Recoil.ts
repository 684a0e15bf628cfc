/*
 * Keeps the state of a spray between shots: each shot widens the bloom and kicks the view, and
 * each step lets both recover. The spread is worked out on request from the bloom, the pace, the
 * stance and the aim, without changing anything. Without a player, the bloom still works but no
 * view is moved.
 */
import { clamp, lerp, moveToward, smoothNoise } from '@runtime/engine';
import type { FirstPersonController } from '../../FirstPerson/firstpersonbehavior';
import type { WeaponProperties } from './weaponProperties';

/** How shooting spoils the aim: the spread blooms, and the view climbs. In degrees. */
export class Recoil {
  private bloom = 0;
  private shotsInSpray = 0;
  private sinceShot = Number.POSITIVE_INFINITY;

  getSpread(
    properties: WeaponProperties,
    player: FirstPersonController | null,
    pace: number,
    aim: number,
  ): number {
    const inAir = player && !player.isOnFloor() ? properties.airSpread : 0;
    const spread = properties.spread + this.bloom + pace * properties.moveSpread + inAir;
    return Math.max(
      0,
      spread * (player?.isCrouching() ? properties.crouchSpread : 1) * lerp(1, properties.aimSpread, aim),
    );
  }

  onShot(properties: WeaponProperties, player: FirstPersonController | null): void {
    this.bloom = Math.min(this.bloom + properties.bloom, properties.maxSpread);
    this.sinceShot = 0;
    if (!player) return;
    const pattern = smoothNoise(0.3 * this.shotsInSpray++);
    const yaw =
      properties.recoilSide * lerp(2 * Math.random() - 1, pattern, clamp(properties.recoilPattern, 0, 1));
    player.shake(properties.shakePerShot);
    // Without recovery the view turns for good. Otherwise the kick goes into the player's recoil,
    // which `step` shrinks again.
    if (properties.recoilRecovery <= 0) player.rotateView(yaw, properties.recoilUp);
    else player.recoil = { yaw: player.recoil.yaw + yaw, pitch: player.recoil.pitch + properties.recoilUp };
  }

  step(properties: WeaponProperties, player: FirstPersonController | null, seconds: number): void {
    this.sinceShot += seconds;
    // A fire rate of 10 gives a gap of 0.15 seconds; at 6 or less it stays at 0.25.
    const sprayGap = Math.min(0.25, 1.5 / Math.max(1, properties.fireRate));
    // Just the part of this step after the gap counts as rest: with a gap of 0.15, a step from
    // 0.14 to 0.16 rests for 0.01.
    const resting = clamp(this.sinceShot - sprayGap, 0, seconds);
    if (resting > 0) this.shotsInSpray = 0;
    this.bloom = moveToward(this.bloom, 0, properties.spreadRecovery * resting);
    if (!player) return;
    // Slower during a spray, so that the view climbs.
    const kept = Math.exp(-Math.max(0, properties.recoilRecovery) * lerp(resting, seconds, 0.3));
    player.recoil = { yaw: player.recoil.yaw * kept, pitch: player.recoil.pitch * kept };
  }
}
