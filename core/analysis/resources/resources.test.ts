/*
 * Checks how resources are renamed, found, tidied up and copied. Tests that need a project build
 * their own, because the code under test changes it in place, and most start from the rich one and
 * add the case in question. Renaming is checked on saved data, so any place that stores a name
 * counts, while copying runs against a made-up file system that records what it is asked to copy.
 */
import { expect, test } from 'vitest';
import { MapStringString } from '../../binding/collections';
import { JsCodeEvent } from '../../events/kinds/JsCodeEvent';
import { walkProject } from '../../events/walkEvents';
import { AbstractFileSystemJS } from '../../export/AbstractFileSystemJS';
import { createResource } from '../../model/resources/kinds';
import { Project } from '../../project/Project';
import type { Json } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import { addActions, instructionsIn } from '../../testing/actions';
import { buildRichProject } from '../../testing/richProject';
import { ProjectBrowserHelper } from '../ProjectBrowserHelper';
import { findResourcesInUse } from './findResourcesInUse';
import { freeFileName } from './freeFileName';
import { ObjectsUsingResourceCollector } from './ObjectsUsingResourceCollector';
import { ProjectResourcesAdder } from './ProjectResourcesAdder';
import { ProjectResourcesCopier } from './ProjectResourcesCopier';
import { ResourceExposer } from './ResourceExposer';
import { ResourcesInUseHelper } from './ResourcesInUseHelper';
import { ResourcesRenamer } from './ResourcesRenamer';

/** The paths in stored data where a string occurs, alone or as a substring. */
function placesOf(text: string, data: Json, place = ''): string[] {
  // The quoted form finds names inside longer strings, such as expressions or stored JSON: "image"
  // is found in a text that holds it in double quotes, but not in "images".
  if (typeof data === 'string') return data === text || data.includes(`"${text}"`) ? [place] : [];
  if (typeof data !== 'object' || data === null) return [];
  // Arrays give their indexes as keys, so a path looks like /resources/resources/0/name.
  return Object.entries(data).flatMap(([key, value]) => placesOf(text, value, `${place}/${key}`));
}

// These resource names are also words for kinds, which is why the check below has to ignore places
// that store a kind or a type.
test.each(['image', 'audio', 'font', 'model3D', 'spine', 'javascript'])(
  'a renamed resource has its new name wherever something names it: %s',
  (name) => {
    const project = buildRichProject();
    const before = placesOf(name, project.save());
    const newNames = new MapStringString(new Map([[name, 'Renamed']]));
    ResourceExposer.exposeWholeProjectResources(project, new ResourcesRenamer(project.resources, newNames));
    const after = placesOf(name, project.save());
    // Only the resource itself and unrelated homonyms remain.
    expect(
      after.filter((place) => !/^\/resources\/.*\/(name|kind)$|\/tests\/\d+\/type$/.test(place)),
    ).toEqual([]);
    // The new name must be exactly where the old one has gone, so nothing is renamed by mistake or
    // lost on the way.
    expect(placesOf('Renamed', project.save())).toEqual(before.filter((place) => !after.includes(place)));
    // Without this, a name that occurs nowhere would pass the test with two empty lists.
    expect(placesOf('Renamed', project.save()).length).toBeGreaterThan(0);
  },
);

test('a parameter that is called like a renamed resource keeps its name', () => {
  const project = buildRichProject();
  const { eventsFunctions } = project.getEventsFunctionsExtension('Harbor');
  const horn = eventsFunctions.getEventsFunction('SoundHorn');
  horn.parameters.addNewParameter('Tune').setType('audioResource');
  // Both actions look alike, but only "Tune" is a parameter of the function. "Hoot" can only mean
  // the resource, so it alone gets its new name.
  addActions(horn.events, ['PlaySound |Tune|yes', 'PlaySound |Hoot|yes']);
  const newNames = new MapStringString(
    new Map([
      ['Tune', 'New tune'],
      ['Hoot', 'New hoot'],
    ]),
  );
  ResourceExposer.exposeWholeProjectResources(project, new ResourcesRenamer(project.resources, newNames));
  expect(instructionsIn(project, horn.events).slice(-2)).toEqual([
    'PlaySound |Tune|yes',
    'PlaySound |New hoot|yes',
  ]);
});

