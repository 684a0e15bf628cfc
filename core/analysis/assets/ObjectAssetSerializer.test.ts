/*
 * Checks what an exported object brings along: its extensions, its variants and the names of the
 * resources in use. Each test serializes an object of the "Shore" layout through one helper and
 * compares the plain record, the collected names or both.
 */
import { expect, test } from 'vitest';
import { VectorString } from '../../binding/collections';
import { SerializerElement } from '../../serialization/SerializerElement';
import { buildRichProject } from '../../testing/richProject';
import { ExtensionDependencyCache } from './ExtensionDependencyCache';
import { ObjectAssetSerializer } from './ObjectAssetSerializer';

/**
 * Without an argument each call gets a project of its own, so tests can't disturb each other. The
 * cache is new each time as well, because it remembers the needs of an extension and would miss
 * later changes to it.
 */
const serialize = (name: string, project = buildRichProject()) => {
  const { objects } = project.getLayout('Shore');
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
  // An empty object matches any resource, so only the image in the middle is checked in detail,
  // but there must be exactly three.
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

test('the resources of variants that the object does not use come with the extension, too', () => {
  const project = buildRichProject();
  const { behaviors, objects } = project.getEventsFunctionsExtension('Harbor');
  // The type and the extra info make the value of this property the name of an image, which is how
  // "Skull" below counts as a resource.
  behaviors.get('Floating').properties.insertNew('Banner', 0).setType('Resource').addExtraInfo('image');
  const variant = objects.get('Boat').variants.insertNewVariant('Pirates', 0);
  // The variant is only added to the extension; the exported boat still uses "Old".
  const sail = variant.objects.insertNewObject(project, 'Sprite', 'Sail', 0);
  sail.configuration.load(
    { animations: [{ directions: [{ sprites: [{ image: 'Black sail' }] }] }] },
    project,
  );
  variant.instances
    .insertNewInitialInstance()
    .addNewBehaviorOverriding(project, 'Harbor::Floating', 'Floating')
    .updateProperty('Banner', 'Skull');
  // One name is used by a child object of the variant, the other by a behavior property overridden
  // on an instance. Both need a resource in the project, as names without one are left out of the
  // result.
  const names = ['Black sail', 'Skull'];
  project.resources.load({ resources: names.map((name) => ({ kind: 'image', name, file: `${name}.png` })) });
  expect(serialize('Boat', project).resources).toEqual(names);
});

test('what every project has is not required', () => {
  // Empty arrays match only empty arrays here, so this fails as soon as one extension or variant
  // is listed.
  expect(serialize('Sea').record).toMatchObject({ objectAssets: [{ requiredExtensions: [], variants: [] }] });
});
