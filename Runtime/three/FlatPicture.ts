/*
 * Carries 2D objects into a 3D scene without copying pixels. Each draw renders a Pixi container
 * into a texture, hands the GL texture behind it to three, and fits a plane to the view it was
 * rendered from. This works only because both renderers share one WebGL context. The draw has to
 * come before the 3D scene is rendered, or the plane shows the previous picture.
 */
import { type Container, RenderTexture } from 'pixi.js';
import { DoubleSide, ExternalTexture, Mesh, PlaneGeometry, ShaderMaterial } from 'three';
import { toRadians } from '../engine';
import type { FlatView } from '../pixi';
import type { ThreeGameRenderer } from './ThreeGameRenderer';

/** The texture is in sRGB; later passes may need linear colour instead. */
const fragmentShader = `
  uniform sampler2D map;
  varying vec2 vUv;
  void main() {
    gl_FragColor = texture2D(map, vUv);
    if (gl_FragColor.a < 0.004) discard;
    gl_FragColor.rgb = sRGBTransferEOTF(vec4(gl_FragColor.rgb / gl_FragColor.a, 1.0)).rgb;
    #include <colorspace_fragment>
    gl_FragColor.rgb *= gl_FragColor.a;
  }`;
const vertexShader = `
  varying vec2 vUv;
  void main() {
    vUv = uv;
    gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  }`;

/** The 2D objects of a layer, rendered into a texture that is on the ground of its 3D scene. */
export class FlatPicture {
  /**
   * Made at the first draw, when the resolution is read.
   */
  private picture: RenderTexture | null = null;
  private readonly map = new ExternalTexture();
  readonly mesh: Mesh<PlaneGeometry, ShaderMaterial>;

  constructor(private readonly renderer: ThreeGameRenderer) {
    const material = new ShaderMaterial({
      uniforms: { map: { value: this.map } },
      vertexShader,
      fragmentShader,
      transparent: true,
      premultipliedAlpha: true,
      side: DoubleSide,
    });
    this.mesh = new Mesh(new PlaneGeometry(), material);
  }

  /** Renders the view from there, and positions the plane to match. */
  draw(container: Container, { x, y, zoom }: FlatView, rotation: number): void {
    const { game, renderer: pixi } = this.renderer;
    const width = game.getResolutionWidth();
    const height = game.getResolutionHeight();
    this.picture ??= RenderTexture.create({ width, height });
    if (this.picture.width !== width || this.picture.height !== height) this.picture.resize(width, height);
    // Clears to full transparency, so that the ground and whatever is below show through where no
    // object is.
    pixi.render({ container, target: this.picture, clear: true, clearColor: [0, 0, 0, 0] });
    // Looked up again at each draw, because a resize can put another GL texture behind the same
    // source.
    this.map.sourceTexture = pixi.texture.getGlSource(this.picture.source).texture;
    this.mesh.position.set(x, y, 0);
    this.mesh.rotation.z = toRadians(rotation);
    // The plane geometry measures 1 by 1, so the scale is its size: 800 by 600 pixels at zoom 2
    // cover 400 by 300 units.
    this.mesh.scale.set(width / zoom, height / zoom, 1);
  }

  destroy(): void {
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
    // Passing true destroys the texture's source too, which nothing else here would free.
    this.picture?.destroy(true);
  }
}
