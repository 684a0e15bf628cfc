import { drawPixels, getDrawable } from '@runtime/drawing/pixels';
import type { Effect } from '@runtime/engine';
import { type LayerRenderer3D, type RunningEffect3D, registerEffect3D } from '@runtime/three';
import { CubeTexture, SRGBColorSpace } from 'three';

/** In the order of the renderer: X+, X-, Y+, Y-, Z+, Z-. */
const faces = ['right', 'left', 'top', 'bottom', 'front', 'back'].map((face) => `${face}FaceResourceName`);

/** The faces of a cube map must all have the same size. */
function makeCube(images: readonly CanvasImageSource[], size: number): CubeTexture {
  const texture = new CubeTexture(
    images.map((image) => drawPixels(size, size, (context) => context.drawImage(image, 0, 0, size, size))),
  );
  texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  return texture;
}
/** The environment lighting needs no detail, and is slow to compute from large images. */
const largestLight = 128;

/** Images on the inside of an infinite cube around the scene, which also light it. */
class Skybox implements RunningEffect3D {
  readonly isSeenAlone = true;
  private background: CubeTexture | null = null;
  private light: CubeTexture | null = null;
  private shown: readonly unknown[] = [];

  constructor(private readonly layer: LayerRenderer3D) {}

  apply(effect: Effect): void {
    const { scene } = this.layer;
    this.showImages(faces.map((face) => effect.texts[face] ?? ''));
    // Another skybox that had taken its place may be gone.
    scene.background ??= this.background;
    scene.environment ??= this.light;
    scene.backgroundIntensity = effect.numbers['backgroundIntensity'] ?? 1;
    scene.environmentIntensity = effect.numbers['environmentIntensity'] ?? 1;
    // Cube maps have Y going up. The legacy layout left the rotation to the images' author.
    const tilt = effect.texts['top'] === 'Z+' ? Math.PI / 2 : 0;
    scene.backgroundRotation.x = tilt;
    scene.environmentRotation.x = tilt;
  }
  private showImages(names: readonly string[]): void {
    const { images } = this.layer.gameRenderer;
    const textures = names.some((name) => name !== '') ? names.map((name) => images.get(name)) : [];
    // A changed file is another texture.
    if (textures.length === this.shown.length && textures.every((each, index) => each === this.shown[index]))
      return;
    this.remove();
    this.shown = textures;
    if (textures.length === 0) return;
    const size = Math.max(...textures.map(({ width, height }) => Math.max(width, height)));
    const pictures = textures.map(({ source }) => getDrawable(source));
    this.background = makeCube(pictures, size);
    this.light = makeCube(pictures, Math.min(size, largestLight));
    this.layer.scene.background = this.background;
    this.layer.scene.environment = this.light;
  }

  remove(): void {
    const { scene } = this.layer;
    // Another skybox may have taken its place.
    if (scene.background === this.background) scene.background = null;
    if (scene.environment === this.light) scene.environment = null;
    this.background?.dispose();
    this.light?.dispose();
    this.background = this.light = null;
    this.shown = [];
  }
}

registerEffect3D('Scene3D::Skybox', (layer) => new Skybox(layer));
