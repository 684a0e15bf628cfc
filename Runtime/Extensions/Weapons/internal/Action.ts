import { clamp } from '@runtime/engine';
import type { WeaponProperties } from './weaponProperties';

/** What a weapon's action did in a frame. */
export interface Cycle {
  shots: number;
  hasClickedEmpty: boolean;
  hasLoaded: boolean;
}

/** A sum of frames that equals a duration may fall short of it by rounding. */
const instant = 1e-6;

/** The mechanism of a weapon: trigger, rate of fire, magazine and reloading. */
export class Action {
  ammo: number;
  reserve: number;
  /** Seconds since the reload has begun. */
  reloadingFor: number | null = null;

  private cooldown = 0;
  /** Shots that a click has asked for. */
  private queued = 0;
  private wasPulled = false;

  constructor({ magazine, reserve }: WeaponProperties) {
    this.ammo = Math.max(0, Math.floor(magazine));
    this.reserve = Math.max(0, Math.floor(reserve));
  }

  /** Returns whether a reload has begun. */
  reload({ magazine }: WeaponProperties, isEndless: boolean): boolean {
    if (this.reloadingFor !== null || this.ammo >= Math.floor(magazine) || (this.reserve <= 0 && !isEndless))
      return false;
    this.reloadingFor = 0;
    this.queued = 0;
    return true;
  }
  getReloadProgress({ reloadTime }: WeaponProperties): number {
    return this.reloadingFor === null ? 0 : clamp(this.reloadingFor / Math.max(instant, reloadTime), 0, 1);
  }
  cancel(): void {
    this.reloadingFor = null;
    this.queued = 0;
  }

  /** `repeats` pulls a held trigger again whenever the weapon is ready. */
  step(
    properties: WeaponProperties,
    isPulled: boolean,
    repeats: boolean,
    isEndless: boolean,
    seconds: number,
  ): Cycle {
    const cycle = { shots: 0, hasClickedEmpty: false, hasLoaded: false };
    const { fireMode, fireRate, burstCount } = properties;
    const isClicked = isPulled && !this.wasPulled;
    this.wasPulled = isPulled;
    // What is left of a frame counts toward the next shot, so the rate is the same at any frame rate.
    this.cooldown = this.cooldown > instant ? this.cooldown - seconds : 0;

    if (this.reloadingFor !== null) {
      this.reloadingFor += seconds;
      if (this.reloadingFor + instant < properties.reloadTime) return cycle;
      const loaded = clamp(
        Math.floor(properties.magazine) - this.ammo,
        0,
        isEndless ? Number.POSITIVE_INFINITY : this.reserve,
      );
      this.ammo += loaded;
      if (!isEndless) this.reserve -= loaded;
      this.reloadingFor = null;
      cycle.hasLoaded = true;
    }
    cycle.hasClickedEmpty = isClicked && this.ammo <= 0;

    // A click shortly before the weapon is ready isn't lost.
    const isAsked = (isClicked && this.cooldown < 0.15) || (isPulled && repeats && this.cooldown <= instant);
    if (isAsked && this.queued === 0)
      this.queued = fireMode === 'Burst' ? Math.max(1, Math.floor(burstCount)) : 1;
    const isHeld = isPulled && fireMode !== 'Burst' && fireMode !== 'SemiAutomatic';
    while (fireRate > 0 && this.cooldown <= instant && this.ammo > 0 && (isHeld || this.queued > 0)) {
      this.queued = Math.max(0, this.queued - 1);
      this.ammo--;
      cycle.shots++;
      const endsBurst = fireMode === 'Burst' && this.queued === 0;
      this.cooldown += (endsBurst ? 2.5 : 1) / Math.min(fireRate, 1000);
    }
    if (this.ammo <= 0) this.queued = 0;
    return cycle;
  }
}
