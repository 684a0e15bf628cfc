/**
 * The one place where resources become what the editor's canvases draw: each file is fetched once and shared.
 *
 * `getCanvasTexture` and the `getLoaded…` functions return what there is now, and start loading. Renderers call them in
 * each `update`, and owners update their renderers when `subscribeToLoads` fires: so no renderer waits for anything, and
 * all follow a file that is replaced.
 */

import type { Project } from '@core/library';
import { defaultFontFamily } from '@core/tables/defaultFont';
import type { SkeletonData, Spine } from '@esotericsoftware/spine-pixi-v8';
import { t } from '@foundation/i18n';
import type { MaterialLook } from '@runtime/drawing/box/MaterialCache';
import { type Model, makeMissingModel } from '@runtime/drawing/models/readModel';
import type { Texture } from 'pixi.js';
import type { Material } from 'three';
import { readTexture } from './internal/loading/fileReaders';
import {
  getInvalidTexture,
  getLoadingTexture,
  getTextureOf,
  jsonKinds,
  ProjectFiles,
} from './internal/loading/ProjectFiles';
import type { Entry } from './internal/loading/ResourceCache';
import { makeSpine, SpineError, type SpineErrorReason } from './internal/loading/spineReader';
import { loadedProjects } from './loadedProjects';

export interface MaterialOptions {
  useTransparentTexture: boolean;
  /** Unlit: it shows the image as it is. */
  forceBasicMaterial: boolean;
}

export interface SpineDataResult {
  /** Shared: use `createSpine` to get something to draw. */
  skeletonData: SkeletonData | null;
  loadingError: Error | null;
  loadingErrorReason: SpineErrorReason | null;
}

const missingModel = makeMissingModel();
const icons = new Map<string, Pick<Entry<Texture>, 'value' | 'error'>>();

const listeners = new Set<() => void>();
let isNotificationScheduled = false;

/** Once for all the files that arrive at about the same time, and after the promises that wait for them. */
function scheduleNotification(): void {
  if (isNotificationScheduled) return;
  isNotificationScheduled = true;
  setTimeout(() => {
    isNotificationScheduled = false;
    for (const listener of [...listeners]) listener();
  }, 16);
}

function getFiles(project: Project): ProjectFiles {
  let files = loadedProjects.get(project);
  if (!files) {
    files = new ProjectFiles(project, scheduleNotification);
    loadedProjects.set(project, files);
  }
  return files;
}

async function getValue<Value>(name: string, entry: Entry<Value>): Promise<Value> {
  const { value, error } = await entry.settled;
  if (value === undefined) throw new Error(describeFailure(name, error), { cause: error });
  return value;
}

const describeFailure = (name: string, error: Error | undefined): string =>
  t('"{name}" can\'t be loaded: {reason}.', { name, reason: error?.message });

function getExistingResource(project: Project, name: string) {
  const resource = project.getResourcesManager().findResource(name);
  if (!resource) throw new Error(`Can't find resource called ${name}.`);
  return resource;
}

