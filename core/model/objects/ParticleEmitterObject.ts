/*
 * Describes the settings of a particle emitter as a table of rows and gives typed access to them.
 * The base class fills the content from the defaults, lists and updates properties by row, and
 * saves and loads the record. The accessors work on that same content and store what they are
 * given, without comparing a minimum with its maximum. The renderer type is the exception: it is
 * stored as a name but exchanged with callers as a number, so its two accessors translate.
 */
import { newParticleEmitter } from '../../tables/objectContents';
import { degrees, degreesPerSecond, pixelAcceleration, pixels, seconds } from './numberRows';
import { RecordConfiguration, withDefaults } from './RecordConfiguration';

/**
 * The place of a name here is its number for callers, so the order must match the constants Point,
 * Line and Quad further down: 'Quad' is at place 2, and Quad is 2.
 */
const rendererTypes = ['Point', 'Line', 'Quad'];

/**
 * Names are the keys under which values are saved and found in newParticleEmitter, while labels
 * are only for display and may say something quite different. For 'rendererType', the first text
 * of a choice is stored and the second is shown: picking Circle stores 'Point'.
 */
const rows = withDefaults(newParticleEmitter, [
  {
    name: 'rendererType',
    type: 'choice',
    label: 'Particle type',
    choices: [
      ['Point', 'Circle'],
      ['Line', 'Line'],
      ['Quad', 'Image'],
    ],
  },
  { name: 'rendererParam1', type: 'number', label: 'Size' },
  { name: 'rendererParam2', type: 'number', label: 'Thickness or height' },
  { name: 'particleTexture', type: 'resource', label: 'Image', extraInfo: 'image' },
  { name: 'additive', type: 'boolean', label: 'Additive rendering' },
  { name: 'particleColor1', type: 'color', label: 'Start color', group: 'Color' },
  { name: 'particleColor2', type: 'color', label: 'End color', group: 'Color' },
  { name: 'particleAlpha1', type: 'number', label: 'Start opacity', group: 'Color' },
  { name: 'particleAlpha2', type: 'number', label: 'End opacity', group: 'Color' },
  { name: 'particleSize1', type: 'number', label: 'Start size (in percents)', group: 'Size' },
  { name: 'particleSize2', type: 'number', label: 'End size (in percents)', group: 'Size' },
  {
    name: 'particleAngle1',
    label: 'Minimum rotation speed',
    group: 'Rotation',
    ...degreesPerSecond,
  },
  {
    name: 'particleAngle2',
    label: 'Maximum rotation speed',
    group: 'Rotation',
    ...degreesPerSecond,
  },
  { name: 'particleLifeTimeMin', label: 'Minimum lifetime', group: 'Lifetime', ...seconds },
  { name: 'particleLifeTimeMax', label: 'Maximum lifetime', group: 'Lifetime', ...seconds },
  {
    name: 'flow',
    type: 'number',
    label: 'Flow of particles (particles/seconds)',
    group: 'Emission',
  },
  {
    name: 'tank',
    type: 'number',
    label: 'Number of particles in tank (-1 for infinite)',
    group: 'Emission',
  },
  {
    name: 'maxParticleNb',
    type: 'number',
    label: 'Maximum number of particles displayed',
    group: 'Emission',
  },
  { name: 'zoneRadius', label: 'Radius of the emitter', group: 'Emission', ...pixels },
  { name: 'coneSprayAngle', label: 'Spray cone angle', group: 'Emission', ...degrees },
  { name: 'emitterForceMin', type: 'number', label: 'Minimum emitter force', group: 'Emission' },
  { name: 'emitterForceMax', type: 'number', label: 'Maximum emitter force', group: 'Emission' },
  {
    name: 'jumpForwardInTimeOnCreation',
    label: 'Jump forward in time on creation',
    group: 'Emission',
    ...seconds,
  },
  {
    name: 'destroyWhenNoParticles',
    type: 'boolean',
    label: 'Delete when out of particles',
    group: 'Emission',
  },
  { name: 'particleGravityX', label: 'Gravity on X axis', group: 'Gravity', ...pixelAcceleration },
  {
    name: 'particleGravityY',
    label: 'Gravity on Y axis',
    group: 'Gravity',
    ...pixelAcceleration,
  },
]);

/** An object that emits particles: smoke, sparks, rain... */
export class ParticleEmitterObject extends RecordConfiguration<typeof rows> {
  constructor() {
    super(rows);
  }

