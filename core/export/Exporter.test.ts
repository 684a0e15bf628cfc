/*
 * Exports small projects through `Exporter` into a file system kept in memory, then checks the
 * written texts and the recorded downloads. Most whole-game cases go from `makeProject` through
 * `exportGame`, which uses a fresh file system for each export; preview cases build their own
 * `Exporter`, as its last preview is part of what they check. Extensions are declared on the one
 * platform that `JsPlatform.get()` returns, so a test that adds one also has to remove it, or
 * later exports would see it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { PlatformExtension } from '../metadata/PlatformExtension';
import { Behavior } from '../model/behaviors/Behavior';
import { BehaviorsSharedData } from '../model/behaviors/BehaviorsSharedData';
import type { Project } from '../project/Project';
import { ProjectHelper } from '../project/ProjectHelper';
import type { Json, JsonRecord } from '../serialization/json';
import { SerializerElement } from '../serialization/SerializerElement';
import { isRecord } from '../tables/isRecord';
import { declareExtensions } from '../testing/declareExtensions';
import { buildRichProject } from '../testing/richProject';
import { makeWebFiles } from '../testing/webFiles';
import { action, always, event, when } from '../testing/writeEvents';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { Exporter } from './Exporter';
import { ExportOptions } from './ExportOptions';
import { joinGameData, makeCommonData } from './gameData';
import { PreviewExportOptions } from './PreviewExportOptions';
import { prepareGameAtOnce } from './prepareGame';

const runtime = 'https://editor.example/VNRT';
/**
 * Templates cut down to the placeholders and fields that exports fill in. The keys are paths
 * within `Runtime`, and a package template missing here would be missing for the exporter too.
 */
const templates = {
  'index.html': '<title><!--GAME_NAME--></title><!--SCRIPTS-->',
  'Cordova/www/index.html': '<title><!--GAME_NAME--></title><!--SCRIPTS-->',
  'FacebookInstantGames/index.html': '<title><!--GAME_NAME--></title><!--SCRIPTS-->',
  'Cordova/config.xml':
    '<widget id="GAME_PACKAGE_NAME">\n  GAME_NAME\n  <!--ANDROID_ICONS-->\n  <!--IOS_ICONS-->\n</widget>',
  'Cordova/package.json': '{"displayName":"","cordova":{"platforms":["ios"]}}',
  'Cordova/www/LICENSE.Varnoth.txt': 'Licences',
  'Electron/LICENSE.Varnoth.txt': 'Licences',
  'Electron/main.js': 'start();',
  'Electron/package.json': '{"productName":"","build":{"files":["*"]}}',
  'Electron/steam.js': 'answer();',
  'Electron/steamPreload.js': 'ask();',
  'FacebookInstantGames/fbapp-config.json': '{"instant_games":{}}',
};
/**
 * Makes new maps on every call, so files written by one export can't satisfy the expectations of
 * another.
 */
const makeFiles = (isPreview = false) =>
  makeWebFiles(
    new Map(Object.entries(templates).map(([path, text]) => [`${runtime}/Runtime/${path}`, text])),
    isPreview,
  );