test('used resources are distinguished from unused ones', () => {
  const project = buildRichProject();
  // Nothing names the first one. The second is named just in the metadata of the atlas, so it
  // counts as used only if embedded resources are followed.
  for (const name of ['Forgotten', 'Part of the atlas']) {
    const resource = createResource('image');
    resource.setName(name);
    project.resources.addResource(resource);
  }
  const atlas = project.resources.getResource('atlas');
  atlas.setMetadata('{"embeddedResourcesMapping":{"part.png":"Part of the atlas"}}');

  // One of its JSON files may name any of them, for code to read.
  expect(ProjectResourcesAdder.getAllUseless(project, 'image').items).toEqual([]);
  // Disabled code no longer counts, so from here on only real references keep a resource.
  walkProject(project, {
    event: (event) => {
      if (event instanceof JsCodeEvent) event.disabled = true;
    },
  });
  expect(ProjectResourcesAdder.getAllUseless(project, 'image').items).toEqual(['Forgotten']);
  ProjectResourcesAdder.removeAllUseless(project, 'image');
  expect(project.resources.hasResource('Forgotten')).toBe(false);
  expect(project.resources.hasResource('image')).toBe(true);

  const collector = new ObjectsUsingResourceCollector(project.resources, 'font');
  ProjectBrowserHelper.exposeProjectObjects(project, collector);
  expect(collector.getObjectNames().items).toEqual(['ScoreText']);
});

// A resource is kept if all runs of letters in its name can be made of the project's words; digits
// and signs don't matter. For the first code, "Storm_2.png" needs "storm" and "png", which both
// occur, while "left" is missing for "Left over". In the fourth, the line break and tab must not
// be read as letters, or "storm" would become "tstorm". The last two match the pattern for code
// that can get at names in other ways, so everything stays.
test.each([
  ['const name = "Storm_" + 2;', ['Left over']],
  ['const name = "Left" + (isOver ? " over" : "");', ['Storm_2.png']],
  ['const name = "left " + "storm".toUpperCase() + "Over.png";', []],
  ['const pictures = {\n\tstorm: 2 };', ['Left over']],
  ['for (const { name } of game.data.resources.resources) show(name);', []],
  ['fetch("/pictures")', []],
])('code keeps the resources that it can name: %s', (inlineCode, useless) => {
  const project = new Project();
  for (const name of ['Storm_2.png', 'Left over']) {
    const resource = createResource('image');
    resource.setName(name);
    project.resources.addResource(resource);
  }
  const { events } = project.insertNewLayout('Sea', 0);
  Object.assign(events.insertNewEvent(project, eventTypes.jsCode, 0), { inlineCode });
  // Supplies the word "png", which most of the codes lack, and shows that words count wherever the
  // project stores them.
  project.variables.insertNew('Ending', 0).setString('png');
  expect(ProjectResourcesAdder.getAllUseless(project, 'image').items).toEqual(useless);
  // An export is more careful than tidying up: as soon as there is code, it keeps all resources
  // but unreferenced icons, and there are no icons here.
  expect(findResourcesInUse(project).size).toBe(2);
});

test('what only an instance or the behaviors of a scene use is in use, too', () => {
  const project = buildRichProject();
  const flag = project.getEventsFunctionsExtension('Harbor').behaviors.get('Floating');
  // The property gets no value of its own, so "Pirates" can only come from the instance's
  // overriding below.
  flag.properties.insertNew('Banner', 0).setType('Resource').addExtraInfo('image');
  flag.sharedProperties.insertNew('Chart', 0).setType('Resource').setValue('Map').addExtraInfo('image');
  const placed = project.getLayout('Shore').instances.insertNewInitialInstance();
  placed
    .addNewBehaviorOverriding(project, 'Harbor::Floating', 'Floating')
    .updateProperty('Banner', 'Pirates');
  const used = new ResourcesInUseHelper(project.resources);
  ResourceExposer.exposeWholeProjectResources(project, used);
  // The rich project uses other resources as well, so the check asks only that these two are among
  // them.
  expect([...used.getAllResources().items]).toEqual(expect.arrayContaining(['Pirates', 'Map']));
});

