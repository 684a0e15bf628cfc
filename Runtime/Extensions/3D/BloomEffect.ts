import { type ImageInput, type ImagePass, registerEffect3D, ShaderPass } from '@runtime/three';
import { Vector2, type WebGLRenderer, type WebGLRenderTarget } from 'three';
import { UnrealBloomPass } from 'three/examples/jsm/postprocessing/UnrealBloomPass.js';

/** Adds the glow to a copy of the image. */
class BloomPass implements ImagePass {
  readonly bloom = new UnrealBloomPass(new Vector2(1, 1), 0.5, 0.4, 0.85);
  private readonly copy = new ShaderPass({}, '');

  render(three: WebGLRenderer, input: ImageInput, output: WebGLRenderTarget): void {
    this.copy.render(three, input, output);
    const { x, y } = this.bloom.resolution;
    if (x !== input.width || y !== input.height) {
      this.bloom.resolution.set(input.width, input.height);
      this.bloom.setSize(input.width, input.height);
    }
    this.bloom.render(three, output, output, 0, false);
  }
  dispose(): void {
    this.copy.dispose();
    this.bloom.dispose();
  }
}

registerEffect3D('Scene3D::Bloom', () => {
  const pass = new BloomPass();
  return {
    pass,
    apply({ numbers }) {
      pass.bloom.strength = numbers['strength'] ?? 0.5;
      pass.bloom.radius = numbers['radius'] ?? 0.4;
      pass.bloom.threshold = numbers['threshold'] ?? 0.85;
    },
    remove: () => pass.dispose(),
  };
});
