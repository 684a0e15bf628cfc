/*
 * Measures loading and saving a big project next to the bare JSON parser and writer, which show
 * how much of the time is JSON alone. The project, its plain data and its text are built once,
 * outside the measured functions.
 */
import { bench, describe } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { BinarySerializer } from '../serialization/BinarySerializer';
import { Serializer } from '../serialization/Serializer';
import { SerializerElement } from '../serialization/SerializerElement';
import { buildBigProject } from '../testing/bigProject';
import { Project } from './Project';

// As for callers, whose every call is checked.
createCoreLibrary();
const project = buildBigProject();
const plain = project.save();
const text = JSON.stringify(plain);

// Counts characters, not bytes: 12,400,000 of them give `12 MB`.
describe(`load a project of ${Math.round(text.length / 1e6)} MB`, () => {
  bench('the bare JSON parser', () => {
    JSON.parse(text);
  });
  bench('a new project, as the editor opens it', () => {
    // Parses the text in each run, so the time includes that of the bare parser above.
    new Project().unserializeFrom(new SerializerElement(JSON.parse(text)));
  });
});

describe('save it', () => {
  const save = () => {
    const element = new SerializerElement();
    project.serializeTo(element);
    return element;
  };
  bench('the bare JSON writer', () => {
    JSON.stringify(plain);
  });
  bench('as a text', () => {
    Serializer.toJSON(save());
  });
  bench('as a snapshot, before a worker writes the text', () => {
    // Freed in each run, or the snapshots would pile up in memory.
    BinarySerializer.freeBinarySnapshot(BinarySerializer.createBinarySnapshot(save()));
  });
});
