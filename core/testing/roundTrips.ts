/**
 * What a page and a worker do with a project in a test: each has a library of its own. It takes a project's text or
 * snapshot, and returns what the project is stored as after it was loaded.
 */
import { createCoreLibrary } from '../initialize';
import { declareWorkshop } from './declareWorkshop';

const vn = createCoreLibrary();
vn.initializePlatforms();
declareWorkshop();

type Element = InstanceType<typeof vn.SerializerElement>;

function reload(element: Element): Element {
  const project = new vn.Project();
  project.unserializeFrom(element);
  element.delete();
  const stored = new vn.SerializerElement();
  project.serializeTo(stored);
  project.delete();
  return stored;
}

export const roundTrips = {
  text: (text: string): string => vn.Serializer.toJSON(reload(vn.Serializer.fromJSON(text))),
  /** As the page sends a project to the worker that saves it. */
  toSnapshot(text: string): Uint8Array {
    const address = vn.BinarySerializer.createBinarySnapshot(reload(vn.Serializer.fromJSON(text)));
    const end = address + vn.BinarySerializer.getLastBinarySnapshotSize();
    const snapshot = vn.HEAPU8.slice(address, end);
    vn.BinarySerializer.freeBinarySnapshot(address);
    return snapshot;
  },
  fromSnapshot(snapshot: Uint8Array): string {
    const address = vn._malloc(snapshot.length);
    vn.HEAPU8.set(snapshot, address);
    const element = vn.BinarySerializer.deserializeBinarySnapshot(address, snapshot.length);
    vn._free(address);
    return vn.Serializer.toJSON(reload(element));
  },
};

Object.assign(globalThis, { roundTrips });

if (!('document' in globalThis))
  addEventListener('message', ({ data }: MessageEvent<string | Uint8Array>) =>
    postMessage(typeof data === 'string' ? roundTrips.text(data) : roundTrips.fromSnapshot(data)),
  );
