import { clamp, lerp, type RuntimeObject, type RuntimeScene, readColor } from '@runtime/engine';
import { Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { getSurfaceOf } from '../../FirstPerson/A_firstpersontools';
import { is3D } from '../../internal/objectKinds';
import {
  getDynamicBody,
  getPlayer,
  getWay,
  pushObject,
  setPose,
  toPlain,
  toVector,
  turnAlong,
} from '../../internal/space';
import type { SurfaceName } from '../../internal/surfaces';
import { combat } from '../A_weaponstools';
import type { Hit } from './hits';
import type { RayHit } from './rays';
import type { WeaponProperties } from './weaponProperties';

/** Who shoots with what. Plain data: projectiles keep it, also in saved games and after their shooter has gone. */
export interface Gun {
  owner: RuntimeObject | null;
  name: string;
  layer: string;
  /** Only the player gets hit markers and their sounds. */
  isPlayers: boolean;
  properties: WeaponProperties;
}

export interface Projectile {
  gun: Gun;
  object: RuntimeObject3D | null;
  position: Vector3Like;
  velocity: Vector3Like;
  age: number;
  flown: number;
}

const tracerSpeed = 9000;
const puffDistance = 22;

function getImpactSound(surface: SurfaceName, properties: WeaponProperties): string {
  const { impactSound, impactSoundMetal, impactSoundWood, impactSoundSoft } = properties;
  if (surface === 'Concrete') return impactSound;
  return (
    (surface === 'Metal' ? impactSoundMetal : surface === 'Wood' ? impactSoundWood : impactSoundSoft) ||
    impactSound
  );
}

/** What happens to the shots of a scene once they have left their weapon. */
export class Ballistics {
  projectiles: Projectile[] = [];
  readonly #scene;

  constructor(scene: RuntimeScene) {
    this.#scene = scene;
  }

  private cast(gun: Gun, from: Vector3Like, direction: Vector3Like, reach: number): RayHit | null {
    const projectileName = gun.properties.projectileObject.trim();
    // In an online game, the copy of another player's projectile flies beside the one that is played here.
    const isTarget = (object: RuntimeObject) =>
      object !== gun.owner && !(object.isSteeredElsewhere && object.name === projectileName);
    return combat.castRay(this.#scene, gun.layer, from, direction, reach, isTarget);
  }

  /** One ray for each pellet. Returns where they end. */
  shoot(gun: Gun, from: Vector3, directions: Vector3[]): Vector3[] {
    const hits: Hit[] = [];
    let isHeard = false;
    const ends = directions.map((direction) => {
      const found = this.cast(gun, from, direction, gun.properties.range);
      if (!found) return from.clone().addScaledVector(direction, gun.properties.range);
      hits.push(...this.strike(gun, found, direction, found.distance, !isHeard));
      isHeard = true;
      return found.position;
    });
    this.confirm(gun, hits);
    return ends;
  }
  showTracer({ layer, properties }: Gun, from: Vector3, to: Vector3): void {
    const way = getWay(from, to);
    const length = Math.min(260, way.length() / 2);
    combat.getParticles(this.#scene, layer).add(from, {
      shape: 'beam',
      tail: way.clone().setLength(length),
      velocity: way.clone().setLength(tracerSpeed),
      life: (way.length() - length) / tracerSpeed,
      fadesFrom: 1,
      color: readColor(properties.tracerColor),
      size: 1.6,
      glows: true,
    });
  }

  private strike(gun: Gun, found: RayHit, direction: Vector3, distance: number, isHeard: boolean): Hit[] {
    const { properties, layer } = gun;
    const { object, part, position, normal } = found;
    const { falloffStart, range } = properties;
    const fallen =
      distance > falloffStart
        ? clamp((distance - falloffStart) / Math.max(1, range - falloffStart), 0, 1)
        : 0;
    const damage = properties.damage * lerp(1, clamp(properties.damageAtMaxRange, 0, 1), fallen);
    const hit = combat.dealBlow({
      ...found,
      attacker: gun.owner,
      weapon: gun.name,
      damage,
      direction,
      distance,
    });
    const isTarget = !!combat.getShootable(object);
    const isLoose = !!getDynamicBody(object);
    if (isLoose && !isTarget) pushObject(object, direction.clone().multiplyScalar(5 * clamp(damage, 0, 100)));

    const surface = getSurfaceOf(part) || getSurfaceOf(object) || (isTarget ? 'Metal' : 'Concrete');
    const particles = combat.getParticles(this.#scene, layer);
    if (isHeard)
      combat.playSoundAt(
        this.#scene,
        layer,
        getImpactSound(surface, properties),
        properties.volume,
        position,
      );
    if (getPlayer(object)) return hit ? [hit] : [];
    if (properties.impactEffects)
      combat.showImpact(particles, surface, position, normal, properties.impactStrength);
    // A hole would stay in the air when its object moves.
    if (properties.decals && !isTarget && !isLoose)
      combat.showHole(particles, surface, position, normal, properties.decalLifetime);
    return hit ? [hit] : [];
  }
  private confirm({ isPlayers, layer, properties }: Gun, hits: Hit[]): void {
    if (!isPlayers || hits.length === 0) return;
    const isKill = hits.some((hit) => hit.isKill);
    const isWeakSpot = hits.some((hit) => hit.isWeakSpot);
    if (properties.hitMarker) combat.showHitMarker(this.#scene, isKill, isWeakSpot);
    const sound =
      (isKill && properties.killSound) ||
      (isWeakSpot && properties.weakSpotSound) ||
      properties.hitMarkerSound;
    combat.playSoundAt(this.#scene, layer, sound, properties.volume);
  }

  // --- Projectiles

  launch(gun: Gun, from: Vector3, direction: Vector3): void {
    const { projectileObject, projectileSpeed } = gun.properties;
    const made = projectileObject
      ? this.#scene.createObject(projectileObject.trim(), { layer: gun.layer })
      : null;
    const object = made && is3D(made) ? made : null;
    if (!object) made?.deleteFromScene();
    else {
      combat.ghosts.add(object);
      // The events of this frame see it before it flies.
      setPose(object, from, turnAlong(direction));
    }
    const velocity = toPlain(direction.clone().multiplyScalar(projectileSpeed));
    this.projectiles.push({ gun, object, position: toPlain(from), velocity, age: 0, flown: 0 });
  }
  step(): void {
    const getSeconds = ({ gun }: Projectile) => this.#scene.getLayer(gun.layer).getElapsedTime() / 1000;
    this.projectiles = this.projectiles.filter((projectile) => this.fly(projectile, getSeconds(projectile)));
  }
  keepUnsaved(): () => void {
    const before = this.projectiles.filter(({ object }) => object);
    return () => {
      // Those that the save names without their objects would fly on unseen.
      const loaded = this.projectiles.filter(({ gun, object }) => object || !gun.properties.projectileObject);
      this.projectiles = [...loaded, ...before.filter(({ object }) => !object!.wasDeleted())];
    };
  }
  onRestored(): void {
    for (const { object } of this.projectiles) if (object) combat.ghosts.add(object);
  }

  /** Returns whether it flies on. */
  private fly(projectile: Projectile, seconds: number): boolean {
    const { gun, object, position } = projectile;
    const { properties } = gun;
    const isObjectGone = object?.wasDeleted() ?? false;
    // The one of another player's shot doesn't last here: a copy of theirs flies in its place.
    if (isObjectGone && !gun.owner?.isSteeredElsewhere) return false;
    const velocity = toVector(projectile.velocity);
    velocity.z -= properties.projectileGravity * seconds;
    const move = velocity
      .clone()
      .add(projectile.velocity)
      .multiplyScalar(seconds / 2);
    const found = this.cast(gun, position, move, move.length());
    const reached = found
      ? found.position.clone().addScaledVector(found.normal, 2)
      : toVector(position).add(move);
    const flown = projectile.flown + reached.distanceTo(position);

    const particles = combat.getParticles(this.#scene, gun.layer);
    if (properties.projectileTrail)
      for (
        let puff = Math.max(3, Math.floor(projectile.flown / puffDistance) + 1);
        puff * puffDistance <= flown;
        puff++
      )
        combat.showSmoke(
          particles,
          new Vector3().lerpVectors(
            position,
            reached,
            (puff * puffDistance - projectile.flown) / (flown - projectile.flown),
          ),
          14,
          0.4,
        );
    Object.assign(projectile, {
      position: toPlain(reached),
      velocity: toPlain(velocity),
      age: projectile.age + seconds,
      flown,
    });
    if (!object) particles.add(reached, { size: 24, color: readColor(properties.flashColor), glows: true });
    else if (!isObjectGone) setPose(object, reached, turnAlong(velocity));
    if (!found && projectile.age < properties.projectileLifetime) return true;

    object?.deleteFromScene();
    this.confirm(gun, [
      ...(found ? this.strike(gun, found, move.normalize(), flown, true) : []),
      ...combat.explode(this.#scene, {
        layer: gun.layer,
        position: reached,
        radius: properties.explosionRadius,
        damage: properties.explosionDamage,
        push: properties.explosionPush,
        sound: properties.explosionSound,
        volume: properties.volume,
        attacker: gun.owner,
        weapon: gun.name,
      }),
    ]);
    return false;
  }
}
