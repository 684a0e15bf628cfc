/*
 * Rebuilds a binary glTF so that the buffers and images it names by path lie in its own binary
 * chunk. The description is parsed and changed in place while `append` collects the bytes and
 * returns where each piece starts. It is written out last, because its offsets and the total
 * length are known only then.
 */
import { decodePath, getDescriptionLength, glbMagic } from '@core/tables/modelFiles';

interface BufferView {
  buffer: number;
  byteOffset?: number;
  byteLength: number;
  /** Compressed data is described there in the same way. */
  extensions?: Record<string, Partial<BufferView>>;
}

interface Description {
  buffers?: { uri?: string; byteLength: number }[];
  bufferViews?: BufferView[];
  images?: { uri?: string; mimeType?: string; bufferView?: number }[];
}

const jsonChunk = 0x4e4f534a;
const binaryChunk = 0x004e4942;
const headerLength = 12;
const chunkHeaderLength = 8;

const uint32 = (...values: number[]) => new Uint8Array(Uint32Array.from(values).buffer);
/**
 * For example, "Wood.JPG" gives "image/jpeg".
 */
const getImageType = (file: string): string =>
  `image/${file.slice(file.lastIndexOf('.') + 1).toLowerCase()}`.replace('jpg', 'jpeg');

/** Returns the .glb with these files inside, which it names by relative paths. All chunks start at a multiple of 4. */
export function embedInModel(model: Uint8Array, files: ReadonlyMap<string, Uint8Array>): Blob {
  // Counted from the start of the file, so the header of the binary chunk, if there is one, begins
  // here.
  const jsonEnd = getDescriptionLength(model);
  const json = model.subarray(headerLength + chunkHeaderLength, jsonEnd);
  const description: Description = JSON.parse(new TextDecoder().decode(json));
  const { buffers = [], bufferViews = [], images = [] } = description;

  const binary: Uint8Array[] = [];
  let binaryLength = 0;
  const append = (bytes: Uint8Array): number => {
    const start = binaryLength;
    // Fills up to a multiple of 4: 5 bytes get 3 more, 8 get none.
    const padding = new Uint8Array(-bytes.length & 3);
    binary.push(bytes, padding);
    binaryLength += bytes.length + padding.length;
    return start;
  };
  const find = (uri: string | undefined) => (uri === undefined ? undefined : files.get(decodePath(uri)));

  // Must come first: the model's own data stays at offset 0, so views that already point into it
  // remain right.
  append(model.subarray(jsonEnd + chunkHeaderLength));
  for (const [index, buffer] of buffers.entries()) {
    const bytes = find(buffer.uri);
    if (!bytes) continue;
    const start = append(bytes);
    delete buffer.uri;
    // With a buffer appended at 1000, a view at offset 20 moves to 1020 of buffer 0. Indexes
    // ascend, so a moved view isn't matched again. Emptied entries stay in the list, since views
    // name buffers by index.
    for (const view of bufferViews.flatMap((each) => [each, ...Object.values(each.extensions ?? {})]))
      if (view.buffer === index)
        Object.assign(view, { buffer: 0, byteOffset: (view.byteOffset ?? 0) + start });
  }
  // Then its content isn't in the .glb, which can hold no other.
  if (buffers[0]?.uri !== undefined) return new Blob([model as Uint8Array<ArrayBuffer>]);
  for (const image of images) {
    const bytes = find(image.uri);
    if (!bytes) continue;
    image.mimeType ??= getImageType(image.uri!);
    // `push` returns the new length, so one less is the index of the added view. Its length leaves
    // out the padding.
    image.bufferView =
      bufferViews.push({ buffer: 0, byteOffset: append(bytes), byteLength: bytes.length }) - 1;
    delete image.uri;
  }

  const [first, ...others] = buffers;
  const text = new TextEncoder().encode(
    JSON.stringify({
      ...description,
      buffers: [{ ...first, byteLength: binaryLength }, ...others],
      bufferViews,
    }),
  );
  // Spaces after the JSON don't disturb parsing, as zeros would.
  const spaces = new Uint8Array(-text.length & 3).fill(0x20);
  const jsonLength = text.length + spaces.length;
  // The first length covers the whole file: with 72 bytes of JSON and 100 of binary data, 12 + 16
  // + 72 + 100 = 200.
  const parts = [
    uint32(glbMagic, 2, headerLength + 2 * chunkHeaderLength + jsonLength + binaryLength),
    uint32(jsonLength, jsonChunk),
    text,
    spaces,
    uint32(binaryLength, binaryChunk),
    ...binary,
  ];
  return new Blob(parts as Uint8Array<ArrayBuffer>[], { type: 'model/gltf-binary' });
}