  /**
   * The property list presents this as the size of a particle.
   */
  getRendererParam1(): number {
    return this.content.rendererParam1;
  }
  setRendererParam1(value: number): void {
    this.content.rendererParam1 = value;
  }
  /**
   * The property list presents this as a thickness or a height, next to the size in the first
   * parameter.
   */
  getRendererParam2(): number {
    return this.content.rendererParam2;
  }
  setRendererParam2(value: number): void {
    this.content.rendererParam2 = value;
  }
  getParticleTexture(): string {
    return this.content.particleTexture;
  }
  setParticleTexture(value: string): void {
    this.content.particleTexture = value;
  }
  /**
   * There is no setter that takes a boolean: setRenderingAdditive and setRenderingAlpha switch
   * this value on and off.
   */
  isRenderingAdditive(): boolean {
    return this.content.additive;
  }
  getParticleColor1(): string {
    return this.content.particleColor1;
  }
  /**
   * The text is stored without being parsed or checked here.
   */
  setParticleColor1(value: string): void {
    this.content.particleColor1 = value;
  }
  getParticleColor2(): string {
    return this.content.particleColor2;
  }
  setParticleColor2(value: string): void {
    this.content.particleColor2 = value;
  }
  /**
   * The first of a pair: 1 is the value at the start of a particle's life and 2 the one at its
   * end. Colors and sizes are numbered in the same way, but the two angles are a minimum and a
   * maximum.
   */
  getParticleAlpha1(): number {
    return this.content.particleAlpha1;
  }
  setParticleAlpha1(value: number): void {
    this.content.particleAlpha1 = value;
  }
  getParticleAlpha2(): number {
    return this.content.particleAlpha2;
  }
  setParticleAlpha2(value: number): void {
    this.content.particleAlpha2 = value;
  }
  /**
   * In percents, unlike the first renderer parameter: 100 stands for the full size.
   */
  getParticleSize1(): number {
    return this.content.particleSize1;
  }
  setParticleSize1(value: number): void {
    this.content.particleSize1 = value;
  }
  getParticleSize2(): number {
    return this.content.particleSize2;
  }
  setParticleSize2(value: number): void {
    this.content.particleSize2 = value;
  }
  /**
   * Despite the name, this is a rotation speed in degrees per second, and the lower bound of it.
   */
  getParticleAngle1(): number {
    return this.content.particleAngle1;
  }
  setParticleAngle1(value: number): void {
    this.content.particleAngle1 = value;
  }
  /**
   * The upper bound of the rotation speed, not the angle at the end.
   */
  getParticleAngle2(): number {
    return this.content.particleAngle2;
  }
  setParticleAngle2(value: number): void {
    this.content.particleAngle2 = value;
  }
  getParticleLifeTimeMin(): number {
    return this.content.particleLifeTimeMin;
  }
  /**
   * In seconds. The maximum isn't adjusted, so callers that raise the minimum above it must set
   * both.
   */
  setParticleLifeTimeMin(value: number): void {
    this.content.particleLifeTimeMin = value;
  }
  getParticleLifeTimeMax(): number {
    return this.content.particleLifeTimeMax;
  }
  setParticleLifeTimeMax(value: number): void {
    this.content.particleLifeTimeMax = value;
  }
  getFlow(): number {
    return this.content.flow;
  }
  setFlow(value: number): void {
    this.content.flow = value;
  }
  /**
   * A count of particles, where -1 means that the emitter never runs out.
   */
  getTank(): number {
    return this.content.tank;
  }
  setTank(value: number): void {
    this.content.tank = value;
  }
  /**
   * Limits what is displayed at once; the tank is a separate setting that limits the supply.
   */
  getMaxParticleNb(): number {
    return this.content.maxParticleNb;
  }
  setMaxParticleNb(value: number): void {
    this.content.maxParticleNb = value;
  }
  getZoneRadius(): number {
    return this.content.zoneRadius;
  }
  setZoneRadius(value: number): void {
    this.content.zoneRadius = value;
  }
  getConeSprayAngle(): number {
    return this.content.coneSprayAngle;
  }
  setConeSprayAngle(value: number): void {
    this.content.coneSprayAngle = value;
  }
  getEmitterForceMin(): number {
    return this.content.emitterForceMin;
  }
  /**
   * Independent of the maximum, like the lifetimes: each bound is stored alone.
   */
  setEmitterForceMin(value: number): void {
    this.content.emitterForceMin = value;
  }
  getEmitterForceMax(): number {
    return this.content.emitterForceMax;
  }
  setEmitterForceMax(value: number): void {
    this.content.emitterForceMax = value;
  }
  /**
   * A duration in seconds, not a switch.
   */
  getJumpForwardInTimeOnCreation(): number {
    return this.content.jumpForwardInTimeOnCreation;
  }
  setJumpForwardInTimeOnCreation(value: number): void {
    this.content.jumpForwardInTimeOnCreation = value;
  }
  getDestroyWhenNoParticles(): boolean {
    return this.content.destroyWhenNoParticles;
  }
  setDestroyWhenNoParticles(value: boolean): void {
    this.content.destroyWhenNoParticles = value;
  }
  /**
   * An acceleration in pixels, with one value for each axis.
   */
  getParticleGravityX(): number {
    return this.content.particleGravityX;
  }
  setParticleGravityX(value: number): void {
    this.content.particleGravityX = value;
  }
  getParticleGravityY(): number {
    return this.content.particleGravityY;
  }
  setParticleGravityY(value: number): void {
    this.content.particleGravityY = value;
  }
  /**
   * Shares one boolean with setRenderingAlpha, so the last of the two calls wins.
   */
  setRenderingAdditive(): void {
    this.content.additive = true;
  }
  setRenderingAlpha(): void {
    this.content.additive = false;
  }

  /** Circles, lines and images, by the numbers that callers use. */
  static readonly Point = 0;
  /**
   * These numbers are places in rendererTypes: changing one without the other makes callers get a
   * different renderer.
   */
  static readonly Line = 1;
  static readonly Quad = 2;
  /**
   * Gives -1 if the content holds a name that isn't in the list.
   */
  getRendererType(): number {
    return rendererTypes.indexOf(this.content.rendererType);
  }
  setRendererType(type: number): void {
    // A number without a name falls back to the first type: 1 stores 'Line', while 7 or -1 stores
    // 'Point'.
    this.content.rendererType = rendererTypes[type] ?? 'Point';
  }
}
