import type { SkeletonData, TextureAtlas } from '@esotericsoftware/spine-core';

type Readers = Pick<
  typeof import('@esotericsoftware/spine-core'),
  'AtlasAttachmentLoader' | 'ClippingAttachment' | 'SkeletonBinary' | 'SkeletonJson'
>;

/** In the numbers of images. */
const mostDigits = 20;
/** Masks are cut into triangles in each frame, which takes quadratic time. */
const mostMaskCorners = 1000;

/** Reads a skeleton in either format of Spine 4.2. The editor and games load Spine's readers in ways of their own. */
export function readSkeleton(
  { AtlasAttachmentLoader, ClippingAttachment, SkeletonBinary, SkeletonJson }: Readers,
  atlas: TextureAtlas,
  bytes: Uint8Array,
): SkeletonData {
  const attachments = new AtlasAttachmentLoader(atlas);
  const loadSequence = attachments.loadSequence.bind(attachments);
  attachments.loadSequence = (name, path, sequence) => {
    if (sequence.regions.length > atlas.regions.length || sequence.digits > mostDigits)
      throw new Error(`The atlas lacks images of "${name}".`);
    loadSequence(name, path, sequence);
  };
  const text = new TextDecoder().decode(bytes);
  const skeleton = /^\s*\{\s*"/.test(text)
    ? new SkeletonJson(attachments).readSkeletonData(checkNumbers(JSON.parse(text)))
    : new SkeletonBinary(attachments).readSkeletonData(bytes);
  if (skeleton.bones.length === 0) throw new Error('It has no bones.');
  for (const { name, attachment } of skeleton.skins.flatMap((skin) => skin.getAttachments()))
    if (attachment instanceof ClippingAttachment && attachment.worldVerticesLength > 2 * mostMaskCorners)
      throw new Error(`The mask "${name}" has more than ${mostMaskCorners} corners.`);
  return skeleton;
}

interface StoredAttachment {
  type?: string;
  vertexCount?: number;
  uvs?: readonly number[];
  vertices?: readonly number[];
}
interface StoredSkeleton {
  physics?: { fps?: number }[];
  skins?: { attachments?: Record<string, Record<string, StoredAttachment>> }[];
}

/**
 * Spine's reader believes what a JSON file says of itself: a few bytes could fill the memory, or keep the physics busy
 * forever. The binary format has no room for such numbers.
 */
function checkNumbers(skeleton: StoredSkeleton): StoredSkeleton {
  // Only bones have a length of their own.
  checkLists({ ...skeleton, bones: null });
  const { physics, skins } = skeleton;
  for (const { fps = 60 } of physics ?? [])
    if (!(fps >= 1 && fps <= 255)) throw new Error(`Its physics can't take ${fps} steps per second.`);
  // Those of old versions have another form, and aren't read.
  const slots = Array.isArray(skins) ? skins.flatMap((skin) => Object.values(skin.attachments ?? {})) : [];
  for (const [name, attachment] of slots.flatMap(Object.entries<StoredAttachment>))
    if (!hasItsVertices(attachment)) throw new Error(`The vertices of "${name}" are damaged.`);
  return skeleton;
}

/** Anything with a length would be taken for a list. */
function checkLists(value: unknown): void {
  if (typeof value !== 'object' || value === null) return;
  if (!Array.isArray(value) && 'length' in value && typeof value.length !== 'object')
    throw new Error('It has a list that is none.');
  for (const member of Object.values(value)) checkLists(member);
}

/** A vertex is its position, or the number of its bones and four numbers for each. */
function hasItsVertices({ type = '', vertexCount = 0, uvs = [], vertices = [] }: StoredAttachment): boolean {
  const count = type.endsWith('mesh') ? uvs.length / 2 : vertexCount;
  if (vertices.length === 2 * count) return true;
  let at = 0;
  let found = 0;
  for (; at < vertices.length; found++) at += 1 + 4 * Math.max(0, vertices[at]!);
  return at === vertices.length && found === count;
}
