import { expect, test } from 'vitest';
import { VectorString } from '../../binding/collections';
import { SerializerElement } from '../../serialization/SerializerElement';
import { buildRichProject } from '../../testing/richProject';
import { ExtensionDependencyCache } from './ExtensionDependencyCache';
import { ObjectAssetSerializer } from './ObjectAssetSerializer';

const project = buildRichProject();
const { objects } = project.getLayout('Shore');

const serialize = (name: string) => {
  const element = new SerializerElement();
  const resources = new VectorString();
  const cache = new ExtensionDependencyCache();
  ObjectAssetSerializer.serializeTo(project, objects.getObject(name), 'The name', element, resources, cache);
  return { record: element.toPlain(), resources: resources.items };
};

test('a custom object is exported with its extension, its variant and the images of its children', () => {
  const { record, resources } = serialize('Boat');
  // The sound and the script are those of the extension.
  expect(resources).toEqual(['audio', 'image', 'javascript']);
  expect(record).toMatchObject({
    name: 'The name',
    objectAssets: [
      {
        object: { name: 'Boat', type: 'Harbor::Boat', variant: 'Old' },
        resources: [{}, { name: 'image', kind: 'image', file: 'assets/image.file' }, {}],
        requiredExtensions: [{ extensionName: 'Harbor', extensionVersion: '1.2.3' }],
        variants: [{ objectType: 'Harbor::Boat', variant: { name: 'Old' } }],
      },
    ],
  });
});

test('what every project has is not required', () => {
  expect(serialize('Sea').record).toMatchObject({ objectAssets: [{ requiredExtensions: [], variants: [] }] });
});