/** One image is used by an object, the other is unused. */
function makeProject(more: JsonRecord = {}): Project {
  const project = ProjectHelper.createNewVNRTProject();
  // The space in the address is encoded on purpose: `cat%20cat.png` has to be decoded and made
  // safe again, which gives `assets/cat_cat.png`.
  const image = (name: string) => ({
    kind: 'image',
    name,
    file: `https://files.example/${name}%20${name}.png`,
  });
  // `more` is spread last into the single scene, so its keys replace the defaults: passing
  // `objects` removes Cat, and with it the use of the image `cat`, instead of adding to it.
  project.load({
    properties: {
      name: 'Cats & "Dogs"',
      packageName: 'com.example.cats',
      latestCompilationDirectory: '/home/ada',
      // Its resource was removed.
      platformSpecificAssets: { 'android-icon-192': 'icon' },
    },
    resources: { resources: [image('cat'), image('dog')] },
    layouts: [
      {
        name: 'Garden / 1',
        layers: [{ name: '' }],
        objects: [{ name: 'Cat', type: 'TiledSpriteObject::TiledSprite', content: { texture: 'cat' } }],
        ...more,
      },
    ],
  });
  return project;
}
/** The files of an exported game, without those of the editor. */
function exportGame(project: Project, target?: string) {
  const files = makeFiles();
  // The folder ends with a slash, which the exporter strips before it appends the folder of the
  // target; the expected paths therefore have single slashes.
  const options = new ExportOptions(project, '/export/');
  if (target) options.setTarget(target);
  // An export that can't write its files returns false instead of throwing, so this has to be
  // checked before the files are looked at.
  expect(new Exporter(files.fileSystem, runtime).exportWholeProject(options)).toBe(true);
  const texts = new Map([...files.texts].filter(([path]) => path.startsWith('/export/')));
  // `paths` joins written and downloaded files and is sorted, while `texts` keeps the order of
  // writing. Expectations on the keys of `texts` depend on that order.
  return { ...files, texts, paths: [...texts.keys(), ...files.downloads.keys()].sort() };
}

