import {
  ConfiguredBehavior,
  clamp,
  lerp,
  moveToward,
  perScene,
  type RuntimeObject,
  type RuntimeScene,
  randomFloatInRange,
  readColor,
  registerBehavior,
  registerExtensionCallbacks,
  registerSavedClasses,
} from '@runtime/engine';
import { type Quaternion, Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import type { FirstPersonController } from '../FirstPerson/firstpersonbehavior';
import { is3D } from '../internal/objectKinds';
import {
  forward,
  getCameraPose,
  getCenter,
  getPlayer,
  getRotation,
  getWay,
  isFiniteVector,
  rotate,
  scatter,
  toPlain,
  toVector,
  turnAlong,
} from '../internal/space';
import { combat } from './A_weaponstools';
import { Action } from './internal/Action';
import { Ballistics, type Gun } from './internal/Ballistics';
import { Recoil } from './internal/Recoil';
import { findViewmodelParts, listViewmodelNames, Viewmodel } from './internal/Viewmodel';
import { weaponProperties } from './internal/weaponProperties';

const getBallistics = perScene((scene) => new Ballistics(scene), 'Weapons projectiles');

const aimTime = 0.14;
const flashTime = 0.045;
const mostShotsInFrame = 10;
/** In seconds: a wheel or a touchpad sends many steps for one gesture. */
const wheelPause = 0.2;

export class WeaponBehavior extends ConfiguredBehavior(
  weaponProperties,
  'damage',
  'fireRate',
)<RuntimeObject3D> {
  /** Set by an enemy, which then owns the trigger and the aim, and never runs out of ammo. */
  isAutomated = false;
  /** For an enemy whose gun is a part of its own. */
  muzzle: Vector3Like | null = null;

  private readonly action = new Action(this.properties);
  private readonly recoil = new Recoil();
  private readonly viewmodel = new Viewmodel();
  /** Null until the weapons of the object have chosen among themselves. */
  private isInHand: boolean | null = null;
  private previous: WeaponBehavior | null = null;
  private inHandFor = 0;
  private aim = 0;
  private pace = 0;
  private aimPoint: Vector3Like | null = null;
  private lastPosition: { x: number; y: number } | null = null;
  private isFireAsked = false;
  private isAimAsked = false;
  #shotsInFrame = 0;
  private shotsCount = 0;
  private flashLeft = 0;
  /** Other players of an online game learn from it that this one has shot, and let their copy do it, too. */
  private shotsFired = 0;
  #shotsSeen: number | null = null;
  /** Where the shots of this frame have ended. Their tracers wait for the muzzle, which follows the camera. */
  #tracerEnds: Vector3[] = [];

  private isPlayers(): boolean {
    return this.properties.aimFrom !== 'Object' && !this.isAutomated;
  }
  /** It is in front of the camera. Another player's is seen and heard where that player is. */
  private isInView(): boolean {
    return this.isPlayers() && !this.owner.isSteeredElsewhere;
  }
  private getPlayer(): FirstPersonController | null {
    return this.isPlayers() ? getPlayer(this.owner) : null;
  }
  private getGun(): Gun {
    const { owner, properties } = this;
    return {
      owner,
      name: this.getWeaponName(),
      layer: properties.layer || (this.isPlayers() ? '' : owner.layer),
      isPlayers: this.isInView(),
      properties,
    };
  }
  private play(sound: string): void {
    const position = this.isInView() || !is3D(this.owner) ? undefined : getCenter(this.owner);
    combat.playSoundAt(this.getScene(), this.getGun().layer, sound, this.properties.volume, position);
  }

  // --- Switching

  /** The weapons that take turns in the player's hands, by slot. */
  private getArsenal(): WeaponBehavior[] {
    return (this.owner.behaviors.filter(({ type }) => type === this.type) as WeaponBehavior[])
      .filter((weapon) => weapon.activated() && weapon.isPlayers())
      .sort((a, b) => a.properties.slot - b.properties.slot);
  }
  isEquipped(): boolean {
    return this.activated() && (!this.isPlayers() || !!this.isInHand);
  }
  equip(): void {
    if (this.isEquipped() || !this.activated()) return;
    for (const other of this.getArsenal()) {
      if (other.isInHand) this.previous = other;
      other.putAway();
    }
    this.isInHand = true;
    this.inHandFor = 0;
    this.play(this.properties.drawSound);
  }
  private putAway(): void {
    const player = this.getPlayer();
    if (this.isInHand && player) Object.assign(player, { zoom: 1, recoil: { yaw: 0, pitch: 0 } });
    this.isInHand = false;
    this.aim = 0;
    this.action.cancel();
  }
  /** A weapon that is yet to be picked up isn't left floating where it was built. */
  override onDeActivate(): void {
    this.putAway();
    this.#shotsInFrame = 0;
    getUnusedWeapons(this.getScene()).add(this);
  }
  override onActivate(): void {
    getUnusedWeapons(this.getScene()).delete(this);
  }
  override onDestroy(): void {
    this.onActivate();
    if (this.isPlayers()) getLeftViewmodels(this.getScene()).add(listViewmodelNames(this.properties));
  }
  hideViewmodel(): void {
    hideParts(this.getScene(), listViewmodelNames(this.properties));
  }

  /** The first weapon does it for all. */
  private switchWeapons(): void {
    const arsenal = this.getArsenal();
    if (arsenal[0] !== this) return;
    const current = arsenal.find((weapon) => weapon.isInHand);
    if (!current) {
      const first = arsenal.find(({ properties }) => properties.equippedAtStart) ?? this;
      if (this.isInHand === null)
        Object.assign(first, { isInHand: true, inHandFor: first.properties.switchTime });
      else first.equip();
      return;
    }
    if (!current.properties.defaultControls || this.owner.isSteeredElsewhere) return;
    const { input } = this.owner.getGame();
    const wheel = current.inHandFor >= wheelPause ? Math.sign(input.getMouseWheelDelta()) : 0;
    const beside = (step: number) => arsenal.at((arsenal.indexOf(current) + step) % arsenal.length);
    const byKey = arsenal.find(({ properties }) => input.isKeyJustPressed(String(properties.slot)));
    const last = current.previous?.activated() ? current.previous : beside(1);
    (byKey ?? (input.isKeyJustPressed('Q') ? last : beside(-wheel)))?.equip();
  }

  // --- A frame

  override doStepPreEvents(): void {
    const { owner, properties, action, isFireAsked, isAimAsked } = this;
    this.isFireAsked = this.isAimAsked = false;
    this.#shotsInFrame = 0;
    const seconds = owner.getElapsedTime() / 1000;
    if (!is3D(owner) || seconds <= 0) return;
    if (this.isPlayers()) this.switchWeapons();
    if (!this.isEquipped()) return;

    const player = this.getPlayer();
    const { input } = owner.getGame();
    const isAlive = !combat.getShootable(owner)?.isDead();
    const usesInput = properties.defaultControls && this.isInView() && isAlive;
    const isDown = (button: 'Left' | 'Right') =>
      usesInput && (input.isMouseButtonPressed(button) || input.isMouseButtonJustPressed(button));
    this.inHandFor += seconds;
    this.flashLeft -= seconds;
    this.measurePace(player, seconds);
    this.recoil.step(properties, player, seconds);
    const isReady = isAlive && this.getLowered() === 0;
    const aims = properties.canAim && isReady && !this.isReloading() && (isAimAsked || isDown('Right'));
    this.aim = moveToward(this.aim, Number(aims), seconds / aimTime);
    if (player) player.zoom = 1 / lerp(1, clamp(properties.aimZoom, 0.02, 2), this.aim);

    if (usesInput && input.isKeyJustPressed('R')) this.reload();
    const cycle = action.step(
      properties,
      isReady && (isFireAsked || isDown('Left')),
      this.isAutomated,
      this.isEndless(),
      seconds,
    );
    if (cycle.hasLoaded) this.play(properties.reloadEndSound);
    if (cycle.hasClickedEmpty) this.play(properties.emptySound);
    if (owner.isSteeredElsewhere) {
      const shots = this.shotsFired - (this.#shotsSeen ?? this.shotsFired);
      // More were fired before this player came, or came back.
      cycle.shots = shots > 0 && shots <= mostShotsInFrame ? shots : 0;
    } else this.shotsFired += cycle.shots;
    this.#shotsSeen = this.shotsFired;
    this.#shotsInFrame = cycle.shots;
    for (let shot = 0; shot < cycle.shots; shot++) this.shoot(player);
    if (action.ammo <= 0 && (properties.autoReload || this.isAutomated)) this.reload();
  }
  private measurePace(player: FirstPersonController | null, seconds: number): void {
    const { x, y } = this.owner;
    const last = this.lastPosition ?? { x, y };
    const speed = player ? player.getSpeed() : Math.hypot(x - last.x, y - last.y) / seconds;
    this.pace = clamp(speed / Math.max(1, player?.getWalkSpeed() ?? 450), 0, 1.5);
    this.lastPosition = { x, y };
  }
  private getLowered(): number {
    const { switchTime } = this.properties;
    return this.isPlayers() && this.inHandFor < switchTime ? 1 - this.inHandFor / switchTime : 0;
  }
  private isEndless(): boolean {
    return this.properties.infiniteReserve || this.isAutomated;
  }

  /** Where shots start, and the unit vector along which they go before their spread. */
  getLineOfFire(): { from: Vector3; direction: Vector3 } {
    const { owner, properties } = this;
    const player = this.getPlayer();
    if (player) return { from: player.getEye(), direction: player.getForward() };
    if (this.isPlayers()) {
      const { eye, rotation } = getCameraPose(this.getScene(), properties.layer);
      return { from: eye, direction: rotate(forward, rotation) };
    }
    const rotation = getRotation(owner);
    const offset = new Vector3(
      properties.shotOriginForward,
      properties.shotOriginRight,
      properties.shotOriginUp,
    );
    const isGiven = offset.lengthSq() > 0;
    const from =
      this.muzzle && !isGiven
        ? toVector(this.muzzle)
        : offset.applyQuaternion(rotation).add(getCenter(owner));
    const direction = this.aimPoint ? getWay(from, this.aimPoint).normalize() : rotate(forward, rotation);
    if (!isGiven && !this.muzzle)
      from.addScaledVector(direction, Math.min(owner.getWidth(), owner.getHeight()) / 2);
    return { from, direction };
  }

  private shoot(player: FirstPersonController | null): void {
    const { properties } = this;
    const scene = this.getScene();
    const gun = this.getGun();
    const { from, direction } = this.getLineOfFire();
    const directions = Array.from({ length: clamp(Math.floor(properties.pellets), 1, 100) }, () =>
      scatter(direction, this.getSpread()),
    );
    const isTraced =
      properties.tracers && this.shotsCount++ % Math.max(1, Math.floor(properties.tracerEvery)) === 0;
    if (properties.weaponType === 'Projectile')
      for (const one of directions) getBallistics(scene).launch(gun, from, one);
    else {
      const ends = getBallistics(scene).shoot(gun, from, directions);
      if (isTraced) this.#tracerEnds.push(...ends);
    }
    combat.getHits(scene).pendingShots.push({ shooter: this.owner, position: from });
    this.recoil.onShot(properties, player);
    this.viewmodel.onShot();
    this.flashLeft = flashTime;
    this.play(properties.shotSound);
    this.play(properties.shotSound2);
  }

  override doStepPostEvents(): void {
    if (!is3D(this.owner)) return;
    if (this.isPlayers()) this.hideViewmodel();
    // By then the camera has its place for this frame.
    if (this.isEquipped()) this.getScene().runAtEndOfStep(() => this.show());
  }
  private show(): void {
    const { owner, properties } = this;
    const scene = this.getScene();
    if (!this.isInView()) {
      const { from, direction } = this.getLineOfFire();
      this.showShot(from, from, turnAlong(direction), 3);
      return;
    }
    const pace = this.getPlayer()?.isOnFloor() === false ? 0 : this.pace;
    const handling = {
      aim: this.aim,
      lowered: this.getLowered() ** 2,
      reload: this.getReloadProgress(),
      pace,
    };
    const { muzzle, breech, rotation } = this.viewmodel.show(
      scene,
      properties,
      handling,
      owner.getElapsedTime() / 1000,
    );
    this.showShot(muzzle, breech, rotation, 1.5);
    const { fieldOfView } = scene.getLayer(properties.layer).camera3D;
    Object.assign(combat.getHud(scene), {
      layer: properties.hudLayer,
      crosshair: {
        style: properties.crosshair,
        color: readColor(properties.crosshairColor),
        spread: this.getSpread(),
        fieldOfView,
      },
    });
  }
  /** Flashes that are seen from afar get a larger `scale`. */
  private showShot(muzzle: Vector3, breech: Vector3, rotation: Quaternion, scale: number): void {
    const { properties } = this;
    const gun = this.getGun();
    const particles = combat.getParticles(this.getScene(), gun.layer);
    const color = readColor(properties.flashColor);
    if (properties.muzzleFlash && this.flashLeft > 0)
      particles.add(muzzle, {
        shape: 'star',
        color,
        glows: true,
        size: scale * properties.flashSize * randomFloatInRange(0.8, 1.2),
        spin: randomFloatInRange(0, 7),
      });
    for (const end of this.#tracerEnds.splice(0)) getBallistics(this.getScene()).showTracer(gun, muzzle, end);
    if (this.#shotsInFrame === 0) return;
    if (properties.flashLight > 0) particles.flash(muzzle, color, 2.5 * properties.flashLight, 500, 0.08);
    if (properties.muzzleSmoke)
      combat.showSmoke(particles, muzzle, 4 * scale, 0.16, rotate({ x: 70, y: 0, z: 10 }, rotation));
    if (properties.shells) {
      const velocity = scatter(rotate({ x: 0.5, y: 1, z: 0.8 }, rotation), 15).multiplyScalar(200);
      particles.add(breech, {
        shape: 'beam',
        tail: scatter(forward, 180).multiplyScalar(2.4),
        velocity,
        size: 1.1,
        color: 0xd9a832,
        gravity: 1100,
        life: 0.6,
        fadesFrom: 0.9,
      });
    }
  }

  // --- For events

  fire(): void {
    this.isFireAsked = true;
  }
  simulateAim(): void {
    this.isAimAsked = true;
  }
  reload(): void {
    if (this.isEquipped() && this.action.reload(this.properties, this.isEndless()))
      this.play(this.properties.reloadSound);
  }
  aimAtPosition(x: number, y: number, z: number): void {
    if (isFiniteVector({ x, y, z })) this.aimPoint = { x, y, z };
  }
  aimAtObject(object: RuntimeObject | null): void {
    if (object && is3D(object)) this.aimPoint = toPlain(getCenter(object));
  }
  aimForward(): void {
    this.aimPoint = null;
  }
  hasJustFired(): boolean {
    return this.#shotsInFrame > 0;
  }
  isReloading(): boolean {
    return this.action.reloadingFor !== null;
  }
  isAiming(): boolean {
    return this.aim > 0.5;
  }
  getWeaponName(): string {
    return this.properties.weaponName || this.name;
  }
  getSpread(): number {
    return this.recoil.getSpread(this.properties, this.getPlayer(), this.pace, this.aim);
  }
  getReloadProgress(): number {
    return this.action.getReloadProgress(this.properties);
  }
  getAmmo(): number {
    return this.action.ammo;
  }
  setAmmo(count: number): void {
    this.action.ammo = clamp(Math.floor(count) || 0, 0, Math.max(0, Math.floor(this.properties.magazine)));
  }
  getReserve(): number {
    return this.action.reserve;
  }
  setReserve(count: number): void {
    this.action.reserve = Math.max(0, Math.floor(count) || 0);
  }
  getDamage(): number {
    return this.properties.damage;
  }
  setDamage(damage: number): void {
    this.properties.damage = damage || 0;
  }
  getFireRate(): number {
    return this.properties.fireRate;
  }
  setFireRate(rate: number): void {
    this.properties.fireRate = rate || 0;
  }
}

function hideParts(scene: RuntimeScene, names: string): void {
  for (const part of findViewmodelParts(scene, names)) {
    combat.ghosts.add(part);
    combat.changeLook(part, { isHidden: true });
  }
}

const getUnusedWeapons = perScene(() => new Set<WeaponBehavior>());
/** The names of what players who were deleted had in hand. The next player may have the same again. */
const getLeftViewmodels = perScene(() => new Set<string>());

registerBehavior('Weapons::Weapon', WeaponBehavior);
registerSavedClasses({ WeaponAction: Action, WeaponRecoil: Recoil, WeaponViewmodel: Viewmodel });
registerExtensionCallbacks('Weapons', {
  onScenePostEvents(scene) {
    getBallistics(scene).step();
    for (const weapon of getUnusedWeapons(scene)) weapon.hideViewmodel();
    for (const names of getLeftViewmodels(scene)) hideParts(scene, names);
  },
});