test('files are copied once, under free names, and the project finds them there', () => {
  const project = buildRichProject();
  project.setProjectFile('/games/lighthouse/game.json');
  // In order: one file shared by two resources, an absolute path outside of the project, a path
  // that leads out of its folder, an address, and no file at all.
  const files = [
    'art/Sea.png',
    'art/Sea.png',
    '/photos/sea.png',
    '../sea.png',
    'https://example.org/a.png',
    '',
  ];
  project.resources.load({
    resources: files.map((file, index) => ({ kind: 'image', name: `Image ${index}`, file })),
  });
  const copies: string[] = [];
  const fileSystem = Object.assign(new AbstractFileSystemJS(), {
    mkDir: () => true,
    dirExists: () => true,
    fileExists: () => true,
    clearDir: () => true,
    getTempDir: () => '/tmp',
    fileNameFrom: (path: string) => path.replace(/^.*\//, ''),
    dirNameFrom: (path: string) => path.replace(/\/[^/]*$/, ''),
    isAbsolute: (path: string) => path.startsWith('/'),
    // Resolving through a URL also removes "..", so "../sea.png" becomes /games/sea.png.
    makeAbsolute: (path: string, base: string) => new URL(path, `file://${base}/`).pathname,
    makeRelative: (path: string, base: string) =>
      path.startsWith(`${base}/`) ? path.slice(base.length + 1) : `../..${path}`,
    // Copies from /photos fail, but they are still recorded.
    copyFile: (source: string, destination: string) => {
      copies.push(`${source} > ${destination}`);
      return !source.startsWith('/photos');
    },
  });
  const copy = () =>
    ProjectResourcesCopier.copyAllResourcesTo(project, fileSystem, '/new', true, false, true);
  // The missing methods are noticed before anything is copied, which is why the list below holds
  // the copies of one run only.
  expect(copy).toThrow('you forgot AbstractFileSystemJS::writeToFile.');
  Object.assign(fileSystem, { writeToFile: () => true, readFile: () => '', readDir: () => [] });

  expect(copy()).toBe(false); // One couldn't be copied.
  // Files from outside of the project lose their folders even though folders are kept. Both are
  // then called "sea.png", and the second becomes "sea2.png". The failure in between doesn't stop
  // the copying.
  expect(copies).toEqual([
    '/games/lighthouse/art/Sea.png > /new/art/Sea.png',
    '/photos/sea.png > /new/sea.png',
    '/games/sea.png > /new/sea2.png',
  ]);
  expect(project.resources.resources.map(({ file }) => file)).toEqual([
    'art/Sea.png',
    'art/Sea.png',
    'sea.png',
    'sea2.png',
    'https://example.org/a.png',
    '',
  ]);
});

test('files that want the same name get numbers, whatever its case', () => {
  const taken = new Map();
  // The third path differs from the first only in case, so it gets 2. The fourth goes on with 3,
  // finds it taken and gets 4, and the sixth goes on with 5. The fifth is itself taken by then, so
  // a 2 is added to its own name, which gives "_22". The last has no extension and is still free.
  const paths = ['a/_.png', 'a/_3.png', 'A/_.png', 'a/_.png', 'a/_2.png', 'a/_.png', 'a/_'];
  expect(paths.map((path) => freeFileName(path, taken))).toEqual([
    'a/_.png',
    'a/_3.png',
    'A/_2.png',
    'a/_4.png',
    'a/_22.png',
    'a/_5.png',
    'a/_',
  ]);
});
