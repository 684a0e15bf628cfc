import { clamp, getAngleDifference, lerp, moveToward, type RuntimeObject } from '@runtime/engine';
import type { Vector3Like } from 'three';
import type { ClipPlayer } from '../../3D/Model3DRuntimeObject';
import { isModel } from '../../internal/objectKinds';
import {
  getCenter,
  getFallWay,
  getPitch,
  getSize,
  getWay,
  getYaw,
  makeTurn,
  toPlain,
  toVector,
} from '../../internal/space';
import { combat } from '../../Weapons/A_weaponstools';
import { strikeTime } from './Attack';
import { makeStance } from './Body';
import { findClip } from './clips';
import type { Mind } from './Mind';
import type { ClipRole, EnemyState } from './properties';

export const stateColors: Record<EnemyState, number> = {
  Idle: 0x40c8ff,
  Patrol: 0x40ff90,
  Alert: 0xffe030,
  Chase: 0xff6a10,
  Attack: 0xff1818,
  Search: 0xffa820,
  Return: 0x7090ff,
  Hit: 0xffffff,
  Dead: 0x181818,
};

/** In seconds. */
const fallTime = 0.55;
const vanishTime = 1.5;
const gravity = 2000;
const loopingClips: readonly ClipRole[] = ['animIdle', 'animWalk', 'animRun', 'animShoot'];

/** How an enemy looks: its pose, its animations, its eyes and its death. */
export class Figure {
  /** Above the floor. */
  lift = 0;
  headYaw = 0;

  private stride = 0;
  private pace = 0;
  private reel = 0;
  private recoil = 0;
  private armRaise = 0;
  private aimPitch = 0;
  private death: 'fall' | 'animation' | 'pieces' | 'vanish' | 'stand' = 'fall';
  /** Where it has put the main object, to tell what events did to it. */
  private placed: { center: Vector3Like; angle: number } | null = null;
  #playing: { player: ClipPlayer; role: ClipRole; source: string | null } | null = null;

  followEvents(mind: Mind): void {
    if (!this.placed) return;
    const moved = getWay(this.placed.center, getCenter(mind.owner));
    if (moved.length() > 0.01) mind.walker.position = toPlain(moved.add(mind.walker.position));
    const turned = getAngleDifference(this.placed.angle, mind.owner.angle);
    mind.yaw += turned;
    mind.postYaw += turned;
    this.placed = null;
  }
  flinch(): void {
    this.reel = 1;
  }

  /** Before the events, once the crowd has moved. */
  move(mind: Mind, seconds: number): void {
    if (mind.state === 'Dead') this.moveCorpse(mind, seconds);
    else this.moveLiving(mind, seconds);
    this.placed = { center: toPlain(getCenter(mind.owner)), angle: mind.owner.angle };
  }

  private moveLiving(mind: Mind, seconds: number): void {
    const { properties, walker, body, attack, state, time } = mind;
    // Its owner may have brought it back to life.
    for (const object of body.getObjects()) combat.ghosts.delete(object);
    const ease = (value: number, target: number, rate: number) =>
      lerp(target, value, Math.exp(-rate * seconds));
    const flies = properties.hoverHeight > 0;
    const speed = walker.getSpeed();
    const weapon = mind.getWeapon();
    this.lift = flies ? properties.hoverHeight + properties.hoverBob * Math.sin(2.5 * time + mind.seed) : 0;

    const stride = this.stride + (Math.PI * speed * seconds) / Math.max(20, 0.45 * body.height);
    if (!flies && Math.floor(stride / Math.PI) > Math.floor(this.stride / Math.PI))
      mind.play(properties.footstepSound);
    this.stride = stride;
    this.pace = ease(this.pace, Math.min(1, speed / 300), 10);
    this.reel = ease(this.reel, 0, 7);
    this.recoil = weapon?.hasJustFired() ? 1 : ease(this.recoil, 0, 18);
    const looksAround = state === 'Search' || (state === 'Idle' && properties.lookAround);
    this.headYaw = ease(
      this.headYaw,
      looksAround && !mind.senses.seesTarget ? 50 * Math.sin(1.3 * mind.stateTime) : 0,
      8,
    );
    this.aimPitch = ease(
      this.aimPitch,
      attack.aimPoint ? getPitch(getWay(getCenter(mind.owner), attack.aimPoint)) : 0,
      10,
    );
    const isStriking = attack.phase === 'recover' && attack.phaseTime < strikeTime;
    this.armRaise = ease(
      this.armRaise,
      attack.phase === 'windup' ? 150 : isStriking ? 40 : 0,
      isStriking ? 30 : 10,
    );

    const strength = this.playClip(mind, this.getClipRole(mind)) ? 0 : properties.animation;
    const hasHead = body.getObjects('Head', 'Eye').length > 0;
    const lunge = isStriking ? 22 * Math.sin((Math.PI * attack.phaseTime) / strikeTime) : 0;
    body.pose({
      ...makeStance(mind.getFeet(), mind.yaw + (hasHead ? 0 : this.headYaw)),
      lean: strength * (7 * this.pace ** 2 - 14 * this.reel - 2 * this.recoil - 0.07 * this.armRaise + lunge),
      stride: this.stride,
      swing: flies ? 0 : strength * 40 * this.pace,
      headYaw: this.headYaw,
      aimPitch: this.aimPitch,
      armRaise: Math.min(1, strength) * this.armRaise,
      recoil: 6 * strength * this.recoil,
    });
    const muzzle = body.getMuzzle();
    if (weapon) weapon.muzzle = muzzle && toPlain(muzzle);
  }

  // --- Animations of a model

