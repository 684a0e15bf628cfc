import { drawPixels, getDrawable } from '@runtime/drawing/pixels';
import { type Effect, readColor } from '@runtime/engine';
import { type LayerRenderer3D, type RunningEffect3D, registerEffect3D } from '@runtime/three';
import type { TextureSource } from 'pixi.js';
import { EquirectangularReflectionMapping, SRGBColorSpace, Texture } from 'three';
import { skyEffectType } from './internal/looks';

/** Enough for a gradient, and for the lighting, which is slow to compute from a large image. */
const smallWidth = 256;
const largestWidth = 4096;

const toCss = (color = '') => `#${readColor(color).toString(16).padStart(6, '0')}`;

/** A panorama around the scene, which also lights it: an image, or else a gradient. */
class LookSky implements RunningEffect3D {
  readonly isSeenAlone = true;
  private background: Texture | null = null;
  private light: Texture | null = null;
  private shown = '';
  private source: TextureSource | null = null;

  constructor(private readonly layer: LayerRenderer3D) {}

  apply({ texts, numbers, booleans }: Effect): void {
    const { scene } = this.layer;
    const key = JSON.stringify([texts, booleans]);
    const source = texts['image'] ? this.layer.gameRenderer.images.get(texts['image']).source : null;
    // A changed file is another source.
    if (key !== this.shown || source !== this.source) {
      this.remove();
      this.shown = key;
      this.source = source;
      scene.environment = this.light = this.paint(texts, smallWidth, 0.35);
      if (booleans['isSeen']) scene.background = this.background = this.paint(texts, largestWidth);
    }
    // Another sky that had taken its place may be gone.
    scene.background ??= this.background;
    scene.environment ??= this.light;
    scene.backgroundIntensity = 1;
    scene.environmentIntensity = numbers['environmentIntensity'] ?? 1;
    // Panoramas have Y going up.
    scene.backgroundRotation.x = scene.environmentRotation.x = Math.PI / 2;
  }

  private paint({ horizon, zenith }: Effect['texts'], widest: number, saturation = 1): Texture {
    const { source } = this;
    const width = Math.min(widest, Math.max(smallWidth, source?.pixelWidth ?? 0));
    const height = width / 2;
    const pixels = drawPixels(width, height, (context) => {
      // A sky's full colour would tint every object.
      context.filter = `saturate(${saturation})`;
      if (source) context.drawImage(getDrawable(source), 0, 0, width, height);
      else {
        const gradient = context.createLinearGradient(0, height * 0.25, 0, height * 0.49);
        gradient.addColorStop(0, toCss(zenith));
        gradient.addColorStop(1, toCss(horizon));
        context.fillStyle = gradient;
        context.fillRect(0, 0, width, height);
      }
    });
    const texture = new Texture(pixels, EquirectangularReflectionMapping);
    texture.needsUpdate = true;
    texture.colorSpace = SRGBColorSpace;
    return texture;
  }

  remove(): void {
    const { scene } = this.layer;
    // Another sky may have taken its place.
    if (scene.background === this.background) scene.background = null;
    if (scene.environment === this.light) scene.environment = null;
    this.background?.dispose();
    this.light?.dispose();
    this.background = this.light = null;
  }
}

registerEffect3D(skyEffectType, (layer) => new LookSky(layer));
