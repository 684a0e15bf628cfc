import type { BehaviorJsImplementation } from '@core/library';
import { expect, test } from 'vitest';
import { vn } from '../../testing/loadExtensions';

const type = 'Physics3D::Physics3DBehavior';
const implementation = vn.MetadataProvider.getBehaviorMetadata(
  vn.JsPlatform.get(),
  type,
).get() as BehaviorJsImplementation;

test.each<[Record<string, string>, Record<string, string>]>([
  [{ shape: 'MESH' }, { shape: 'Mesh', bodyType: 'Static' }],
  [
    { shape: 'Mesh', bodyType: 'kinematic' },
    { shape: 'Box', bodyType: 'Kinematic' },
  ],
  [{ shape: 'Mesh', bodyType: 'STATIC' }, { shape: 'Mesh' }],
  [
    { shapeOrientation: 'w', density: 'abc', masks: 'x' },
    { shapeOrientation: 'Z', density: '1', masks: '17' },
  ],
  [
    { bullet: 'true', fixedRotation: '1' },
    { bullet: 'false', fixedRotation: 'true' },
  ],
  [
    { linearDamping: '-2', friction: '1.5px' },
    { linearDamping: '0', friction: '1.5' },
  ],
  [{ layersIfDynamicOrKinematic: '240' }, { layers: '240', layersIfDynamicOrKinematic: '240' }],
])('%j gives %j', (written, expected) => {
  const content = new vn.SerializerElement();
  implementation.fillContent(content);
  for (const [name, value] of Object.entries(written)) implementation.changeProperty(content, name, value);
  const properties = implementation.propertiesOf(content);
  expect(Object.keys(expected).map((name) => properties.get(name).getValue())).toEqual(
    Object.values(expected),
  );
  expect(content.hasChild('layersIfDynamicOrKinematic')).toBe(false);
});
