import { type ModelDescription, readModelDescription } from '@core/tables/modelFiles';
import {
  BoxGeometry,
  Color,
  Group,
  type ImageBitmapLoader,
  LinearSRGBColorSpace,
  LoadingManager,
  Mesh,
  MeshBasicMaterial,
  SRGBColorSpace,
} from 'three';
import { MeshoptDecoder } from 'three/examples/jsm/libs/meshopt_decoder.module.js';
import type { DRACOLoader } from 'three/examples/jsm/loaders/DRACOLoader.js';
import {
  type GLTF,
  GLTFLoader,
  type GLTFLoaderPlugin,
  type GLTFParser,
} from 'three/examples/jsm/loaders/GLTFLoader.js';
import { freeModel } from './freeModel';

export type Model = Pick<GLTF, 'scene' | 'animations'> & {
  /** The files beside it that it refers to. */
  companionFiles: string[];
  /** The files that couldn't be loaded: the model is drawn without these textures. */
  missingFiles: string[];
};

export interface ReadModelOptions {
  dracoLoader: DRACOLoader | null;
  /** Textures are scaled to this many pixels while they are decoded. */
  textureSize?: number;
  /** Called before a texture is decoded, with its URL. It throws to refuse the model, or leaves the texture out. */
  mayDecode?: (url: string) => Promise<boolean>;
  /** Fetches the files that hold points and animations. Returns null for a missing one, and throws to refuse the model. */
  fetchBuffer?: (url: string) => Promise<ArrayBuffer | null>;
}

/** In megabytes: a tiny file can claim to hold more points than fit into memory. */
const mostMemory = 512;

/** Says, in the words of someone who makes games, why a file can't be shown. */
function checkFormat(bytes: ArrayBuffer): ModelDescription {
  const advice = 'Export it again as glTF 2.0 (.glb)';
  const description = readModelDescription(new Uint8Array(bytes));
  if (!description)
    throw new Error(`the file is not a 3D model in the .glb format, or it is damaged. ${advice}`);
  if (description.isVersion1)
    throw new Error(`the model is in the old glTF 1 format, which isn't supported. ${advice}`);
  if (description.requiredExtensions.includes('KHR_texture_basisu'))
    throw new Error(
      `the model's textures are compressed as KTX2, which isn't supported. ${advice} with PNG, JPEG or WebP textures`,
    );
  if (description.unpackedSize > mostMemory * 2 ** 20)
    throw new Error(`the model needs more than ${mostMemory} MB of memory. Export it with less detail`);
  return description;
}

/** The colours of materials that are described by their specular reflection alone, as older programs do it. */
function readOldMaterials(parser: GLTFParser): GLTFLoaderPlugin {
  const name = 'KHR_materials_pbrSpecularGlossiness';
  return {
    name,
    async extendMaterialParams(index, params) {
      const { extensions, pbrMetallicRoughness } = parser.json.materials[index];
      const old = extensions?.[name];
      if (!old || pbrMetallicRoughness) return;
      const [red, green, blue, opacity] = old.diffuseFactor ?? [1, 1, 1, 1];
      Object.assign(params, {
        color: new Color().setRGB(red, green, blue, LinearSRGBColorSpace),
        opacity,
        metalness: 0,
        roughness: 1 - (old.glossinessFactor ?? 1),
      });
      if (old.diffuseTexture) await parser.assignTexture(params, 'map', old.diffuseTexture, SRGBColorSpace);
    },
  };
}

/** Reads a glTF file. What it refers to is looked for beside `url`. */
export async function readModel(
  bytes: ArrayBuffer,
  url: string,
  { dracoLoader, textureSize, mayDecode, fetchBuffer }: ReadModelOptions,
): Promise<Model> {
  const { companionFiles } = checkFormat(bytes);
  const folder = url.slice(0, url.split('?', 1)[0]!.lastIndexOf('/') + 1);
  const missingFiles: string[] = [];
  const manager = new LoadingManager();
  manager.onError = (file) => {
    if (file.startsWith(folder) && !/^(blob|data):/.test(file)) missingFiles.push(file.slice(folder.length));
  };
  const loader = new GLTFLoader(manager).setMeshoptDecoder(MeshoptDecoder);
  if (dracoLoader) loader.setDRACOLoader(dracoLoader);
  if (textureSize)
    loader.register(({ textureLoader }) => {
      if ('isImageBitmapLoader' in textureLoader)
        textureLoader.setOptions({
          ...textureLoader.options,
          resizeWidth: textureSize,
          resizeHeight: textureSize,
          resizeQuality: 'low',
        });
      return { name: 'VARNOTH_texture_size' };
    });

  loader.register(readOldMaterials);

  let refusal: unknown;
  if (mayDecode)
    loader.register(({ textureLoader }) => {
      const load = textureLoader.load.bind(textureLoader) as ImageBitmapLoader['load'];
      const loadChecked: ImageBitmapLoader['load'] = async (url, onLoad, onProgress, onError) => {
        const isMeant = await mayDecode(url).catch((error: unknown) => {
          refusal ??= error;
          return false;
        });
        if (isMeant) load(url, onLoad, onProgress, onError);
        else onError?.(refusal);
      };
      Object.assign(textureLoader, { load: loadChecked });
      return { name: 'VARNOTH_texture_check' };
    });

  if (fetchBuffer)
    loader.register(({ fileLoader }) => {
      fileLoader.load = async (url, onLoad, _, onError) => {
        const buffer = await fetchBuffer(url).catch((error: unknown) => {
          refusal ??= error;
          return null;
        });
        if (buffer) return onLoad?.(buffer);
        manager.itemError(url);
        onError?.(refusal);
      };
      return { name: 'VARNOTH_buffer_check' };
    });

  const { scene, animations } = await loader.parseAsync(bytes, folder).catch((cause: unknown) => {
    if (refusal) throw refusal;
    const reason = missingFiles[0] ? `it needs the file "${missingFiles[0]}" beside it` : 'it is damaged';
    throw new Error(`the model can't be read: ${reason}. Export it again as glTF 2.0 (.glb)`, { cause });
  });
  if (refusal) {
    if (scene) freeModel(scene);
    throw refusal;
  }
  if (!scene) throw new Error('the model is empty: its file has no scene');
  // Animations find nameless parts by their id, which copies don't share.
  scene.traverse((part) => {
    part.name ||= part.uuid;
  });
  return { scene, animations, companionFiles, missingFiles };
}

/** A cube that nobody overlooks. */
export function makeMissingModel(): Model {
  const cube = new Mesh(new BoxGeometry(), new MeshBasicMaterial({ color: 0xff00ff }));
  return { scene: new Group().add(cube), animations: [], companionFiles: [], missingFiles: [] };
}
