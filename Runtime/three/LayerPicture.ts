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

/** What an image effect gets: the light that the layer gives so far, and how far away everything is. */
export interface ImageInput {
  color: Texture;
  depth: Texture;
  width: number;
  height: number;
}

/** Makes a picture out of the one before it. */
export interface ImagePass {
  render(three: WebGLRenderer, input: ImageInput, output: WebGLRenderTarget): void;
  dispose(): void;
}

const vertexShader = `
  varying vec2 vUv;
  void main() {
    vUv = uv;
    gl_Position = vec4(position.xy, 1.0, 1.0);
  }`;

/** Puts light on the screen, over what is there. */
const makeShowMaterial = () =>
  new ShaderMaterial({
    uniforms: { map: { value: null } },
    vertexShader,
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

/** The picture of a layer whose image effects work on it before it reaches the screen. */
export class LayerPicture {
  private readonly scene: WebGLRenderTarget;
  private from: WebGLRenderTarget;
  private to: WebGLRenderTarget;
  private readonly show = new FullScreenQuad(makeShowMaterial());

  constructor(isAntialiased: boolean) {
    const depthTexture = new DepthTexture(1, 1);
    this.scene = new WebGLRenderTarget(1, 1, {
      type: HalfFloatType,
      depthTexture,
      samples: isAntialiased ? 4 : 0,
    });
    const options = { type: HalfFloatType, depthBuffer: false };
    this.from = new WebGLRenderTarget(1, 1, options);
    this.to = new WebGLRenderTarget(1, 1, options);
  }

  draw(
    three: WebGLRenderer,
    { width, height }: { width: number; height: number },
    passes: readonly ImagePass[],
    drawScene: () => void,
  ): void {
    for (const target of [this.scene, this.from, this.to]) target.setSize(width, height);
    three.setRenderTarget(this.scene);
    three.setClearColor(0, 0);
    three.clear();
    drawScene();
    let color = this.scene.texture;
    for (const pass of passes) {
      pass.render(three, { color, depth: this.scene.depthTexture!, width, height }, this.to);
      color = this.to.texture;
      [this.from, this.to] = [this.to, this.from];
    }
    three.setRenderTarget(null);
    (this.show.material as ShaderMaterial).uniforms['map']!.value = color;
    this.show.render(three);
  }

  dispose(): void {
    for (const target of [this.scene, this.from, this.to]) target.dispose();
    this.show.material.dispose();
    this.show.dispose();
  }
}

/** An image effect that looks at each pixel alone: `change` turns `color`, which is light, into another one. */
export class ShaderPass implements ImagePass {
  readonly uniforms: ShaderMaterial['uniforms'];
  private readonly quad: FullScreenQuad;

  constructor(uniforms: Record<string, unknown>, change: string, functions = '') {
    const material = new ShaderMaterial({
      uniforms: {
        map: { value: null },
        depth: { value: null },
        ...Object.fromEntries(Object.entries(uniforms).map(([name, value]) => [name, { value }])),
      },
      vertexShader,
      fragmentShader: `
        uniform sampler2D map;
        uniform sampler2D depth;
        varying vec2 vUv;
        ${functions}
        void main() {
          vec4 color = texture2D(map, vUv);
          ${change}
          gl_FragColor = color;
        }`,
      depthTest: false,
      depthWrite: false,
    });
    this.uniforms = material.uniforms;
    this.quad = new FullScreenQuad(material);
  }

  render(three: WebGLRenderer, { color, depth }: ImageInput, output: WebGLRenderTarget): void {
    this.uniforms['map']!.value = color;
    this.uniforms['depth']!.value = depth;
    three.setRenderTarget(output);
    this.quad.render(three);
  }
  dispose(): void {
    this.quad.material.dispose();
    this.quad.dispose();
  }
}
