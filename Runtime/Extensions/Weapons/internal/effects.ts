/*
 * Turns events such as impacts and explosions into particles, light and sound. Presets describe
 * bursts of particles, and `spray` scatters each burst around a direction with random speed, life,
 * size and spin. Impacts choose their presets by surface, while a fireball scales its own with the
 * radius. The particles go into the layer's shared collection, and nothing here follows them
 * afterwards.
 */
import { randomFloatInRange as between, clamp, perScene, type RuntimeScene } from '@runtime/engine';
import { Vector3, type Vector3Like } from 'three';
import { SoundVariants } from '../../internal/SoundVariants';
import { getLoudness, scatter, toVector, up } from '../../internal/space';
import type { SurfaceName } from '../../internal/surfaces';
import { getLayerParticles, type LayerParticles, type ParticleLook } from './particles';

const getSounds = perScene(() => new SoundVariants());

/** Without a position, it is heard as if it were at the camera. */
export function playSoundAt(
  scene: RuntimeScene,
  layer: string,
  name: string,
  volume: number,
  position?: Vector3Like,
): void {
  if (!name) return;
  const loudness = position ? getLoudness(scene, layer, position) : 1;
  getSounds(scene).play(scene.getGame(), name, volume * loudness);
}

/**
 * Count, speed and cone are used up by `spray`; the other fields are passed on to each particle.
 */
interface Spray extends ParticleLook {
  count: number;
  speed: number;
  /** In degrees around the direction. */
  cone: number;
  life: number;
  size: number;
}

function spray(
  particles: LayerParticles,
  position: Vector3Like,
  direction: Vector3Like,
  amount: number,
  { count, speed, cone, ...look }: Spray,
): void {
  // Rounding can leave nothing: a count of 4 at an amount of 0.1 gives no particles. Amounts above
  // 5 count as 5.
  for (let left = Math.round(count * clamp(amount, 0, 5)); left > 0; left--) {
    const velocity = scatter(direction, cone).multiplyScalar(speed * between(0.35, 1));
    // The preset is spread first, so that the random life and size replace its own. A beam's tail
    // is the way it covers in 0.025 seconds, about 16 at a speed of 650.
    particles.add(position, {
      ...look,
      velocity,
      life: look.life * between(0.6, 1),
      size: look.size * between(0.6, 1.2),
      spin: between(-9, 9),
      tail: look.shape === 'beam' ? velocity.clone().multiplyScalar(0.025) : undefined,
    });
  }
}

const sparks: Spray = {
  shape: 'beam',
  count: 10,
  speed: 650,
  cone: 75,
  life: 0.35,
  size: 1.8,
  color: 0xffcc66,
  glows: true,
  gravity: 900,
};
const dust = (color: number): Spray => ({
  count: 4,
  speed: 130,
  cone: 40,
  life: 0.8,
  size: 16,
  growth: 45,
  drag: 3,
  color,
  opacity: 0.5,
});
const chips = (color: number, count = 7): Spray => ({
  shape: 'chip',
  count,
  speed: 380,
  cone: 50,
  life: 0.6,
  size: 3,
  gravity: 1300,
  color,
  fadesFrom: 0.8,
});

/**
 * Presets are shared, and an entry overrides just what differs, as with the two sparks for
 * concrete.
 */
const impactsBySurface: Record<SurfaceName, Spray[]> = {
  Concrete: [dust(0xb8b4ac), chips(0x6f6c66), { ...sparks, count: 2 }],
  Metal: [sparks, { ...dust(0x888888), count: 1 }],
  Wood: [dust(0xc4a578), chips(0x8a5a2b, 10)],
  Grass: [dust(0x6b5a3a), chips(0x4c8a32, 10)],
  Dirt: [dust(0x7a6142), chips(0x4d3a24, 10)],
  Snow: [dust(0xffffff), chips(0xeaf4ff)],
  Carpet: [dust(0x9a8f88)],
  Water: [dust(0xd8eeff), { ...chips(0xbfe3ff, 16), cone: 20, speed: 480 }],
};

export function showImpact(
  particles: LayerParticles,
  surface: SurfaceName,
  position: Vector3Like,
  normal: Vector3Like,
  strength: number,
): void {
  // Starts slightly off the surface, so that the quads are not half buried in it.
  const start = toVector(position).addScaledVector(toVector(normal), 3);
  for (const look of impactsBySurface[surface]) spray(particles, start, normal, strength, look);
}

export function showHole(
  particles: LayerParticles,
  surface: SurfaceName,
  position: Vector3Like,
  normal: Vector3Like,
  life: number,
  size = 10,
): void {
  // Without the check, a life of 0 would still show a hole for its second of fading.
  if (surface === 'Water' || life <= 0) return;
  // Lifted a little, because a quad at the same depth as the wall would flicker. With a life of
  // 10, the hole lasts 11 and `fadesFrom` is 10/11, so fading begins at 10.
  const lifted = toVector(position).addScaledVector(toVector(normal), 0.6);
  // It stays for its life, then fades in a second.
  particles.add(lifted, {
    shape: 'hole',
    normal,
    size,
    color: 0x14110e,
    opacity: 0.9,
    life: life + 1,
    fadesFrom: life / (life + 1),
  });
}

/**
 * Layers slow smoke, shorter-lived flames, fast sparks and one brief glow, then adds a flash of
 * light. Speeds and most sizes are multiples of the radius, so a larger blast keeps its
 * proportions, while the sparks stay 3 thick.
 */
export function showFireball(
  scene: RuntimeScene,
  layer: string,
  position: Vector3Like,
  radius: number,
): void {
  const particles = getLayerParticles(scene, layer);
  const all = { cone: 180, drag: 4 };
  // A cone of 180 degrees covers all directions, so `up` has no effect on where smoke and flames
  // go.
  spray(particles, position, up, 1, {
    ...all,
    count: 10,
    speed: 2 * radius,
    life: 1.6,
    size: 0.7 * radius,
    growth: 0.5 * radius,
    gravity: -2 * radius,
    color: 0x34302c,
    opacity: 0.6,
  });
  spray(particles, position, up, 1, {
    ...all,
    count: 14,
    speed: 3 * radius,
    life: 0.5,
    size: 0.7 * radius,
    growth: radius,
    color: 0xff6a18,
    opacity: 0.8,
    glows: true,
  });
  spray(particles, position, up, 1, {
    ...sparks,
    count: 28,
    cone: 120,
    speed: 6 * radius,
    life: 0.8,
    size: 3,
  });
  particles.add(position, {
    size: 1.6 * radius,
    growth: 4 * radius,
    life: 0.14,
    color: 0xffe6b0,
    glows: true,
  });
  particles.flash(position, 0xffa050, 14, 5 * radius, 0.35);
}

/**
 * With `fadesFrom` at 0 the puff starts to fade at once, while it grows by twice its size per
 * second.
 */
export function showSmoke(
  particles: LayerParticles,
  position: Vector3Like,
  size: number,
  opacity: number,
  velocity = new Vector3(),
): void {
  particles.add(position, {
    velocity,
    size,
    growth: 2 * size,
    drag: 3,
    gravity: -70,
    life: 0.8,
    color: 0xbbbbbb,
    opacity,
    fadesFrom: 0,
  });
}
