import type { Effect } from '@runtime/engine';
import { type LayerRenderer3D, type RunningEffect3D, registerEffect3D } from '@runtime/three';
import { CubeTexture, SRGBColorSpace } from 'three';

/** In the order of the renderer: X+, X-, Y+, Y-, Z+, Z-. */
const faces = ['right', 'left', 'top', 'bottom', 'front', 'back'].map((face) => `${face}FaceResourceName`);

/** The faces of a cube have to be as large as each other. */
function fitFace(image: CanvasImageSource, size: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = size;
  canvas.getContext('2d')?.drawImage(image, 0, 0, size, size);
  return canvas;
}

/** Pictures on the inside of a cube without end around the scene, which also lights it. */
class Skybox implements RunningEffect3D {
  readonly isSeenAlone = true;
  private texture: CubeTexture | null = null;
  private shown = '';

  constructor(private readonly layer: LayerRenderer3D) {}

  apply(effect: Effect): void {
    const { scene } = this.layer;
    this.showImages(faces.map((face) => effect.texts[face] ?? ''));
    scene.backgroundIntensity = effect.numbers['backgroundIntensity'] ?? 1;
    scene.environmentIntensity = effect.numbers['environmentIntensity'] ?? 1;
    // Cube maps have Y going up. The older way to lay them left the turning to whoever made the images.
    const tilt = effect.texts['top'] === 'Z+' ? Math.PI / 2 : 0;
    scene.backgroundRotation.x = tilt;
    scene.environmentRotation.x = tilt;
  }
  private showImages(names: readonly string[]): void {
    const key = names.join('\n');
    if (key === this.shown) return;
    this.remove();
    this.shown = key;
    if (names.every((name) => name === '')) return;
    const { images } = this.layer.gameRenderer;
    const textures = names.map((name) => images.get(name));
    const size = Math.max(...textures.map(({ width, height }) => Math.max(width, height)));
    this.texture = new CubeTexture(
      textures.map(({ source }) => fitFace(source.resource as CanvasImageSource, size)),
    );
    this.texture.colorSpace = SRGBColorSpace;
    this.texture.needsUpdate = true;
    this.layer.scene.background = this.texture;
    this.layer.scene.environment = this.texture;
  }

  remove(): void {
    const { scene } = this.layer;
    if (this.texture && scene.background === this.texture) {
      scene.background = null;
      scene.environment = null;
    }
    this.texture?.dispose();
    this.texture = null;
    this.shown = '';
  }
}

registerEffect3D('Scene3D::Skybox', (layer) => new Skybox(layer));
