import { perScene, type RuntimeScene } from '@runtime/engine';
import { Vector3, type Vector3Like } from 'three';

/** A quad in the scene, in pixels and seconds. It faces the camera, unless it has a normal or a tail. */
export interface Particle {
  shape: 'puff' | 'chip' | 'hole' | 'star' | 'beam';
  position: Vector3;
  velocity: Vector3;
  /** 0xRRGGBB */
  color: number;
  opacity: number;
  /** Adds its light to what is behind it. */
  glows: boolean;
  size: number;
  growth: number;
  gravity: number;
  drag: number;
  spin: number;
  age: number;
  /** 0 shows it in this frame only. */
  life: number;
  /** The share of its life after which it fades. */
  fadesFrom: number;
  normal?: Vector3Like;
  /** From its position to its other end. */
  tail?: Vector3Like;
}
export type ParticleLook = Partial<Omit<Particle, 'position'>>;

export const mostParticles = 1500;
const mostDecals = 150;

/** The particles, decals and the light of a layer. Nothing of the game depends on them. */
export class LayerParticles {
  decals: Particle[] = [];
  particles: Particle[] = [];
  light = { position: new Vector3(), color: 0, strength: 0, reach: 0, fading: 0 };

  add(position: Vector3Like, look: ParticleLook): void {
    const particle: Particle = {
      shape: 'puff',
      position: new Vector3().copy(position),
      velocity: new Vector3(),
      color: 0xffffff,
      opacity: 1,
      glows: false,
      size: 10,
      growth: 0,
      gravity: 0,
      drag: 0,
      spin: 0,
      age: 0,
      life: 0,
      fadesFrom: 0.3,
      ...look,
    };
    if (look.normal) {
      if (this.decals.push(particle) > mostDecals) this.decals.shift();
    } else if (this.decals.length + this.particles.length < mostParticles) this.particles.push(particle);
  }
  /** For this frame only. */
  addLine(from: Vector3Like, to: Vector3Like, color: number, size: number, opacity = 1): void {
    this.add(from, { shape: 'beam', tail: new Vector3().subVectors(to, from), color, size, opacity });
  }
  /** There is one light, since each costs time in every material: the strongest flash gets it. */
  flash(position: Vector3Like, color: number, strength: number, reach: number, seconds: number): void {
    if (strength < this.light.strength) return;
    this.light = {
      position: new Vector3().copy(position),
      color,
      strength,
      reach,
      fading: strength / seconds,
    };
  }

  step(seconds: number): void {
    const lives = (particle: Particle) => {
      particle.age += seconds;
      return particle.age < particle.life;
    };
    this.decals = this.decals.filter(lives);
    this.particles = this.particles.filter(lives);
    for (const particle of this.particles) {
      particle.velocity.multiplyScalar(Math.exp(-particle.drag * seconds)).z -= particle.gravity * seconds;
      particle.position.addScaledVector(particle.velocity, seconds);
      particle.size += particle.growth * seconds;
    }
    this.light.strength = Math.max(0, this.light.strength - this.light.fading * seconds);
  }
}

export const getSceneParticles = perScene(() => new Map<string, LayerParticles>());

export function getLayerParticles(scene: RuntimeScene, layer: string): LayerParticles {
  const layers = getSceneParticles(scene);
  if (!layers.has(layer)) layers.set(layer, new LayerParticles());
  return layers.get(layer)!;
}
