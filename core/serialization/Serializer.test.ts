/*
 * Checks how plain data becomes elements and comes back, as records, as JSON text and as bytes in
 * the heap. The cases fix what a reader may rely on at the edges: missing values, name clashes
 * between attributes and children, empty lists and damaged input.
 */
import { expect, test } from 'vitest';
import { byteMemory } from '../binding/memory';
import { BinarySerializer } from './BinarySerializer';
import { Serializer } from './Serializer';
import { SerializerElement } from './SerializerElement';

// What an element can't hold (null, undefined, a function) comes back as an empty record, in a
// member as well as at the top.
test.each([
  [
    { a: 1, b: [true, 'x'], c: null },
    { a: 1, b: [true, 'x'], c: {} },
  ],
  [
    [{ name: 'A' }, []],
    [{ name: 'A' }, []],
  ],
  [
    { text: '', none: undefined, run: () => 1 },
    { text: '', none: {}, run: {} },
  ],
  [0.1, 0.1],
  [null, {}],
])('the record %j round-trips through an element', (value, expected) => {
  const element = Serializer.fromJSObject(value);
  expect(Serializer.toJSObject(element)).toEqual(expected);
  expect(JSON.parse(Serializer.toJSON(element))).toEqual(expected);
});

test('an element keeps what it was given when the record changes afterwards', () => {
  const record = { list: [1] };
  const element = Serializer.fromJSObject(record);
  record.list.push(2);
  expect(Serializer.toJSObject(element)).toEqual({ list: [1] });
});

test('attributes come first, and a child takes the place of an attribute of its name', () => {
  const element = new SerializerElement();
  // The child is added before the attributes, yet the text lists it after them.
  element.addChild('child').setStringValue('first');
  // An integer attribute drops the fraction, so 2.9 is stored as 2.
  element.setBoolAttribute('flag', true).setIntAttribute('count', 2.9);
  // The new child replaces the value true and keeps its position, so the key occurs once.
  element.addChild('flag').addChild('inner').setDoubleValue(0.5);
  expect(Serializer.toJSON(element)).toBe('{"flag":{"inner":0.5},"count":2,"child":"first"}');
  expect(Serializer.toJSON(new SerializerElement())).toBe('{}');
});

test('reading what is not there changes nothing, and filling it puts it there', () => {
  const element = Serializer.fromJSObject({ speed: 3 });
  // Neither level exists; each getChild still returns an element that can be read or filled.
  const missing = element.getChild('limits').getChild('top');
  expect([missing.getDoubleValue(), missing.getStringValue(), element.hasChild('limits')]).toEqual([
    0,
    '',
    false,
  ]);
  expect(element.getChild('speed').getChildrenCount()).toBe(0);
  expect(Serializer.toJSON(element)).toBe('{"speed":3}');
  // Only this write creates limits, with top inside it.
  missing.setDoubleValue(9);
  expect(Serializer.toJSON(element)).toBe('{"speed":3,"limits":{"top":9}}');
});

test('a list that is built piece by piece has its items in order', () => {
  const element = new SerializerElement();
  const list = element.addChild('items');
  // Without this, an element with no items would be written as an empty record.
  list.considerAsArray();
  expect(Serializer.toJSON(element)).toBe('{"items":[]}');
  for (const value of [1, 2]) list.addChild('').setIntValue(value);
  expect(Serializer.toJSON(element)).toBe('{"items":[1,2]}');
});

test('text that is not JSON parses to an empty element', () => {
  expect(Serializer.toJSON(Serializer.fromJSON('{"a": '))).toBe('{}');
});

// Empty and cut-off text fail when the JSON is parsed. The third case fails earlier, as its bytes
// are not valid UTF-8.
test.each([
  ['empty', ''],
  ['cut off', '{"a": "'],
  ['no text at all', '\xff\xfe'],
])('bytes that are %s are no snapshot', (_, text) => {
  const address = byteMemory.reserve(text.length);
  // One byte for each character: a text encoder would turn the last case into valid UTF-8.
  byteMemory.bytes.set(
    Array.from(text, (character) => character.charCodeAt(0)),
    address,
  );
  // Pointer 0 marks the null object: damaged bytes give no exception.
  expect(BinarySerializer.deserializeBinarySnapshot(address, text.length).ptr).toBe(0);
  byteMemory.free(address);
});
