import { nullObject } from '../binding/BoundObject';
import { byteMemory } from '../binding/memory';
import { SerializerElement } from './SerializerElement';
import { readSnapshot, writeSnapshot } from './snapshot';

/** Puts data into the library's byte memory, from where the page sends it to a worker with its own library. */
export class BinarySerializer {
  private static lastSize = 0;

  /** The address of the snapshot, which the caller frees. */
  static createBinarySnapshot(element: SerializerElement): number {
    const snapshot = writeSnapshot(element.toPlain() ?? {});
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
    try {
      return new SerializerElement(readSnapshot(byteMemory.bytes.subarray(address, address + length)));
    } catch {
      return nullObject(SerializerElement);
    }
  }
}
