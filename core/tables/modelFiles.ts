/** What the JSON part of a glTF file says, for those who must know before they load the model. */
export interface ModelDescription {
  isVersion1: boolean;
  requiredExtensions: string[];
  /** The textures and buffers that lie in files of their own, as decoded paths from the model's folder. */
  companionFiles: string[];
  /** How many bytes its points and animations take in memory. The file itself can be far smaller. */
  unpackedSize: number;
}

/** The first four bytes of a .glb, as a number. */
export const glbMagic = 0x46546c67;
const glbHeaderLength = 20;

const viewOf = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);

/** How many bytes from the start of a .glb hold its description; 0 when the bytes don't start one. */
export function getDescriptionLength(bytes: Uint8Array): number {
  const view = viewOf(bytes);
  const isBinary = bytes.length >= glbHeaderLength && view.getUint32(0, true) === glbMagic;
  return isBinary ? glbHeaderLength + view.getUint32(12, true) : 0;
}

/** Returns null for anything but glTF, binary or text. */
export function readModelDescription(bytes: Uint8Array): ModelDescription | null {
  const length = getDescriptionLength(bytes);
  const text = length ? bytes.subarray(glbHeaderLength, length) : bytes;
  try {
    const model = JSON.parse(new TextDecoder().decode(text));
    const { asset, extensionsRequired, images, buffers, accessors, bufferViews } = model;
    const isVersion1 = length ? viewOf(bytes).getUint32(4, true) < 2 : Number.parseFloat(asset.version) < 2;
    const uris: unknown[] = [...listOf(images), ...listOf(buffers)].map((entry) => entry?.uri);
    return {
      isVersion1,
      requiredExtensions: listOf(extensionsRequired),
      companionFiles: [...new Set(uris.filter(isRelativeUri).map(decodePath))],
      // Accessors read what was compressed, so that it would count twice.
      unpackedSize:
        Math.max(
          addUp(listOf(accessors).map(getAccessorSize)),
          addUp(listOf(bufferViews).map(getDecompressedSize)),
          addUp(getSizesOfMorphTargets(model)),
          addUp(getSizesOfDrawnMeshes(model)),
        ) + addUp(getSizesOfCopies(model)),
    };
  } catch {
    return null;
  }
}

const listOf = (value: unknown) => (Array.isArray(value) ? value : []);

/** By the type of a number and that of an element, as glTF names them. */
const numberSizes: Record<string, number> = { 5120: 1, 5121: 1, 5122: 2, 5123: 2, 5125: 4, 5126: 4 };
const numbersCounts: Record<string, number> = {
  SCALAR: 1,
  VEC2: 2,
  VEC3: 3,
  VEC4: 4,
  MAT2: 4,
  MAT3: 9,
  MAT4: 16,
};

const getAccessorSize = (accessor: Record<string, string> | null): number =>
  Number(accessor?.['count']) *
  (numberSizes[accessor?.['componentType'] ?? ''] ?? 0) *
  (numbersCounts[accessor?.['type'] ?? ''] ?? 0);

function getDecompressedSize(view: { extensions?: Record<string, Record<string, unknown>> } | null): number {
  const { EXT_meshopt_compression, KHR_meshopt_compression } = view?.extensions ?? {};
  const compression = EXT_meshopt_compression ?? KHR_meshopt_compression;
  return Number(compression?.['count']) * Number(compression?.['byteStride']);
}

/** All are copied into one texture when the model is drawn, however often they name the same points. */
const getSizesOfMorphTargets = ({ accessors, meshes }: Record<string, unknown>): number[] =>
  listOf(meshes)
    .flatMap((mesh) => listOf(mesh?.primitives))
    .flatMap((primitive) => listOf(primitive?.targets))
    .flatMap((target) => Object.values(target ?? {}))
    .map((index) => getAccessorSize(listOf(accessors)[Number(index)]));

/** Any number of parts can draw the same mesh. That takes no memory, but as long as if each had its own. */
function getSizesOfDrawnMeshes({ accessors, meshes, nodes }: Record<string, unknown>): number[] {
  const sizes = listOf(meshes).map((mesh) =>
    addUp(
      listOf(mesh?.primitives)
        .flatMap((primitive) => [primitive?.attributes?.POSITION, primitive?.indices])
        .map((index) => getAccessorSize(listOf(accessors)[index])),
    ),
  );
  return listOf(nodes).map((node) => {
    const [repeated] = Object.values(node?.extensions?.EXT_mesh_gpu_instancing?.attributes ?? {});
    const count = repeated === undefined ? 1 : Number(listOf(accessors)[Number(repeated)]?.count);
    return count * (sizes[node?.mesh] ?? 0);
  });
}

const floatType = 5126;
const stripModes = [5, 6];

/**
 * What is converted when a model is loaded takes memory for each use of an accessor: strips and fans become single
 * triangles, and the numbers of animations floats.
 */
function getSizesOfCopies({ accessors, meshes, animations }: Record<string, unknown>): number[] {
  const find = (index: unknown) => listOf(accessors)[Number(index)];
  const strips = listOf(meshes)
    .flatMap((mesh) => listOf(mesh?.primitives))
    .filter((primitive) => stripModes.includes(primitive?.mode))
    .map(({ indices, attributes }) => 3 * 4 * Number(find(indices ?? attributes?.POSITION)?.count));
  const tracks = listOf(animations).flatMap((animation) =>
    listOf(animation?.channels).flatMap((channel) => {
      const sampler = listOf(animation.samplers)[channel?.sampler];
      return [sampler?.input, sampler?.output]
        .map(find)
        .filter((accessor) => accessor && accessor.componentType !== floatType)
        .map((accessor) => 4 * Number(accessor.count) * (numbersCounts[accessor.type] ?? 0));
    }),
  );
  return [...strips, ...tracks];
}

/** Sizes that make no sense don't count, nor make up for others. */
const addUp = (sizes: number[]): number =>
  sizes.filter((size) => size > 0).reduce((sum, size) => sum + size, 0);

const isRelativeUri = (uri: unknown): uri is string =>
  typeof uri === 'string' && uri !== '' && !/^([a-z][a-z\d+.-]*:|[/\\])/i.test(uri);

/** Some exporters write paths without escaping them. */
export function decodePath(uri: string): string {
  try {
    return decodeURIComponent(uri);
  } catch {
    return uri;
  }
}