// Events count as understood the same way when their names mean the same things in both scenes.
// One and Two share `Rules`; Three has its own variable `Score`, which hides the global one, and
// so needs `Rules2`.
test('linked events are exported once for all scenes that understand them the same way', () => {
  const project = makeProject();
  const shared = always(action('SetNumberVariable', 'Score', '+', '1'), action('Hide', 'Hero'));
  const link = event('link', [], [], { target: 'Rules' });
  // Every scene also has an object named after itself. The linked events don't use it, so this
  // difference between scenes must not prevent sharing.
  const scene = (name: string, type: string, ...events: JsonRecord[]) => ({
    name,
    events,
    objects: [
      { name: 'Hero', type },
      { name, type: 'Sprite' },
    ],
  });
  // Here the link is a sub-event. Scene Four is expected to contain the linked code itself instead
  // of starting shared events.
  const under = when([], [], link);
  // Two links twice to the same events, and Three declares `Score` again at the level of the
  // scene; otherwise the scenes differ just in the object named after them.
  project.load({
    variables: [{ name: 'Score', type: 'number', value: 0 }],
    externalEvents: [{ name: 'Rules', events: [shared] }],
    layouts: [
      scene('One', 'Sprite', link),
      scene('Two', 'Sprite', link, link),
      { ...scene('Three', 'Sprite', link), variables: [{ name: 'Score', type: 'number', value: 0 }] },
      scene('Four', 'Sprite', under),
    ],
  });
  const { texts } = exportGame(project);
  // Each file is reduced to a pair: the shared events that it starts first, if any, and whether it
  // contains the linked code, recognised by `Score`. A scene that merely starts shared events has
  // a name and false.
  const contents = ['Rules', 'Rules2', 'One', 'Two', 'Three', 'Four'].map((name) => {
    const code = texts.get(`/export/scenes/${name}.js`) ?? '';
    return [/startSharedEvents\("(\w+)/.exec(code)?.[1], code.includes('Score')];
  });
  expect(contents).toEqual([
    [undefined, true],
    [undefined, true],
    ['Rules', false],
    // The second link has its own "trigger once" events.
    ['Rules', true],
    ['Rules2', false],
    [undefined, true],
  ]);
});

// The group `Enemies` is global, but Cave has just Orc and Bridge just Troll. The same linked
// events thus have to become two files, since one file would pick objects that the other scene
// lacks.
test('linked events know which objects of a global group their scene has', () => {
  const project = makeProject();
  const scene = (name: string, objectName: string) => ({
    name,
    objects: [{ name: objectName, type: 'Sprite' }],
    events: [event('link', [], [], { target: 'Rules' })],
  });
  project.load({
    objectsGroups: [{ name: 'Enemies', objects: ['Orc', 'Troll'] }],
    externalEvents: [{ name: 'Rules', events: [always(action('Hide', 'Enemies'))] }],
    layouts: [scene('Cave', 'Orc'), scene('Bridge', 'Troll')],
  });
  const { texts } = exportGame(project);
  // Takes the first object that each shared file asks for. A file that was not written gives
  // undefined and fails the comparison below.
  const hidden = ['Rules', 'Rules2'].map((name) =>
    /getLivingObjects\("(\w+)/.exec(texts.get(`/export/scenes/${name}.js`) ?? ''),
  );
  expect(hidden.map((found) => found?.[1])).toEqual(['Orc', 'Troll']);
});

// Windows reserves `con` as a device name, and common file systems limit names to 255 bytes. The
// first gets an underscore, the second is cut to 100 characters.
test('scenes may have names that no file can have', () => {
  const project = makeProject();
  for (const name of ['con', 'x'.repeat(300)]) project.insertNewLayout(name, 0);
  const { paths } = exportGame(project);
  // The paths are sorted by character code, so `Garden_1.js` comes before the lower-case names,
  // whatever the order of the scenes.
  expect(paths.filter((path) => path.includes('/scenes/'))).toEqual([
    '/export/scenes/Garden_1.js',
    '/export/scenes/con_.js',
    `/export/scenes/${'x'.repeat(100)}.js`,
  ]);
});

test('a game gets only what it uses, under names that are safe in URLs', () => {
  const { texts, downloads } = exportGame(makeProject());
  // This list is in the order of writing: the scenes come first, the page after the data and the
  // options it loads.
  expect([...texts.keys()]).toEqual([
    '/export/scenes/Garden_1.js',
    '/export/data.js',
    '/export/options.js',
    '/export/index.html',
    '/export/LICENSE.Varnoth.txt',
  ]);
  // Maps destinations to sources. The image `dog` is absent because nothing uses it.
  expect(Object.fromEntries(downloads)).toEqual({
    '/export/vnrt.js': `${runtime}/Runtime/vnrt.js`,
    '/export/vnrt-2d.js': `${runtime}/Runtime/vnrt-2d.js`,
    '/export/assets/cat_cat.png': 'https://files.example/cat%20cat.png',
  });
  // The version is the time of the export, so its value can't be expected. The back-reference `\1`
  // instead demands that all four scripts carry the same one, in the order in which they must
  // load.
  expect(texts.get('/export/index.html')).toMatch(
    /<title>Cats &amp; &quot;Dogs&quot;<\/title>.*"vnrt.js(\?version=\d+)".*"vnrt-2d.js\1".*"data.js\1".*"options.js\1"/s,
  );
  // The key stays the real name of the scene, by which the game looks it up; just the path is made
  // safe.
  expect(texts.get('/export/options.js')).toContain('"Garden / 1":[{"path":"scenes/Garden_1.js"');
  const data = texts.get('/export/data.js');
  expect(data).toContain('"file":"assets/cat_cat.png"');
  // The project's last export folder is a path on its author's computer, and must not reach
  // players.
  expect(data).not.toContain('/home/ada');

  // Files from a disk have plain paths instead of encoded addresses. The colon and the space of
  // `cat: asleep.png` together become one underscore.
  const onDisk = makeProject();
  onDisk.getResourcesManager().getResource('cat').setFile('/home/ada/cat: asleep.png');
  expect(exportGame(onDisk).texts.get('/export/data.js')).toContain('"file":"assets/cat_asleep.png"');
});

test('a game has nothing that only the editor needs', () => {
  // Matched against dotted paths such as `layouts.0.name`. The first pattern is bound just to the
  // end and so finds its fields at any depth; the last two are bound to the start as well.
  const isPrivate = [
    /(metadata|origin\..*|assetStore\w*|label|fullName|shortDescription|folderName|comment|sentence|tags.*)$/,
    /(tests|eventsFunctions|eventsFunctionsExtensions)\.\d+\.(author|description|group|source)$/,
    /^properties\.(author\w+\..*|categories.*|latestCompilationDirectory|templateSlug|initialVNVersion)$/,
    /^layouts\.\d+\.editorSettings\..*$/,
  ];
  const marked: string[] = [];
  // Rebuilds the data with every private text replaced by `private` and its own path, so that a
  // leak found later tells which field it came from. Other values stay as they are.
  const mark = (value: Json, path: string): Json => {
    if (typeof value === 'string') {
      if (!isPrivate.some((pattern) => pattern.test(path))) return value;
      marked.push(path);
      // Fields ending in `metadata` hold JSON as text, so the marks are put inside it and the
      // result still parses; an empty text counts as an empty record.
      const text = `private ${path}`;
      return path.endsWith('metadata')
        ? JSON.stringify({ ...JSON.parse(value || '{}'), layers: text, localFilePath: text })
        : text;
    }
    // The index becomes a part of the path, which is what `\d+` in the patterns matches.
    if (Array.isArray(value)) return value.map((item, index) => mark(item, `${path}.${index}`));
    return isRecord(value)
      ? Object.fromEntries(
          Object.entries(value).map(([key, item]) => [key, mark(item, path ? `${path}.${key}` : key)]),
        )
      : value;
  };
  const project = buildRichProject();
  // The keeper's animations are also given to the boat, under `animatable`, so that marking and
  // exporting pass through animations held there too.
  const { animations } = project.objects.getObject('Keeper').save();
  const boat = project.getLayout('Shore').getObjects().getObject('Boat');
  boat.load({ ...boat.save(), animatable: { animations: animations! } });
  project.load(mark(project.save(), '') as JsonRecord);
  // Has to follow the load, so that the extensions are declared from the marked texts.
  declareExtensions(project);

  const { texts } = exportGame(project);
  // The game only has the data of extensions that it uses.
  const files = new Map(project.resources.resources.map(({ name, file }) => [name, file]));
  // Naming all extensions of the project puts their data in, whether or not the game uses them, so
  // that private texts there are searched as well.
  const extensions = new Set(project.extensions.map(({ name }) => name));
  const { resources, data: scenes } = prepareGameAtOnce(project);
  const data = joinGameData({ game: makeCommonData(project, resources, files, extensions), scenes });
  // Searches both the exported files and the joined data. The pattern takes the path along, so a
  // failure lists the leaking fields.
  const found = [...texts.values(), data].flatMap((text) => text.match(/private [\w.]+/g) ?? []);
  expect(found).toEqual([]);
  // Without this, patterns that no longer match the format of projects would mark nothing, and the
  // expectation above would hold for no reason.
  expect(marked.length).toBeGreaterThan(50);
  // Files that name others are useless without the first, and custom objects pass properties on by the second.
  expect(['gull.png', '"choices":[{"value":"Big"}'].filter((text) => !data.includes(text))).toEqual([]);
});

test('texts in events stay as they are, whatever ends a line in them', () => {
  // U+2028 and U+2029 end a line in JavaScript, but have been allowed in string literals since
  // ES2019. Code that splits or reindents text at line ends could damage them.
  const text = '"one\u2028two\u2029three"';
  const { texts } = exportGame(makeProject({ events: [always(action('SetWindowTitle', text))] }));
  expect(texts.get('/export/scenes/Garden_1.js')).toContain(text);
});

test('code written by hand may name any resource, so all are exported', () => {
  // The name is put together while the game runs, so searching the code for `dog` would not find
  // it.
  const script = event('jsCode', [], [], { inlineCode: ['show("do" + "g");'] });
  const { downloads } = exportGame(makeProject({ events: [script] }));
  expect([...downloads.keys()]).toContain('/export/assets/dog_dog.png');
});

test.each([
  [
    'electron',
    ['LICENSE.Varnoth.txt', 'data.js', 'index.html', 'main.js', 'package.json'],
    /"appId": "com.example.cats".*"name": "cats"/s,
  ],
  [
    'cordova',
    ['config.xml', 'package.json', 'www/LICENSE.Varnoth.txt', 'www/data.js', 'www/index.html'],
    /"displayName": "Cats/,
  ],
  ['facebookInstantGames', ['LICENSE.Varnoth.txt', 'data.js', 'fbapp-config.json', 'index.html'], null],
])('a package for %s', (target, expected, description) => {
  const { texts, paths } = exportGame(makeProject(), target);
  // Just a part of the files is listed. Cordova keeps the game in `www`, below the package's own
  // files, while the other two have both in one folder.
  expect(paths).toEqual(expect.arrayContaining(expected.map((path) => `/export/${path}`)));
  // The Facebook package passes null, as no `package.json` is expected of it.
  if (description) expect(texts.get('/export/package.json')).toMatch(description);
  // The name is escaped for XML, and the icon placeholders vanish along with their lines, because
  // the project's one icon refers to a resource that doesn't exist.
  if (target === 'cordova')
    expect(texts.get('/export/config.xml')).toBe(
      '<widget id="com.example.cats">\n  Cats &amp; &quot;Dogs&quot;\n</widget>',
    );
});

test('an icon keeps the format that its name tells', () => {
  const project = makeProject();
  // The ending is in capitals, but is expected in lower case, in the configuration as well as in
  // the name of the copied file.
  project.getResourcesManager().getResource('cat').setFile('https://files.example/cat.JPG');
  project.getPlatformSpecificAssets().set('android', 'icon-72', 'cat');
  const { texts, downloads } = exportGame(project, 'cordova');
  expect(texts.get('/export/config.xml')).toContain('<icon src="res/android/icon-72.jpg"');
  expect(downloads.has('/export/res/android/icon-72.jpg')).toBe(true);
});

test('only the desktop package of a game that uses Steam carries its library', () => {
  const extension = new PlatformExtension();
  extension.setExtensionInformation('Steam', 'Steam', '', '', '');
  // An npm dependency, which goes into the `package.json` of the desktop package instead of being
  // copied as a script.
  extension.addDependency().setDependencyType('npm').setExportName('steamworks.js').setVersion('0.3.1');
  extension
    .addAction('Claim', '', '', '', '', '')
    .setFunctionName('vnrt.steamworks.claim')
    .setIncludeFile('Extensions/Steam/tools');
  JsPlatform.get().addNewExtension(extension);
  // Looks for lower-case `steam` in paths and texts together. The scene is found by the called
  // function `vnrt.steamworks.claim`, and `steam.js` by its name, as its template doesn't contain
  // the word.
  const steamIn = (more: JsonRecord) =>
    [...exportGame(makeProject(more), 'electron').texts]
      .filter(([path, text]) => /steam/.test(path + text))
      .map(([path]) => path.replace('/export/', ''));
  // The extension is on the platform, but nothing in the game uses it, so neither its library nor
  // the two Steam templates may appear.
  expect(steamIn({})).toEqual([]);
  expect(steamIn({ events: [always(action('Steam::Claim'))] }).sort()).toEqual([
    'package.json',
    'scenes/Garden_1.js',
    'steam.js',
    'steamPreload.js',
  ]);
  JsPlatform.get().removeExtension('Steam');
});

test('only desktop games that are played together may run twice on one computer', () => {
  const extension = new PlatformExtension();
  extension.setExtensionInformation('Multiplayer', 'Multiplayer', '', '', '');
  extension
    .addAction('Join', '', '', '', '', '')
    .setFunctionName('join')
    .setIncludeFile('Extensions/Multiplayer/tools');
  JsPlatform.get().addNewExtension(extension);
  // Registered at once, so that the extension is also removed when an expectation below fails.
  onTestFinished(() => JsPlatform.get().removeExtension('Multiplayer'));
  // The space after the colon matters: the pattern relies on `package.json` being written with
  // indentation.
  const mayRunTwice = (more: JsonRecord) =>
    /"mayRunTwice": true/.test(exportGame(makeProject(more), 'electron').texts.get('/export/package.json')!);
  expect(mayRunTwice({})).toBe(false);
  expect(mayRunTwice({ events: [always(action('Multiplayer::Join'))] })).toBe(true);
});

test.each([
  ['steamworks.js', '0.3.1', true],
  ['@scope/tool.js', '^1.2.0-beta.1 || >=2 <3.x', true],
  ['tool', 'latest', true],
  ['tool', '', true],
  ['steamworks.js', 'https://files.example/steam.tgz', false],
  ['steamworks.js', 'npm:other@1.0.0', false],
  ['tool', 'user/repository', false],
  ['tool', '..', false],
  ['../tool', '1.0.0', false],
])('desktop packages only install packages of the registry: %s %s', (exportName, version, isAllowed) => {
  const extension = new PlatformExtension();
  extension.setExtensionInformation('Kit', 'Kit', '', '', '');
  extension.addDependency().setDependencyType('npm').setExportName(exportName).setVersion(version);
  extension
    .addAction('Use', '', '', '', '', '')
    .setFunctionName('use')
    .setIncludeFile('Extensions/Kit/tools');
  JsPlatform.get().addNewExtension(extension);
  onTestFinished(() => JsPlatform.get().removeExtension('Kit'));
  // A function, so that the export itself runs inside the expectation that it throws.
  const readDependencies = () =>
    JSON.parse(
      exportGame(makeProject({ events: [always(action('Kit::Use'))] }), 'electron').texts.get(
        '/export/package.json',
      )!,
    ).dependencies;
  // An empty version becomes `*`. For refusals the message is compared too, since `exportGame`
  // would also throw, by its own expectation, if the exporter had merely returned false.
  if (isAllowed) expect(readDependencies()).toEqual({ [exportName]: version || '*' });
  else expect(readDependencies).toThrow(`"${exportName}" in the version "${version}"`);
});

test('scripts of extensions are exported with what uses them, and 3D effects only with 3D objects', () => {
  const extension = new PlatformExtension();
  extension.setExtensionInformation('Deep', 'Deep', '', '', '');
  // This object brings the 3D runtime with it, and thereby makes the effect below worth exporting.
  extension.addObject('Box', 'Box', '', '').addIncludeFile('Extensions/3D/Box');
  extension.addEffect('Fog').setIncludeFile('Extensions/3D/Fog');
  // Has two scripts and one other file. Scripts are declared without their ending and get `.js`,
  // while the required file keeps the name it has.
  extension
    .addBehavior('Swim', 'Swim', 'Swim', '', '', '', '', new Behavior(), new BehaviorsSharedData())
    .addIncludeFile('Extensions/Deep/Water')
    .addIncludeFile('Extensions/Deep/Swim')
    .addRequiredFile('Extensions/Deep/Swim.wasm');
  extension
    .addAction('Dive', '', '', '', '', '')
    .setFunctionName('vnrt.deep.dive')
    .setIncludeFile('Extensions/Deep/Dive');
  JsPlatform.get().addNewExtension(extension);

  // The scene has the fog effect in every case, so the expected lists differ just by what `more`
  // adds.
  const scriptsOf = (more: JsonRecord) =>
    exportGame(
      makeProject({ layers: [{ name: '', effects: [{ name: 'Fog', effectType: 'Deep::Fog' }] }], ...more }),
    )
      .paths.filter((path) => /vnrt-3d|Extensions/.test(path))
      .map((path) => path.replace('/export/', ''));
  expect(scriptsOf({})).toEqual([]);
  // Using one action brings its own script, not those of the extension's objects, behaviors or
  // effects.
  expect(scriptsOf({ events: [always(action('Deep::Dive'))] })).toEqual(['Extensions/Deep/Dive.js']);
  expect(scriptsOf({ objects: [{ name: 'Box', type: 'Deep::Box' }] })).toEqual([
    'Extensions/3D/Box.js',
    'Extensions/3D/Fog.js',
    'vnrt-3d.js',
  ]);
  // A text object is 2D, so the behavior's files are expected without the fog or the 3D runtime.
  const swimmer = {
    name: 'Cat',
    type: 'TextObject::Text',
    behaviors: [{ name: 'Swim', type: 'Deep::Swim' }],
  };
  expect(scriptsOf({ objects: [swimmer] })).toEqual([
    'Extensions/Deep/Swim.js',
    'Extensions/Deep/Swim.wasm',
    'Extensions/Deep/Water.js',
  ]);
  JsPlatform.get().removeExtension('Deep');
});

test('an extension with lifecycle functions is exported with its project, even if nothing refers to it', () => {
  const extension = new PlatformExtension();
  extension.setExtensionInformation('Clock', 'Clock', '', '', '');
  // The script is given by its full address, and is exported to the folder `code` under its last
  // part, `tick.js`.
  extension.addLifecycleFunction().addIncludeFile('https://editor.example/functions/tick.js');
  JsPlatform.get().addNewExtension(extension);
  const project = makeProject();
  // Exports anew on each call, because the project is changed between the two.
  const isExported = () => exportGame(project).paths.includes('/export/code/tick.js');
  // The platform can still have those of another project.
  expect(isExported()).toBe(false);
  // Having an extension of the same name is what ties the project to the one on the platform; no
  // event or object mentions it.
  project.insertNewEventsFunctionsExtension('Clock', 0);
  expect(isExported()).toBe(true);
  JsPlatform.get().removeExtension('Clock');
});

test('the test helpers of an extension are only exported for gameplay tests of games that use it', () => {
  const extension = new PlatformExtension();
  extension
    .setExtensionInformation('Kit', 'Kit', '', '', '')
    .addGameplayTestIncludeFile('Extensions/Kit/Helpers', '');
  extension.addObject('Box', 'Box', '', '').addIncludeFile('Extensions/Kit/Box');
  JsPlatform.get().addNewExtension(extension);
  // The folder is a parameter because the exporter recognises gameplay tests by its ending,
  // `gameplay-test-preview`, and by nothing in the options.
  const getPage = (folder: string, objects: JsonRecord[]) => {
    const { fileSystem, texts } = makeFiles(true);
    new Exporter(fileSystem, runtime).exportProjectForPreview(
      new PreviewExportOptions(makeProject({ objects }), folder),
    );
    return texts.get(`${folder}/index.html`);
  };
  const box = { name: 'Box', type: 'Kit::Box' };
  // The order counts: the runtime for tests comes first, then the object's script, then the
  // helpers.
  expect(getPage('/gameplay-test-preview', [box])).toMatch(/vnrt-gameplay-tests.*Kit\/Box.*Kit\/Helpers/s);
  expect(getPage('/gameplay-test-preview', [])).not.toContain('Helpers');
  expect(getPage('/preview', [box])).not.toContain('Helpers');
  JsPlatform.get().removeExtension('Kit');
});

test('the in-game editor has all that custom objects need, also those that no scene uses', () => {
  const extension = new PlatformExtension();
  extension.setExtensionInformation('Kit', 'Kit', '', '', '');
  for (const name of ['Tower', 'Roof']) extension.addObject(name, name, '', '').addIncludeFile(`Kit/${name}`);
  JsPlatform.get().addNewExtension(extension);
  onTestFinished(() => JsPlatform.get().removeExtension('Kit'));
  // Roof is reached just through Tower, whose default variant contains it, and no scene has a
  // Tower. Both scripts must still be found.
  const defaultVariant = { objects: [{ name: 'Roof', type: 'Kit::Roof' }] };
  const project = makeProject();
  project.load({
    eventsFunctionsExtensions: [{ name: 'Kit', eventsBasedObjects: [{ name: 'Tower', defaultVariant }] }],
  });
  // Exports the same project in either mode and returns which of three parts, two scripts and one
  // key of the data, occur in the page or the data.
  const findParts = (isInGameEdition: boolean) => {
    const { fileSystem, texts } = makeFiles(true);
    const options = new PreviewExportOptions(project, '/preview');
    options.setIsInGameEdition(isInGameEdition);
    new Exporter(fileSystem, runtime).exportProjectForPreview(options);
    const written = ['index.html', 'data.js'].map((name) => texts.get(`/preview/${name}`)).join();
    return ['Kit/Tower.js', 'Kit/Roof.js', '"eventsBasedObjects"'].filter((part) => written.includes(part));
  };
  // Counts suffice here: three means that nothing is missing, zero that a normal preview carries
  // none of it.
  expect([findParts(true).length, findParts(false).length]).toEqual([3, 0]);
});

test('a preview refers to what is on the web, and a running one gets data and options', () => {
  const { fileSystem, texts, downloads } = makeFiles(true);
  const exporter = new Exporter(fileSystem, runtime);
  const project = makeProject();
  const options = new PreviewExportOptions(project, 'https://editor.example/preview');
  options.useWebsocketDebuggerClientWithServerAddress('127.0.0.1', '3030', 'secret');
  options.addScreenshotCapture(3000, 'https://up.example', 'https://down.example');
  // Of the two functions, `onSceneLoaded` is a lifecycle function and `Rise` is not, so the
  // options must list just the first.
  const { eventsFunctions } = project.insertNewEventsFunctionsExtension('Tides', 0);
  for (const name of ['Rise', 'onSceneLoaded']) eventsFunctions.insertNewEventsFunction(name, 0);
  exporter.exportProjectForPreview(options);
  // The runtime and the image already have web addresses, so the preview refers to them and copies
  // nothing.
  expect(downloads.size).toBe(0);
  expect(texts.get('https://editor.example/preview/index.html')).toContain(
    `src="${runtime}/Runtime/vnrt.js"`,
  );

  // The result combines the given options with the scripts remembered from the last preview, so a
  // preview has to be exported before this is called.
  const optionsOf = (some: PreviewExportOptions) => {
    const element = new SerializerElement();
    exporter.serializeRuntimeGameOptions(some, element);
    return element.toPlain() as JsonRecord;
  };
  // Runtime scripts have the hash 0, as the options were given none for them. The debugger's
  // script is there because of the connection, and the scene's data has a script of its own, apart
  // from that of the game.
  expect(optionsOf(options)).toEqual({
    isPreview: true,
    debuggerConnection: { kind: 'webSocket', address: '127.0.0.1', port: '3030', token: 'secret' },
    captures: [
      { delayInMilliseconds: 3000, signedUrl: 'https://up.example', publicUrl: 'https://down.example' },
    ],
    scriptFiles: [
      { path: `${runtime}/Runtime/vnrt.js`, hash: 0 },
      { path: `${runtime}/Runtime/vnrt-2d.js`, hash: 0 },
      { path: `${runtime}/Runtime/vnrt-debugger.js`, hash: 0 },
    ],
    sceneScripts: { 'Garden / 1': [{ path: 'scenes/Garden_1.js', hash: expect.any(Number) }] },
    dataScripts: [
      { name: 'game', path: 'data.js', hash: expect.any(Number) },
      { name: 'layouts/Garden / 1', path: 'data/Garden_1.js', hash: expect.any(Number) },
    ],
    lifecycleFunctions: { Tides: ['onSceneLoaded'] },
  });

  project.getLayoutAt(0).setName('Park');
  const changes = new PreviewExportOptions(project, 'https://editor.example/preview');
  // Keeps the files of the running preview in place while the changed ones are written.
  changes.setShouldClearExportFolder(false);
  // Replaces the remembered preview. Without this, the data below would still have the scene's old
  // name, because the project is the same object and its remembered data would be reused.
  exporter.exportProjectForPreview(changes);
  // The empty record accepts any first entry, but the length of the list still has to be two.
  expect(optionsOf(changes)).toMatchObject({ isPreview: true, dataScripts: [{}, { name: 'layouts/Park' }] });
  const data = new SerializerElement();
  exporter.serializeProjectData(project, changes, data);
  expect(data.toPlain()).toMatchObject({ layouts: [{ name: 'Park' }] });
});

test('a folder that can not be written is a failure', () => {
  const { fileSystem } = makeFiles();
  // Refuses every write but stays a function, so the exporter's check for a complete file system
  // still passes.
  fileSystem.writeToFile = () => false;
  const exporter = new Exporter(fileSystem, runtime);
  // Keeps the expected message out of the test output and records it for the check below.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(exporter.exportWholeProject(new ExportOptions(makeProject(), '/export'))).toBe(false);
  expect(log).toHaveBeenCalledWith(expect.stringContaining("can't be written"));
  log.mockRestore();
  // The same failure is reported in two ways: whole games log it and return false, while previews
  // let the error through to the caller.
  expect(() => exporter.exportProjectForPreview(new PreviewExportOptions(makeProject(), '/preview'))).toThrow(
    "can't be written",
  );
});