  private getClipRole(mind: Mind): ClipRole[] {
    const { state, attack, walker } = mind;
    const moving: ClipRole[] =
      walker.getSpeed() < 20
        ? ['animIdle']
        : state === 'Chase'
          ? ['animRun', 'animWalk']
          : ['animWalk', 'animRun'];
    if (state === 'Hit') return ['animHit', ...moving];
    if (attack.isCommitted()) return ['animAttack', ...moving];
    return attack.phase === 'burst' ? ['animShoot', ...moving] : moving;
  }
  /** Plays the first of these that the model has. Returns whether there is one. */
  private playClip({ owner, properties }: Mind, roles: ClipRole[]): boolean {
    if (!isModel(owner)) return false;
    const { player } = owner;
    const playing = this.#playing?.player === player ? this.#playing : null;
    if (playing?.role === roles[0]) return playing!.source !== null;
    const role = roles.find((candidate) => findClip(owner, properties, candidate) !== null);
    const source = role ? findClip(owner, properties, role) : null;
    if (!player) return source !== null;
    if (role && source && source !== playing?.source) {
      player.play({ source, loop: loopingClips.includes(role) }, Math.max(0, properties.animCrossfade));
      owner.setAnimationSpeedScale(properties.animSpeed);
    } else if (!source && playing?.source) player.play({}, Math.max(0, properties.animCrossfade));
    this.#playing = { player, role: roles[0]!, source };
    return source !== null;
  }

  // --- Death

  die(mind: Mind): void {
    const { owner, properties, body } = mind;
    const { deathStyle } = properties;
    const ofShootable = mind.getShootable()?.properties.atZeroHealth;
    if (deathStyle === 'BreakApart') this.death = 'pieces';
    else if (deathStyle === 'Shootable')
      this.death = ofShootable === 'Disappear' ? 'vanish' : ofShootable === 'Nothing' ? 'stand' : 'fall';
    else this.death = findClip(owner, properties, 'animDeath') ? 'animation' : 'fall';
    if (this.death === 'pieces') body.breakApart(mind.hitDirection);
    if (properties.deathEffects)
      combat.showFireball(mind.getScene(), owner.layer, getCenter(owner), 0.35 * body.height);
  }
  /** Back at its post. */
  rise(mind: Mind): void {
    mind.walker.position = { ...mind.post };
    mind.yaw = mind.postYaw;
    this.placed = null;
  }
  /** From 0 to 1. */
  private getVanished({ properties, stateTime }: Mind): number {
    if (this.death === 'vanish') return 1;
    return properties.corpseTime > 0 ? clamp((stateTime - properties.corpseTime) / vanishTime, 0, 1) : 0;
  }
  private moveCorpse(mind: Mind, seconds: number): void {
    const { properties, body, stateTime } = mind;
    for (const object of body.getObjects()) combat.ghosts.add(object);
    this.lift = moveToward(this.lift, 0, gravity * stateTime * seconds);
    this.playClip(mind, this.death === 'animation' ? ['animDeath'] : []);
    const sunk = properties.corpseEnd === 'Fade' ? 0 : 0.6 * body.height * this.getVanished(mind) ** 2;
    if (this.death === 'pieces') body.moveDebris(mind.walker.position.z - sunk, seconds);
    else {
      const fall = this.death === 'fall' ? 90 * Math.min(1, stateTime / fallTime) ** 2 : 0;
      body.pose({
        ...makeStance(mind.getFeet().sub({ x: 0, y: 0, z: sunk }), mind.yaw),
        fall,
        fallYaw: getYaw(getFallWay(mind.hitDirection, makeTurn(mind.yaw), getSize(mind.owner))),
      });
    }
  }

  /** After the events, which have seen its death by then. */
  show(mind: Mind): void {
    const { owner, properties, body, state, attack } = mind;
    const color = stateColors[state];
    const eyeMaterial = properties.eyeMaterial.trim().toLowerCase();
    const isEye = (name: string) =>
      eyeMaterial ? name.toLowerCase() === eyeMaterial : /^(eyes?|visor|glow)\b/i.test(name);
    if (isModel(owner)) combat.changeLook(owner, { glow: { color, accepts: isEye } });
    for (const eye of body.getObjects('Eye'))
      combat.changeLook(eye, { glow: { color, accepts: () => true } });
    if (attack.phase === 'aim' && attack.aimPoint && properties.aimLaser)
      this.showLaser(mind, attack.aimPoint);
    if (state !== 'Dead' || mind.stateTime === 0) return;

    const vanished = this.getVanished(mind);
    const opacity = properties.corpseEnd === 'Fade' ? 1 - vanished : 1;
    if (vanished > 0)
      for (const object of body.getObjects()) combat.changeLook(object, { opacity, isHidden: vanished >= 1 });
    const shootable = mind.getShootable();
    if (!properties.comesBack && vanished >= 1) owner.deleteFromScene();
    else if (properties.comesBack && shootable && shootable.deadFor >= shootable.properties.respawnDelay)
      shootable.revive();
  }
  private showLaser(mind: Mind, aimPoint: Vector3Like): void {
    const { owner } = mind;
    const from = mind.getWeapon()?.getLineOfFire().from;
    if (!from) return;
    const way = getWay(from, aimPoint);
    const found = combat.castRay(
      mind.getScene(),
      owner.layer,
      from,
      way,
      way.length(),
      (object: RuntimeObject) => object !== owner,
    );
    combat
      .getParticles(mind.getScene(), owner.layer)
      .addLine(from, found?.position ?? toVector(aimPoint), 0xff2020, 1.4, 0.7);
  }
}
