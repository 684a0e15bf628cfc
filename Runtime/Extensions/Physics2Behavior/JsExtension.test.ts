import { expect, test } from 'vitest';
import { vn } from '../../testing/loadExtensions';
import { makeBodyImplementation } from './editor/implementations';

test('the shape decides on the dimensions, and texts that are no list or number leave the values alone', () => {
  const implementation = makeBodyImplementation(vn, (text) => text);
  const content = new vn.SerializerElement();
  implementation.initializeContent!(content);
  const update = (name: string, text: string) => implementation.updateProperty!(content, name, text);
  expect([
    update('shape', 'circle'),
    update('vertices', '[{"x":1,"y":"a"}]'),
    update('vertices', '{'),
    update('bodyType', 'ghost'),
    update('masks', 'all'),
  ]).toEqual([true, true, false, false, false]);
  const properties = implementation.getProperties!(content);
  expect([
    properties.get('shapeDimensionA').getLabel(),
    properties.get('shapeDimensionB').isHidden(),
    properties.get('vertices').getValue(),
  ]).toEqual(['Radius', true, '[{"x":1,"y":0}]']);
  expect(content.toPlain()).toMatchObject({
    shape: 'Circle',
    bodyType: 'Dynamic',
    masks: 1,
    vertices: [{ x: 1, y: 0 }],
  });
});
