import { nullObject } from '../binding/BoundObject';
import { byteMemory } from '../binding/memory';
import type { Json } from './json';
import { SerializerElement } from './SerializerElement';

/**
 * Puts data into the library's byte heap, from where the page sends it to a worker with its own library. The bytes are
 * JSON: browsers write it faster than a script can write anything smaller.
 */
export class BinarySerializer {
  private static lastSize = 0;

  /** Returns the pointer to the snapshot, which the caller frees. */
  static createBinarySnapshot(element: SerializerElement): number {
    const snapshot = new TextEncoder().encode(JSON.stringify(element.toPlain() ?? {}));
    const address = byteMemory.reserve(snapshot.length);
    byteMemory.bytes.set(snapshot, address);
    BinarySerializer.lastSize = snapshot.length;
    return address;
  }
  static getLastBinarySnapshotSize(): number {
    return BinarySerializer.lastSize;
  }
  static freeBinarySnapshot(address: number): void {
    byteMemory.free(address);
  }

  /** An element that the caller frees; the null object when the bytes aren't a whole snapshot. */
  static deserializeBinarySnapshot(address: number, length: number): SerializerElement {
    const snapshot = byteMemory.bytes.subarray(address, address + length);
    try {
      return new SerializerElement(
        JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(snapshot)) as Json,
      );
    } catch {
      return nullObject(SerializerElement);
    }
  }
}
