import type { ParticleEmitterObject } from '@core/library';
import { colorStringToHexNumber } from '@foundation/colors';
import { Graphics } from 'pixi.js';
import { RenderedInstance } from '../../RenderedInstance';

const radius = 64;

/** Shows the cone into which the particles fly. */
export class RenderedParticleEmitterInstance extends RenderedInstance<ParticleEmitterObject> {
  private readonly cone = this.setCanvasObject(new Graphics());
  /** What the cone was drawn from. */
  private look = '';

  override update(): void {
    const { cone, _instance: instance, _associatedObjectConfiguration: emitter } = this;
    cone.position.set(instance.getX(), instance.getY());
    cone.rotation = RenderedInstance.toRad(instance.getAngle());
    cone.alpha = this.getAlpha();

    const spread = RenderedInstance.toRad(emitter.getConeSprayAngle() / 2);
    const firstColor = colorStringToHexNumber(emitter.getParticleColor1()) & 0xffffff;
    const lastColor = colorStringToHexNumber(emitter.getParticleColor2()) & 0xffffff;
    const look = `${spread} ${firstColor} ${lastColor}`;
    if (look === this.look) return;
    this.look = look;
    cone.clear();
    for (const angle of [-spread, spread])
      cone.moveTo(0, 0).lineTo(radius * Math.cos(angle), radius * Math.sin(angle));
    cone.stroke({ width: 3, color: lastColor }).circle(0, 0, 8).fill(firstColor);
  }

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this.cone.destroy();
  }

  override getOriginX(): number {
    return this.getWidth() / 2;
  }
  override getOriginY(): number {
    return this.getHeight() / 2;
  }
  override getDefaultWidth(): number {
    return 2 * radius;
  }
  override getDefaultHeight(): number {
    return 2 * radius;
  }
}