export const CanvasResourcesLoader = {
  /** The listener is called after files were loaded, loaded again or failed. Returns the function that unsubscribes. */
  subscribeToLoads(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },

  // --- Images and videos

  /** Stands for an image that is missing or can't be read. Compare by identity. */
  getInvalidCanvasTexture: getInvalidTexture,
  getLoadingCanvasTexture: getLoadingTexture,

  /** The texture of an image, the loading placeholder until it is there, or the invalid one. */
  getCanvasTexture: (project: Project, resourceName: string): Texture =>
    getTextureOf(getFiles(project).images.get(resourceName)),

  /** Resolves with the invalid texture on failure. */
  loadCanvasTexture: async (project: Project, resourceName: string): Promise<Texture> =>
    getTextureOf((await getFiles(project).images.get(resourceName)?.settled) ?? null),

  getCanvasVideoTexture: (project: Project, resourceName: string): Texture =>
    getTextureOf(getFiles(project).videos.get(resourceName)),

  /** Settles when the images and videos among these resources are loaded or have failed. */
  async loadTextures(project: Project, resourceNames: readonly string[]): Promise<void> {
    const { images, videos } = getFiles(project);
    await Promise.all(resourceNames.map((name) => (images.get(name) ?? videos.get(name))?.settled));
  },

  /** Like `getCanvasTexture`, for a picture of the editor's page. */
  getIconTexture(path: string): Texture {
    if (!icons.has(path)) {
      icons.set(path, {});
      void readTexture(path, path, true)
        .then(
          (value) => icons.set(path, { value }),
          (error) => icons.set(path, { error }),
        )
        .then(scheduleNotification);
    }
    return getTextureOf(icons.get(path) ?? null);
  },

  // --- 3D

  /** A shared material with the texture that `getCanvasTexture` returns now. */
  getLoaded3DMaterial: (project: Project, resourceName: string, options: MaterialOptions): Material =>
    getFiles(project).materials.getMaterial(resourceName, {
      isBasic: options.forceBasicMaterial,
      isTransparent: options.useTransparentTexture,
    }),
  /** A shared material without an image, which shows the vertex colors. */
  getPlain3DMaterial: (project: Project, look: MaterialLook): Material =>
    getFiles(project).materials.getPlainMaterial(look),

  /** Null while it loads; a magenta cube when it is missing or can't be read. Copy its scene before showing it. */
  getLoaded3DModel(project: Project, resourceName: string): Model | null {
    const entry = getFiles(project).models.get(resourceName);
    return entry && !entry.error ? (entry.value ?? null) : missingModel;
  },

  /** Resolves with the magenta cube when there is no such model, and rejects when its file can't be read. */
  async get3DModel(project: Project, resourceName: string): Promise<Model> {
    const entry = getFiles(project).models.get(resourceName);
    return entry ? getValue(resourceName, entry) : missingModel;
  },

  // --- Spine

  /** Never rejects. */
  async getSpineData(project: Project, resourceName: string): Promise<SpineDataResult> {
    const entry = await getFiles(project).skeletons.get(resourceName)?.settled;
    if (!entry)
      return { skeletonData: null, loadingError: null, loadingErrorReason: 'invalid-spine-resource' };
    const { value = null, error = null } = entry;
    const reason = error instanceof SpineError ? error.reason : 'spine-resource-loading-error';
    return { skeletonData: value, loadingError: error, loadingErrorReason: error && reason };
  },

  /** Undefined while it loads, null on failure. A file that is loaded again has other data. */
  getLoadedSpineData(project: Project, resourceName: string): SpineDataResult['skeletonData'] | undefined {
    const entry = getFiles(project).skeletons.get(resourceName);
    return entry && !entry.error ? entry.value : null;
  },

  /** The caller destroys the skeleton. It doesn't animate by itself: call its `update`. Null on failure. */
  async createSpine(project: Project, resourceName: string): Promise<Spine | null> {
    const result = await CanvasResourcesLoader.getSpineData(project, resourceName);
    try {
      if (result.skeletonData) return await makeSpine(result.skeletonData);
      console.error(
        `Unable to load Spine "${resourceName}" (${result.loadingErrorReason})`,
        result.loadingError,
      );
    } catch (error) {
      console.error(`Exception while instantiating Spine "${resourceName}":`, error);
    }
    return null;
  },

  // --- Fonts and data

  /** The family to draw with now: the default one until the font is loaded. */
  getLoadedFontFamily: (project: Project, resourceName: string): string =>
    getFiles(project).fonts.get(resourceName)?.value?.family ?? defaultFontFamily,

  async loadFontFamily(project: Project, resourceName: string): Promise<string> {
    const entry = getFiles(project).fonts.get(resourceName);
    return entry ? (await getValue(resourceName, entry)).family : defaultFontFamily;
  },

  /** The text of a .fnt or .xml file. Null until it is loaded, and when it is missing. */
  getLoadedBitmapFontData: (project: Project, resourceName: string): string | null =>
    getFiles(project).bitmapFonts.get(resourceName)?.value ?? null,

  /** Each call fetches the file. */
  async getResourceJsonData(project: Project, resourceName: string): Promise<unknown> {
    const { kind, file } = getExistingResource(project, resourceName);
    if (!jsonKinds.includes(kind)) throw new Error(`The resource called ${resourceName} is not a json file.`);
    return getFiles(project)
      .readJson(file)
      .catch((cause: Error) => {
        throw new Error(describeFailure(resourceName, cause), { cause });
      });
  },

  // --- Changes and failures

  /** Loads a resource again if its URL or its settings changed or if it had failed, and then those that embed it. */
  reloadResource: (project: Project, resourceName: string): Promise<void> =>
    getFiles(project).reload(resourceName),

  /** Loads a resource, and says what is wrong with it, or returns null. */
  async findLoadingProblem(project: Project, name: string): Promise<string | null> {
    if (!project.isAlive) return null;
    await Promise.all(getFiles(project).caches.map((cache) => cache.get(name)?.settled));
    return project.isAlive ? CanvasResourcesLoader.getLoadingProblem(project, name) : null;
  },

  /** Says why a placeholder is drawn for a resource, or returns null. It loads nothing. */
  getLoadingProblem(project: Project, name: string): string | null {
    const resource = project.getResourcesManager().findResource(name);
    // New rich texts name the default font, which needs no resource.
    if (!resource)
      return name && name !== defaultFontFamily
        ? t('The project has no resource called "{name}".', { name })
        : null;
    const { caches, models, jsonErrors } = getFiles(project);
    const error =
      caches.map((cache) => cache.peek(name)?.error).find(Boolean) ?? jsonErrors.get(resource.file);
    if (error) return describeFailure(name, error);
    const file = models.peek(name)?.value?.missingFiles[0];
    return file ? t('"{name}" is drawn without its texture: put "{file}" beside it.', { name, file }) : null;
  },
};
