/*
 * Draws a layer off screen so that effects can change its image before it is shown. The scene goes
 * into a half-float target with a depth texture, each pass reads the colour of the one before it,
 * and the last result is blended over the screen. Colours travel as linear light multiplied by
 * alpha, and only the final step converts them for display.
 */
import {
  CustomBlending,
  DepthTexture,
  HalfFloatType,
  OneFactor,
  OneMinusSrcAlphaFactor,
  ShaderMaterial,
  type Texture,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { FullScreenQuad } from 'three/examples/jsm/postprocessing/Pass.js';
import { fullScreenVertexShader } from './ShaderPass';

/** The input of a post-processing effect: the layer's colour so far, and its depth. */
export interface ImageInput {
  color: Texture;
  /**
   * Stays the depth of the scene for all passes, since the buffers they write to have none.
   */
  depth: Texture;
  width: number;
  height: number;
}

/** Renders a pass from the previous one. */
export interface ImagePass {
  /**
   * An implementation has to select the output as render target itself; the caller only hands it
   * over.
   */
  render(three: WebGLRenderer, input: ImageInput, output: WebGLRenderTarget): void;
  dispose(): void;
}

/** Composites linear colour onto the screen. */
const makeShowMaterial = () =>
  new ShaderMaterial({
    uniforms: { map: { value: null } },
    vertexShader: fullScreenVertexShader,
    fragmentShader: `
      uniform sampler2D map;
      varying vec2 vUv;
      void main() {
        gl_FragColor = texture2D(map, vUv);
        if (gl_FragColor.a > 0.0) gl_FragColor.rgb /= gl_FragColor.a;
        #include <colorspace_fragment>
        if (gl_FragColor.a > 0.0) gl_FragColor.rgb *= gl_FragColor.a;
      }`,
    depthTest: false,
    depthWrite: false,
    transparent: true,
    blending: CustomBlending,
    blendSrc: OneFactor,
    blendDst: OneMinusSrcAlphaFactor,
  });

/** The render target of a layer with post-processing effects. */
export class LayerPicture {
  private readonly scene: WebGLRenderTarget;
  /** Ping-pong buffers: effects write to one while they read the other. */
  private readonly steps: [WebGLRenderTarget, WebGLRenderTarget];
  private readonly show = new FullScreenQuad(makeShowMaterial());

  /**
   * All targets start at 1 by 1 and get their real size in the draw. Only the scene target is
   * multisampled, as the passes work on finished images.
   */
  constructor(isAntialiased: boolean) {
    const depthTexture = new DepthTexture(1, 1);
    this.scene = new WebGLRenderTarget(1, 1, {
      type: HalfFloatType,
      depthTexture,
      samples: isAntialiased ? 4 : 0,
    });
    const options = { type: HalfFloatType, depthBuffer: false };
    this.steps = [new WebGLRenderTarget(1, 1, options), new WebGLRenderTarget(1, 1, options)];
  }

  draw(
    three: WebGLRenderer,
    { width, height }: { width: number; height: number },
    passes: readonly ImagePass[],
    drawScene: () => void,
  ): void {
    for (const target of [this.scene, ...this.steps]) target.setSize(width, height);
    three.setRenderTarget(this.scene);
    // Starts from transparent black, so that pixels the scene leaves empty let the layers below
    // through.
    three.setClearColor(0, 0);
    three.clear();
    drawScene();
    let color = this.scene.texture;
    for (const [index, pass] of passes.entries()) {
      // With three passes the outputs are buffers 0, 1 and 0, read from the scene, buffer 0 and
      // buffer 1. No pass reads the texture it writes, which WebGL doesn't allow.
      const output = this.steps[index % 2]!;
      pass.render(three, { color, depth: this.scene.depthTexture!, width, height }, output);
      color = output.texture;
    }
    // Null stands for the screen. It isn't cleared, because the layers below are already on it.
    three.setRenderTarget(null);
    (this.show.material as ShaderMaterial).uniforms['map']!.value = color;
    this.show.render(three);
  }

  dispose(): void {
    for (const target of [this.scene, ...this.steps]) target.dispose();
    // The quad's own dispose doesn't free the material.
    this.show.material.dispose();
    this.show.dispose();
  }
}
