export { BoundObject, castObject, compare, destroy, getPointer, wrapPointer } from './BoundObject';
export { MapString, MapStringString, SetString, Vector, VectorInt, VectorString } from './collections';
export { MemoryTrackedRegistry } from './MemoryTrackedRegistry';
export { UseAfterFreeError } from './useAfterFreeDetection';
