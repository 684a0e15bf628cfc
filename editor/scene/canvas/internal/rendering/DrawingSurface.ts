import { learnWebGL2Support } from '@foundation/browser/isWebGL2Supported';
import { resetWhenRestored } from '@runtime/drawing/resetWhenRestored';
import { Container, RenderTexture, Ticker, WebGLRenderer } from 'pixi.js';
import {
  DoubleSide,
  ExternalTexture,
  Group,
  HemisphereLight,
  Mesh,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  ShaderMaterial,
  WebGLRenderer as ThreeRenderer,
} from 'three';
// The renderer would load it when it starts, with two requests, one after the other.
import 'pixi.js/browser';
import type { ViewPosition } from '../../../geometry/ViewPosition';

const idleSurfaces: DrawingSurface[] = [];
let hasFirstSurface = false;
const nothing = new Container();

/**
 * A canvas element with a 2D and a 3D renderer that share its WebGL context. Browsers allow few contexts, and a new one
 * costs compiling shaders and uploading textures: editors borrow a surface only while they are shown.
 */
export class DrawingSurface {
  #stage3D: Stage3D | null = null;

  private constructor(private readonly pixi: WebGLRenderer) {}

  /** Makes the first surface before an editor needs it. */
  static prepare(): void {
    if (hasFirstSurface) return;
    DrawingSurface.borrow().then(
      (surface) => surface.giveBack(),
      // The editor that needs it says what is wrong.
      () => {},
    );
  }

  static async borrow(): Promise<DrawingSurface> {
    hasFirstSurface = true;
    for (let surface = idleSurfaces.pop(); surface; surface = idleSurfaces.pop())
      if (!surface.pixi.gl.isContextLost()) return surface;
    const pixi = new WebGLRenderer();
    await pixi.init({
      antialias: false,
      backgroundAlpha: 0,
      powerPreference: 'high-performance',
      // The editor handles the pointer and the keyboard itself.
      eventFeatures: { move: false, globalMove: false, click: false, wheel: false },
      accessibilityOptions: { activateOnTab: false },
    });
    resetWhenRestored(pixi);
    learnWebGL2Support(pixi.gl);
    pixi.events?.setTargetElement(null as never);
    // It would wake the page up 60 times a second, for ever: `endFrame` runs its housekeeping instead.
    Ticker.system.autoStart = false;
    Ticker.system.stop();
    return new DrawingSurface(pixi);
  }

  giveBack(): void {
    this.element.remove();
    // Both renderers remember what they drew last, which would keep a closed project in memory.
    this.drawFlat(nothing);
    this.#stage3D?.forgetObjects();
    idleSurfaces.push(this);
  }

  get element(): HTMLCanvasElement {
    return this.pixi.canvas;
  }

  get canDraw3D(): boolean {
    return this.pixi.context.webGLVersion === 2;
  }

  /** Without a colour, what lies behind the element shows through. */
  beginFrame(view: ViewPosition, pixelRatio: number, backgroundColor: number | null): void {
    const { pixi } = this;
    const [width, height] = [view.getWidth(), view.getHeight()];
    const isResized = Math.abs(pixi.screen.width - width) >= 1 || Math.abs(pixi.screen.height - height) >= 1;
    if (isResized || pixi.resolution !== pixelRatio) pixi.resize(width, height, pixelRatio);
    pixi.render({
      container: nothing,
      clearColor: backgroundColor === null ? [0, 0, 0, 0] : backgroundColor,
    });
  }

  endFrame(): void {
    Ticker.system.update();
  }

  drawFlat(container: Container): void {
    this.pixi.render({ container, clear: false });
  }

  /** The flat drawing lies at depth 0 among the 3D objects. All of it covers what was drawn before. */
  drawIn3D(container: Container, objects: Group, view: ViewPosition, fieldOfView: number): void {
    this.#stage3D ??= new Stage3D(this.pixi);
    this.#stage3D.draw(container, objects, view, fieldOfView);
  }
}

const vertexShader = `
  varying vec2 vUv;
  void main() {
    vUv = uv;
    gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  }`;
const fragmentShader = `
  uniform sampler2D map;
  varying vec2 vUv;
  void main() {
    gl_FragColor = texture2D(map, vUv);
    if (gl_FragColor.a < 0.004) discard;
  }`;

/** The light, the camera and the ground in which one layer after the other is drawn. */
class Stage3D {
  readonly #three: ThreeRenderer;
  readonly #scene = new Scene();
  readonly #camera = new PerspectiveCamera(45, 1, 3, 2000);
  readonly #picture = RenderTexture.create({ width: 1, height: 1 });
  readonly #map = new ExternalTexture();
  readonly #plane = new Mesh(
    new PlaneGeometry(),
    new ShaderMaterial({
      uniforms: { map: { value: this.#map } },
      vertexShader,
      fragmentShader,
      transparent: true,
      premultipliedAlpha: true,
      side: DoubleSide,
    }),
  );

  constructor(private readonly pixi: WebGLRenderer) {
    const context = pixi.gl as WebGL2RenderingContext;
    // The 3D renderer expects a context that nobody has used.
    context.pixelStorei(context.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
    this.#three = new ThreeRenderer({ canvas: pixi.canvas, context });
    this.#three.autoClear = false;
    pixi.resetState();
    resetWhenRestored(pixi);

    const light = new HemisphereLight(0xffffff, 0x000000, Math.PI);
    light.groundColor.setRGB(0.25, 0.25, 0.25);
    light.position.set(0, 0, 1);
    const tilt = new Group().add(light);
    tilt.rotation.x = -Math.PI / 4;
    // The 3D renderer has Y going up.
    this.#scene.scale.y = -1;
    this.#scene.add(tilt, this.#plane);
  }

  draw(container: Container, objects: Group, view: ViewPosition, fieldOfView: number): void {
    const { pixi } = this;
    const picture = this.#picture;
    picture.resize(pixi.screen.width, pixi.screen.height, pixi.resolution);
    pixi.render({ container, target: picture, clear: true, clearColor: [0, 0, 0, 0] });
    this.#map.sourceTexture = pixi.texture.getGlSource(picture.source).texture;
    this.#placeCamera(view, fieldOfView);

    // Both renderers cache the state of the context, which the other one has changed.
    const three = this.#three;
    three.resetState();
    three.setViewport(0, 0, pixi.canvas.width, pixi.canvas.height);
    three.clearDepth();
    this.#scene.add(objects);
    three.render(this.#scene, this.#camera);
    this.#scene.remove(objects);
    three.resetState();
    pixi.resetState();
  }

  forgetObjects(): void {
    this.#three.renderLists.dispose();
  }

  /** At depth 0, the camera sees exactly what the flat view shows. */
  #placeCamera(view: ViewPosition, fieldOfView: number): void {
    const area = view.getVisibleArea();
    const distance = area.height() / 2 / Math.tan((fieldOfView * Math.PI) / 360);
    const camera = this.#camera;
    camera.fov = fieldOfView;
    camera.aspect = area.width() / area.height();
    // The near plane follows the distance, or far zooms would leave no precision for depths.
    camera.near = Math.max(Math.min(3, distance / 2), distance / 100);
    camera.far = distance + 2000;
    camera.position.set(area.centerX(), -area.centerY(), distance);
    camera.updateProjectionMatrix();
    this.#plane.position.set(area.centerX(), area.centerY(), 0);
    this.#plane.scale.set(area.width(), area.height(), 1);
  }
}
