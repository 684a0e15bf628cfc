/*
 * Turns the arrays of built chunks into Three.js meshes under one group. A chunk owns its
 * geometries, which are freed when it is replaced or removed, while two materials are shared by
 * all chunks and live until dispose.
 */
import { BufferAttribute, BufferGeometry, Group, Mesh, type ShaderMaterial } from 'three';
import { makeVoxelMaterial, type VoxelUniforms } from '../voxelshaders';
import { chunkSize } from './blocks';
import type { Chunk, ChunkDisplay } from './ChunkStream';
import type { ChunkMesh, Quads } from './meshChunk';

function makeGeometry({ positions, texels, lights, indices }: Quads): BufferGeometry {
  // The attributes use the given arrays without copying them, so nobody may reuse those
  // afterwards. The last argument of light normalizes integers: in a byte array, 255 reaches the
  // shader as 1.
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(positions, 3))
    .setAttribute('texel', new BufferAttribute(texels, 3))
    .setAttribute('light', new BufferAttribute(lights, 4, true))
    .setIndex(new BufferAttribute(indices, 1));
}

/** The meshes of the chunks, in blocks from the floor of the world. */
export class ChunkMeshes implements ChunkDisplay {
  readonly view = new Group();
  private readonly meshes = new Map<Chunk, Mesh[]>();
  private readonly materials: Record<keyof ChunkMesh, ShaderMaterial>;

  constructor(
    uniforms: VoxelUniforms,
    private readonly onShown: () => void,
  ) {
    this.materials = { ground: makeVoxelMaterial(uniforms, false), water: makeVoxelMaterial(uniforms, true) };
  }

  /**
   * The old meshes go first, or their geometries would leak once the map entry is overwritten.
   * Parts without indices get no mesh, but the chunk is recorded even with an empty list, so
   * countChunks includes it.
   */
  show(chunk: Chunk, built: ChunkMesh): void {
    this.remove(chunk);
    const meshes = (['ground', 'water'] as const)
      .filter((part) => built[part].indices.length > 0)
      .map((part) => new Mesh(makeGeometry(built[part]), this.materials[part]));
    for (const mesh of meshes) {
      mesh.position.set(chunk.x * chunkSize, chunk.y * chunkSize, 0);
      this.view.add(mesh);
    }
    this.meshes.set(chunk, meshes);
    this.onShown();
  }
  remove(chunk: Chunk): void {
    for (const mesh of this.meshes.get(chunk) ?? []) mesh.removeFromParent().geometry.dispose();
    this.meshes.delete(chunk);
  }

  countChunks(): number {
    return this.meshes.size;
  }
  countTriangles(): number {
    return [...this.meshes.values()].flat().reduce((sum, { geometry }) => sum + geometry.index!.count / 3, 0);
  }
  /**
   * Frees the materials only; geometries are freed by remove, chunk by chunk.
   */
  dispose(): void {
    for (const material of Object.values(this.materials)) material.dispose();
  }
}
