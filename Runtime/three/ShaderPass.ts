/*
 * Turns a snippet of GLSL into a full-screen pass. The constructor wraps the snippet in a shader
 * that divides colour by alpha before it and multiplies again after it, so the snippet sees plain
 * linear colour. Each render then binds the current image and depth and fills the output.
 */
import { type IUniform, ShaderMaterial, type WebGLRenderer, type WebGLRenderTarget } from 'three';
import { FullScreenQuad } from 'three/examples/jsm/postprocessing/Pass.js';
import type { ImageInput, ImagePass } from './LayerPicture';

/**
 * The positions are taken as clip coordinates, so no camera has a part in it.
 */
export const fullScreenVertexShader = `
  varying vec2 vUv;
  void main() {
    vUv = uv;
    gl_Position = vec4(position.xy, 1.0, 1.0);
  }`;

/** Conversions to sRGB, for what should look perceptually even. Buffers hold linear colour. */
const colorFunctions = `
  vec3 toDisplay(vec3 light) { return sRGBTransferOETF(vec4(light, 1.0)).rgb; }
  vec3 toLight(vec3 display) { return sRGBTransferEOTF(vec4(max(display, 0.0), 1.0)).rgb; }`;

/**
 * A single-pass post-processing effect. Its shader reads the image so far from `map` and the depth from `depth`, and
 * changes `color`, the linear colour at `vUv`.
 */
export class ShaderPass implements ImagePass {
  readonly uniforms: Record<string, IUniform>;
  private readonly quad: FullScreenQuad;

  /**
   * Extra uniforms get values here but no GLSL declarations: those belong in the functions text.
   * Where alpha is 0, the colour is written without multiplying, so a change can add light to
   * transparent pixels.
   */
  constructor(uniforms: Record<string, unknown>, change: string, functions = '') {
    const material = new ShaderMaterial({
      uniforms: Object.fromEntries(
        Object.entries({ map: null, depth: null, ...uniforms }).map(([name, value]) => [name, { value }]),
      ),
      vertexShader: fullScreenVertexShader,
      fragmentShader: `
        uniform sampler2D map;
        uniform sampler2D depth;
        varying vec2 vUv;
        ${colorFunctions}
        ${functions}
        void main() {
          vec4 color = texture2D(map, vUv);
          if (color.a > 0.0) color.rgb /= color.a;
          ${change}
          gl_FragColor = vec4(color.rgb * (color.a > 0.0 ? color.a : 1.0), color.a);
        }`,
      depthTest: false,
      depthWrite: false,
    });
    this.uniforms = material.uniforms;
    this.quad = new FullScreenQuad(material);
  }

  set(name: string, value: unknown): void {
    // The name has to be one the constructor received, or map or depth; another one throws.
    this.uniforms[name]!.value = value;
  }
  render(three: WebGLRenderer, { color, depth }: ImageInput, output: WebGLRenderTarget): void {
    this.set('map', color);
    this.set('depth', depth);
    three.setRenderTarget(output);
    // Needs no clear: the quad covers the whole output, and an opaque material overwrites what the
    // buffer held.
    this.quad.render(three);
  }
  dispose(): void {
    this.quad.material.dispose();
    this.quad.dispose();
  }
}
