import { newParticleEmitter } from '@core/tables/objectContents';
import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { toRadians } from '../angles';
import { readColor } from '../colors';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { getChangedValues } from './custom/properties';
import { RuntimeObject } from './RuntimeObject';

export type ParticleSettings = typeof newParticleEmitter;

interface ParticleEmitterData extends ObjectData {
  content?: Partial<ParticleSettings>;
}

export interface EmittedParticle {
  x: number;
  y: number;
  speedX: number;
  speedY: number;
  angle: number;
  angularSpeed: number;
  age: number;
  lifetime: number;
}

const readSettings = ({ content }: ParticleEmitterData): ParticleSettings => ({
  ...newParticleEmitter,
  ...content,
});

const between = (least: number, most: number): number => least + Math.random() * (most - least);

/** Events that divide by zero, or another player, can ask for endlessly many. */
const mostParticles = 100_000;

/** The step size for jumping forward in time, in seconds. */
const jumpStep = 1 / 30;

/** Emits particles, which then move independently. */
export class ParticleEmitterRuntimeObject extends RuntimeObject {
  settings: ParticleSettings;
  /** Colours from the start to the end of a particle's life, 0xRRGGBB. */
  startColor = 0;
  endColor = 0;
  readonly particles: EmittedParticle[] = [];
  private isEmitting = true;
  /** The fractional particle count carried over to the next frame. */
  private due = 0;
  private emittedCount = 0;

  constructor(container: InstanceContainer, data: ParticleEmitterData, instance?: InstanceData) {
    super(container, data, instance);
    this.settings = readSettings(data);
    this.takeColors();
  }
  protected override onCreated(): void {
    this.jumpForwardInTime(this.settings.jumpForwardInTimeOnCreation);
  }
  override updateFrom(data: ParticleEmitterData): void {
    Object.assign(this.settings, getChangedValues(readSettings(this.data), readSettings(data)));
    this.takeColors();
    super.updateFrom(data);
  }
  private takeColors(): void {
    this.startColor = readColor(this.settings.particleColor1);
    this.endColor = readColor(this.settings.particleColor2);
  }

  protected override update(): void {
    this.spray(this.getElapsedTime() / 1000);
    this.markChanged();
    // One that was only stopped can start again.
    if (this.settings.destroyWhenNoParticles && this.isTankEmpty() && this.hasNoMoreParticles())
      this.deleteFromScene();
  }
  private spray(seconds: number): void {
    this.age(seconds);
    const { flow, maxParticleNb } = this.settings;
    if (!this.isEmitting) return;
    // An endless flow isn't a number while the time stands still, and would never be one again.
    this.due = Math.min(this.due + Math.max(0, flow) * seconds, mostParticles) || 0;
    while (this.due >= 1) {
      this.due--;
      if (this.isTankEmpty() || this.particles.length >= Math.min(maxParticleNb, mostParticles)) continue;
      this.emittedCount++;
      this.particles.push(this.emit());
    }
  }
  private age(seconds: number): void {
    const { particles, settings } = this;
    let kept = 0;
    for (const particle of particles) {
      particle.age += seconds;
      if (particle.age >= particle.lifetime) continue;
      particle.speedX += settings.particleGravityX * seconds;
      particle.speedY += settings.particleGravityY * seconds;
      particle.x += particle.speedX * seconds;
      particle.y += particle.speedY * seconds;
      particle.angle += particle.angularSpeed * seconds;
      particles[kept++] = particle;
    }
    particles.length = kept;
  }
  private emit(): EmittedParticle {
    const { settings } = this;
    const direction = toRadians(this.angle + between(-0.5, 0.5) * settings.coneSprayAngle);
    const force = between(settings.emitterForceMin, settings.emitterForceMax);
    // Evenly over the zone, not denser in its middle.
    const fromCenter = Math.sqrt(Math.random()) * settings.zoneRadius;
    const around = Math.random() * Math.PI * 2;
    return {
      x: this.x + Math.cos(around) * fromCenter,
      y: this.y + Math.sin(around) * fromCenter,
      speedX: Math.cos(direction) * force,
      speedY: Math.sin(direction) * force,
      angle: settings.rendererType === 'Line' ? (direction * 180) / Math.PI : 0,
      angularSpeed: between(settings.particleAngle1, settings.particleAngle2),
      age: 0,
      lifetime: between(settings.particleLifeTimeMin, settings.particleLifeTimeMax),
    };
  }

  startEmission(): void {
    this.isEmitting = true;
  }
  stopEmission(): void {
    this.isEmitting = false;
  }
  /** Starts again, with a full tank. */
  recreateParticles(): void {
    this.particles.length = 0;
    this.isEmitting = true;
    this.emittedCount = 0;
    this.due = 0;
    this.markChanged();
  }
  jumpForwardInTime(seconds: number): void {
    for (let left = Math.min(seconds, 3600); left > 0; left -= jumpStep) this.spray(Math.min(left, jumpStep));
  }
  private isTankEmpty(): boolean {
    const { tank } = this.settings;
    return tank >= 0 && this.emittedCount >= tank;
  }
  hasNoMoreParticles(): boolean {
    return this.particles.length === 0 && (!this.isEmitting || this.isTankEmpty());
  }

  getFlow(): number {
    return this.settings.flow;
  }
  setFlow(flow: number): void {
    this.settings.flow = flow;
  }
  getTank(): number {
    return this.settings.tank;
  }
  setTank(tank: number): void {
    this.settings.tank = tank;
    this.emittedCount = 0;
  }
  getEmitterForceMin(): number {
    return this.settings.emitterForceMin;
  }
  setEmitterForceMin(force: number): void {
    this.settings.emitterForceMin = force;
  }
  getEmitterForceMax(): number {
    return this.settings.emitterForceMax;
  }
  setEmitterForceMax(force: number): void {
    this.settings.emitterForceMax = force;
  }
  getConeSprayAngle(): number {
    return this.settings.coneSprayAngle;
  }
  setConeSprayAngle(angle: number): void {
    this.settings.coneSprayAngle = angle;
  }
  getZoneRadius(): number {
    return this.settings.zoneRadius;
  }
  setZoneRadius(radius: number): void {
    this.settings.zoneRadius = radius;
  }
  getParticleGravityX(): number {
    return this.settings.particleGravityX;
  }
  setParticleGravityX(gravity: number): void {
    this.settings.particleGravityX = gravity;
  }
  getParticleGravityY(): number {
    return this.settings.particleGravityY;
  }
  setParticleGravityY(gravity: number): void {
    this.settings.particleGravityY = gravity;
  }
  setParticleColor1(color: string): void {
    this.settings.particleColor1 = color;
    this.takeColors();
  }
  setParticleColor2(color: string): void {
    this.settings.particleColor2 = color;
    this.takeColors();
  }
}
