import { Particle, ParticleContainer, Texture } from 'pixi.js';
import { drawPixels, makePixelSource } from '../../drawing/pixels';
import { mixColors, type ParticleEmitterRuntimeObject, toRadians } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

const circleRadius = 32;
let circle: Texture | undefined;
/** One circle texture is shared by all emitters. */
function getCircle(): Texture {
  if (circle && !circle.destroyed) return circle;
  const pixels = drawPixels(circleRadius * 2, circleRadius * 2, (context) => {
    context.fillStyle = '#fff';
    context.arc(circleRadius, circleRadius, circleRadius - 1, 0, Math.PI * 2);
    context.fill();
  });
  circle = new Texture({ source: makePixelSource(pixels, { autoGenerateMipmaps: true }) });
  return circle;
}

export class ParticleEmitterRenderer extends PixiObjectRenderer<
  ParticleEmitterRuntimeObject,
  ParticleContainer
> {
  private readonly spare: Particle[] = [];

  constructor(object: ParticleEmitterRuntimeObject, surroundings: Surroundings) {
    const dynamicProperties = { vertex: true, position: true, rotation: true, color: true };
    super(object, surroundings, new ParticleContainer({ dynamicProperties }));
    this.view.blendMode = object.settings.additive ? 'add' : 'normal';
  }

  private getLook(): { texture: Texture; width: number; height: number } {
    const { rendererType, rendererParam1, rendererParam2, particleTexture } = this.object.settings;
    if (rendererType === 'Point')
      return { texture: getCircle(), width: rendererParam1 * 2, height: rendererParam1 * 2 };
    const isImage = rendererType === 'Quad';
    const texture = isImage ? this.surroundings.gameRenderer.images.get(particleTexture) : Texture.WHITE;
    return { texture, width: rendererParam1, height: rendererParam2 };
  }

  protected updateView(): void {
    const { object, view, spare } = this;
    const { settings, particles } = object;
    const { texture, width, height } = this.getLook();
    const shown = view.particleChildren;
    const hasNewCount = shown.length !== particles.length || view.texture !== texture;
    while (shown.length > particles.length) spare.push(shown.pop() as Particle);
    while (shown.length < particles.length)
      shown.push(spare.pop() ?? new Particle({ texture, anchorX: 0.5, anchorY: 0.5 }));
    view.texture = texture;

    particles.forEach((particle, index) => {
      const picture = shown[index] as Particle;
      const part = particle.age / particle.lifetime;
      const size = (settings.particleSize1 + (settings.particleSize2 - settings.particleSize1) * part) / 100;
      const opacity = settings.particleAlpha1 + (settings.particleAlpha2 - settings.particleAlpha1) * part;
      picture.texture = texture;
      picture.x = particle.x;
      picture.y = particle.y;
      picture.scaleX = (width / texture.width) * size;
      picture.scaleY = (height / texture.height) * size;
      picture.rotation = toRadians(particle.angle);
      picture.tint = mixColors(object.startColor, object.endColor, part);
      picture.alpha = Math.min(1, Math.max(0, opacity / 255));
    });
    if (hasNewCount) view.update();
  }
  /** The particles are on the layer, not on the object. */
  override place(): void {}
}
