/** A page that draws the first scene of a project with the editor's renderers, as seen from above. For tests. */
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { notifyResourceExternallyChanged } from '@editor/resources/resourcesWatcher';
import type { JsExtension } from '@runtime/Extensions/JsExtension';
import { Container, WebGLRenderer as PixiRenderer } from 'pixi.js';
import { AmbientLight, OrthographicCamera, Scene, WebGLRenderer } from 'three';
import { CanvasResourcesLoader } from '../CanvasResourcesLoader';
import type { InstanceRenderer } from '../InstanceRenderer';
import { createNewInstanceRenderer } from '../instanceRenderers';
import { loadedProjects, releaseCanvasResources } from '../loadedProjects';
import { ObjectsRenderingService } from '../ObjectsRenderingService';

globalThis.vn = createCoreLibrary();
const modules = import.meta.glob<JsExtension>('../../../Runtime/Extensions/*/JsExtension.ts', {
  eager: true,
});
// The texts of the extensions stay untranslated. This loop runs while the module loads, so the
// types and renderers are registered before `open` can be called.
for (const module of Object.values(modules)) {
  vn.loadExtension((text) => text, vn, vn.JsPlatform.get(), module);
  module.registerInstanceRenderers?.(ObjectsRenderingService);
}

const pixi = new PixiRenderer();
/**
 * Initialization is asynchronous; `draw` awaits this promise before it renders.
 */
const pixiReady = pixi.init({ backgroundAlpha: 0 });
const three = new WebGLRenderer({ alpha: true, antialias: true });
const stage = new Container();
const scene = new Scene().add(new AmbientLight());
// In three.js Y points up, in a scene of the editor down. What lies at y = 100 is drawn at -100,
// where the camera in `draw` looks.
scene.scale.y = -1;

let project: Project;
let renderers: InstanceRenderer[] = [];

/**
 * Replaces `project` and `renderers`, while the stage and the 3D scene are shared. Call `close`
 * before opening another project, or the objects of the former one stay in the picture.
 */
function open(data: JsonRecord): void {
  project = vn.ProjectHelper.createNewVNRTProject();
  project.load(data);
  const layout = project.getLayoutAt(0);
  renderers = layout.getInitialInstances().instances.map((instance) => {
    const configuration = layout.getObjects().getObject(instance.objectName).getConfiguration();
    return createNewInstanceRenderer(project, instance, configuration, stage, scene);
  });
}

/**
 * The project goes last: the renderers and the caches are cleared while it still exists.
 */
function close(): void {
  for (const renderer of renderers) renderer.onRemovedFromScene();
  releaseCanvasResources(project);
  project.delete();
}

/** Returns a PNG data URL, once every file is loaded or has failed. */
async function draw(): Promise<string> {
  await pixiReady;
  // Updated twice: the first round lets the renderers ask for their files, and the one after the
  // wait draws with what was loaded.
  for (const renderer of renderers) renderer.update();
  // `peek` starts no load, so this waits only for files that were asked for. Failed ones settle
  // too.
  for (const { name } of project.getResourcesManager().resources)
    for (const cache of loadedProjects.get(project)?.caches ?? []) await cache.peek(name)?.settled;
  for (const renderer of renderers) {
    renderer.update();
    // The game has no footprints.
    renderer.getCanvasObject()!.visible = !renderer.isRenderedIn3D();
  }

  const width = project.getGameResolutionWidth();
  const height = project.getGameResolutionHeight();
  pixi.resize(width, height);
  pixi.render(stage);
  // One unit is one pixel. From z = 1000, with a near plane of 1 and a far plane of 2000, the
  // camera sees what lies between z = 999 and z = -1000.
  const camera = new OrthographicCamera(0, width, 0, -height, 1, 2000);
  camera.position.z = 1000;
  three.setSize(width, height);
  three.render(scene, camera);

  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d')!;
  // The same gray as the 0x80 that `compare` takes for background.
  context.fillStyle = '#808080';
  context.fillRect(0, 0, width, height);
  // Nothing may be awaited between rendering and this copy, as a WebGL canvas can lose its picture
  // once the browser has shown it. The 3D picture covers the 2D one.
  for (const picture of [pixi.canvas, three.domElement]) context.drawImage(picture, 0, 0);
  return canvas.toDataURL();
}

async function readPixels(url: string): Promise<ImageData> {
  const picture = await createImageBitmap(await (await fetch(url)).blob());
  const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!;
  context.drawImage(picture, 0, 0);
  return context.getImageData(0, 0, picture.width, picture.height);
}

/** For each square of two pictures, row by row: how many pixels aren't background, and how many differ. */
async function compare(urls: [string, string], cellSize: number) {
  // Both pictures need the same size, and `cellSize` has to divide the width, or the indices below
  // aren't whole numbers.
  const [{ data, width }, other] = await Promise.all([readPixels(urls[0]), readPixels(urls[1])]);
  const cells: { drawn: number; different: number }[] = [];
  for (let pixel = 0; pixel < data.length / 4; pixel++) {
    // In a picture 640 wide with cells of 128, pixel 82,000 is in row 128 and column 80: 1 × 5 + 0
    // makes cell 5, the first of the second row.
    const index =
      Math.floor(pixel / width / cellSize) * (width / cellSize) + Math.floor((pixel % width) / cellSize);
    cells[index] ??= { drawn: 0, different: 0 };
    const channels = [pixel * 4, pixel * 4 + 1, pixel * 4 + 2];
    // Looks at the first picture only, and forgives a difference of 2: a channel of 130 is still
    // background, 131 is drawn.
    if (channels.some((at) => Math.abs(data[at]! - 0x80) > 2)) cells[index].drawn++;
    // Small differences, as at smoothed edges, don't count: 100 against 124 is the same, 125 is
    // not.
    if (channels.some((at) => Math.abs(data[at]! - other.data[at]!) > 24)) cells[index].different++;
  }
  return cells;
}

export const drawingPage = {
  open,
  close,
  draw,
  compare,
  notifyResourceExternallyChanged,
  // A function, since `open` assigns a new project each time.
  getProject: () => project,
  getBoxes: () =>
    renderers.map((renderer) => [
      renderer.getOriginX(),
      renderer.getOriginY(),
      renderer.getWidth(),
      renderer.getHeight(),
      renderer.getDepth(),
    ]),
  /** The color at a point of a picture, as red, green and blue. */
  async getColor(url: string, x: number, y: number): Promise<number[]> {
    const { data, width } = await readPixels(url);
    // Expects whole coordinates. At (10, 2) in a picture 640 wide, the color starts at (2 × 640 +
    // 10) × 4 = 5160; the alpha after it is left out.
    return [...data.subarray((y * width + x) * 4, (y * width + x) * 4 + 3)];
  },
  getProblem: (resourceName: string) => CanvasResourcesLoader.getLoadingProblem(project, resourceName),
  /** What is held on the graphics card and in the document. */
  countAllocations: () => ({
    textures2D: pixi.texture.managedTextures.filter(Boolean).length,
    ...three.info.memory,
    fonts: document.fonts.size,
    displayObjects: stage.children.length + scene.children.length,
  }),
};
// Lets scripts that are evaluated in the page reach these functions without an import.
Object.assign(globalThis, { drawingPage });
