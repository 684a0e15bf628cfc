/** The blocks of a world and the building of their meshes, for the object and for its renderer. */
export { ChunkStream as VoxelChunkStream } from './internal/ChunkStream';
export { Edits as VoxelEdits, listKeys, packSection, readKey } from './internal/Edits';
export { VoxelGrid } from './internal/VoxelGrid';
