/** What the JSON part of a glTF file says, for those who must know before they load the model. */
export interface ModelDescription {
  isVersion1: boolean;
  requiredExtensions: string[];
  /** The textures and buffers that lie in files of their own, as decoded paths from the model's folder. */
  companionFiles: string[];
}

const glbMagic = 0x46546c67;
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
    const { asset, extensionsRequired, images, buffers } = JSON.parse(new TextDecoder().decode(text));
    const isVersion1 = length ? viewOf(bytes).getUint32(4, true) < 2 : Number.parseFloat(asset.version) < 2;
    const uris: unknown[] = [...listOf(images), ...listOf(buffers)].map((entry) => entry?.uri);
    return {
      isVersion1,
      requiredExtensions: listOf(extensionsRequired),
      companionFiles: [...new Set(uris.filter(isRelativeUri).map(decodePath))],
    };
  } catch {
    return null;
  }
}

const listOf = (value: unknown) => (Array.isArray(value) ? value : []);

const isRelativeUri = (uri: unknown): uri is string =>
  typeof uri === 'string' && uri !== '' && !/^([a-z][a-z\d+.-]*:|[/\\])/i.test(uri);

/** Some exporters write paths without escaping them. */
function decodePath(uri: string): string {
  try {
    return decodeURIComponent(uri);
  } catch {
    return uri;
  }
}
