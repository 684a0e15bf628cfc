/*
 * Tests the games from a model's design to the saved file. The generated script runs in a
 * simulated scene, drafts and picture searches are checked with odd input, and edits are compared
 * member by member with the project they started from. The last part plays whole turns of a
 * conversation with a scripted model. Files are written to one temporary folder that goes at the
 * end, while the conversation is built anew before each test and changed by its turns.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, dirname, join, resolve } from 'node:path';
import { runInNewContext } from 'node:vm';
import { ProjectHelper } from '@core/project/ProjectHelper';
import type { JsonRecord } from '@core/serialization/json';
import { makeSmallPlatformer } from '@core/testing/smallPlatformer';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { findMistakes } from '../../../scripts/content/findMistakes';
import { arcadeRules } from './arcadeRules';
import { arcadeScript } from './arcadeScript';
import { draft } from './draft';
import type { ArcadePlan, Conversation, EditChange, StoredProject, TurnOptions } from './Games';
import { games } from './index';
import { buildWorld, lookNames } from './worlds';

const root = resolve('app/www/templates');
const workspace = mkdtempSync(join(tmpdir(), 'kelvaro-games-'));
afterAll(() => rmSync(workspace, { recursive: true }));
afterEach(() => vi.unstubAllGlobals());

/**
 * Nothing keeps the controller, so this signal is never aborted.
 */
const { signal } = new AbortController();
const read = (file: string): StoredProject => JSON.parse(readFileSync(file, 'utf8'));
const design = (values: object, online = false): Promise<ArcadePlan> =>
  draft(root, { ...values }, online, signal);
const make = async (values: object): Promise<string> =>
  games.createProject(root, workspace, await design(values));

/** Runs the script of the generated games with these things in its scene, for a second at a time. */
function runScript(rules: object, places: readonly (readonly [name: string, x: number, y: number])[]) {
  // The two texts are added at the end. The given places thus keep their index, and Help is the
  // last of the things.
  const things = [...places, ['Status', 0, 0] as const, ['Help', 0, 0] as const].map(([name, x, y]) => {
    // The state behind the getters and setters below. Tests read it directly to see where a thing
    // is.
    const at = { x, y, text: name };
    return {
      ...{ at, getName: () => name, getX: () => at.x, getY: () => at.y },
      ...{ getWidth: () => 50, getHeight: () => 50 },
      ...{ setX: (x: number) => Object.assign(at, { x }), setY: (y: number) => Object.assign(at, { y }) },
      setPosition: (x: number, y: number) => Object.assign(at, { x, y }),
      ...{ getText: () => at.text, setText: (text: string) => Object.assign(at, { text }) },
      ...{ getCharacterSize: () => 20, setCharacterSize() {}, setOpacity() {} },
    };
  });
  // Nobody plays: no key or button is pressed, so whatever moves does so by the script alone.
  const input = {
    isKeyPressed: () => false,
    isMouseButtonPressed: () => false,
    getCursorX: () => 0,
    getCursorY: () => 0,
  };
  const scene = {
    getObjects: (name: string) => things.filter((thing) => thing.getName() === name),
    getGame: () => ({ input }),
    getElapsedTime: () => 16,
  };
  // The script is source text. The parentheses make it an expression whose value is the function,
  // and the new context gives it no globals beside those of the language except `vnrt`.
  const arcade = runInNewContext(`(${arcadeScript})`, { vnrt: { evtTools: {} } });
  const initial = { pattern: 'bounce', speed: 390, dangerSpeed: 145, goal: 9, lives: 9 };
  // 60 frames of 16 ms make 960 ms. The scene stays the same between runs, so what the script
  // stores in it carries over to the next run.
  const run = (onFrame = () => {}): void => {
    for (let frame = 0; frame < 60; frame++) {
      arcade(scene, { ...initial, ...rules });
      onFrame();
    }
  };
  return { scene, things, run };
}

// Hero and hazard start at the same place, so that they touch from the first frame.
test('a hazard that swings stays on its way when it hits the player', () => {
  const { scene, things, run } = runScript({ mode: 'collect' }, [
    ['Hero', 612, 356],
    ['Hazard', 612, 356],
  ]);
  const { at } = things[1]!;
  let last = { ...at };
  run(() => {
    // At a danger speed of 145, a frame of 16 ms accounts for about 2.3 pixels. A hazard that was
    // thrown back or put elsewhere after the hit would exceed the limit of 10.
    expect(Math.hypot(at.x - last.x, at.y - last.y)).toBeLessThan(10);
    last = { ...at };
  });
  // The round starts with nine lives, so one hit was counted.
  expect(scene).toMatchObject({ arcadeRound: { life: 8 } });
});

// The heights lie just above the resting place at 604, on it, just below it and far below. Three
// runs give the hero 180 frames to get there.
test.each([602, 604, 606, 700, 900])('a hero that was moved to the height %i gets to the ground', (y) => {
  const { scene, things, run } = runScript({ mode: 'runner' }, [
    ['Hero', 115, y],
    ['Ledge', 115, 660],
  ]);
  for (let second = 0; second < 3; second++) run();
  expect([things[0]!.at.y, scene]).toMatchObject([604, { arcadeRound: { ground: true } }]);
});

test('a game shows the help text that an edit has given it', async () => {
  const project = read(await make({ mode: 'runner' }));
  const { output } = games.apply(project, [{ op: 'text', object: 'Help', value: 'Fang die Bienen' }]);
  // Puts the stored text into the simulated Help, lets the script run for 60 frames and reads what
  // is left. Its rules come from the project, and with them the mark that the text is the user's
  // own.
  const getHelp = ({ layouts, objects }: StoredProject) => {
    const { string } = objects.find(({ name }) => name === 'Help')!;
    const { things, run } = runScript(arcadeRules(layouts[0]!)!.rules, [['Hero', 0, 0]]);
    things.at(-1)!.setText(string!);
    run();
    return things.at(-1)!.getText();
  };
  expect([project, output].map(getHelp)).toEqual([
    'SPACE / Tap to jump  •  Collect prizes',
    'Fang die Bienen',
  ]);
});

test('the rules of games that an older version has made can be changed, and get the latest script', async () => {
  const project = read(await make({ mode: 'runner' }));
  const [event] = project.layouts[0]!.events;
  const made = event!.inlineCode;
  const script = readFileSync(join(import.meta.dirname, 'testing/formerScript.txt'), 'utf8');
  // The earlier script with rules that name nothing but the mode, split into lines as a project
  // stores its code.
  event!.inlineCode = `(${script})(runtimeScene, {"mode":"runner"});`.split('\n');
  const { output } = games.apply(project, [{ op: 'rules', goal: 20 }]);
  // The last line holds the rules, which differ by the new goal. All lines before it are the
  // script and have to match those of a newly made game.
  expect(output.layouts[0]!.events[0]!.inlineCode!.slice(0, -1)).toEqual(made!.slice(0, -1));
});

// Numbers beyond the range go to its nearest end: speed 1000 becomes 620. An unknown theme and a
// sky that is no colour code give way to the defaults, and a shooter has no prize among its
// sprites.
test('a design is limited to what plays', async () => {
  expect(
    await design({ mode: 'shooter', speed: 1000, dangerSpeed: 300, theme: 'lava', sky: 'red' }),
  ).toMatchObject({
    title: 'Arcade',
    theme: 'space',
    sky: '#162442',
    rules: { mode: 'shooter', pattern: 'bounce', speed: 620, dangerSpeed: 210, goal: 12, lives: 3 },
    sprites: [{ name: 'ship_green' }, { name: 'meteor_big' }],
  });
  // The first point is moved to the edge of the field, the second dropped and the third kept as it
  // is.
  const items = [[1300, 50], 'x', [200, 300]];
  const economy = { win: 0, price: 'free' };
  // The hazard's search can't be turned into a string: its `toString` is no function, so a plain
  // conversion would throw. The bee of the grass theme has to take over.
  const wishes = { hero: { search: 'a green frog' }, prize: 'blue gem', hazard: { search: { toString: 1 } } };
  const odd = await design({
    title: '\u202eFrog\n',
    speed: '400',
    items,
    foes: 7,
    economy,
    ...wishes,
    theme: 'grass',
  });
  expect(odd).toMatchObject({
    title: 'Frog',
    items: [
      [1210, 145],
      [200, 300],
    ],
    foes: [],
  });
  // A string is no number, even if it reads like one: '400' gives the default of 390. The win of 0
  // is raised to 1, while 'free' becomes the default price of 30.
  expect(odd.rules).toMatchObject({ speed: 390, economy: { win: 1, price: 30 } });
  expect(odd.sprites.map(({ name }) => name)).toEqual(['frog_a', 'gem_blue', 'bee_a']);
});

test('the answer says which pictures stand in for others', async () => {
  // With every request failing, the wishes have to be met from the catalogue although the turn is
  // online.
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new TypeError('fetch failed')));
  const wishes = {
    hero: { search: 'penguin, green fish', emoji: '🐧' },
    prize: { search: 'red gems, coin', emoji: '💎' },
    hazard: { search: 'snow ball', emoji: '⚪' },
  };
  const game = { mode: 'catch', theme: 'snow', ...wishes };
  const { answer, sprites } = await say(
    { action: 'create', answer: 'Your penguin is ready.', game },
    { online: true },
  );
  expect(sprites!.map(({ name }) => name)).toEqual(['fish_a', 'gem_red', 'bee_a']);
  // The fish was the second choice for the hero and the bee is the fallback for the hazard, so
  // both are reported. The gem matches the first choice of the prize and goes unmentioned.
  expect(answer).toBe(
    'Your penguin is ready.\nNo picture found for penguin (fish instead), snow ball (bee instead).',
  );
});

test('pictures are found in the singular and the plural, also by a search', async () => {
  const { sprites } = await design({ hero: 'frogs', prize: 'gems', hazard: 'a spike', mode: 'collect' });
  expect(sprites.map(({ name, standsFor }) => [name, standsFor])).toEqual([
    ['frog_a', undefined],
    ['gem_red', undefined],
    ['spikes', undefined],
  ]);
  const search = async (query: string) =>
    (await games.search({ root } as Conversation, query, '', false, signal)).map(({ name }) => name);
  expect((await search('green rockets'))[0]).toBe('ship_green');
  expect(await search('blue')).toContain('gem_blue');
  // No result is better than a wrong one: a colour alone doesn't make some other red thing an
  // apple.
  expect([await search('red apple'), await search('🍎')]).toEqual([[], []]);
  expect(await search(' ')).toHaveLength(12);
});

test("a game that can't be written leaves no folder", async () => {
  const plan = await design({ title: '...' });
  const empty = join(workspace, 'empty');
  // Bytes that are a number make the writing fail after the plan itself was accepted.
  const broken = { ...plan, sprites: [{ ...plan.sprites[0]!, bytes: 7 as unknown as Uint8Array }] };
  await expect(games.createProject(root, empty, broken)).rejects.toThrow();
  expect(readdirSync(empty)).toEqual([]);
  // The same folder then takes the intact plan. Its title of three dots leaves nothing for a
  // folder name, hence "Game", followed by six characters that vary.
  expect(basename(dirname(await games.createProject(root, empty, plan)))).toMatch(/^Game--\w{6}$/);
});

test('pictures from the web are checked, and the catalogue serves when they are wrong', async () => {
  const png = readFileSync(join(root, 'cloud-hopper/assets/coin_gold.png'));
  // Gives a real picture another size. In a PNG, the width is stored at byte 16 and the height at
  // byte 20, after the signature and the start of the first chunk. The pixels and the checksum
  // stay as they were.
  const sized = (size: number) => {
    const copy = Buffer.from(png);
    copy.writeUInt32BE(size, 16);
    copy.writeUInt32BE(size, 20);
    return copy;
  };
  const answer = (body: Buffer, type = 'image/png') =>
    new Response(new Uint8Array(body), { headers: { 'content-type': type } });
  const fetch = vi.fn();
  vi.stubGlobal('fetch', fetch);
  const find = async (emoji: string) =>
    (await games.search({ root } as Conversation, 'coin', emoji, true, signal))[0]!;

  fetch.mockResolvedValueOnce(answer(sized(72)));
  expect(await find('🐸')).toMatchObject({
    name: 'Twemoji 🐸',
    url: expect.stringMatching(/\/72x72\/1f438\.png$/),
  });
  expect(fetch.mock.calls[0]![1]).toMatchObject({ redirect: 'error' });
  // In turn: another size than 72, another content type, a file cut off after 60 bytes, one with
  // more than 100,000 bytes, and a missing one. Each has to lead to the coin from the catalogue.
  for (const wrong of [
    answer(sized(64)),
    answer(sized(72), 'text/html'),
    answer(sized(72).subarray(0, 60)),
    answer(Buffer.concat([sized(72), Buffer.alloc(100_001)])),
    new Response(null, { status: 404 }),
  ]) {
    fetch.mockResolvedValueOnce(wrong);
    expect(await find('🐸')).toMatchObject({ name: 'coin_gold' });
  }
  // The earlier calls are cleared, so that the last check covers these four alone: an emoji with a
  // skin tone, a flag made of two characters, a word and a path. None may lead to a request.
  fetch.mockClear();
  for (const emoji of ['👍🏽', '🇫🇷', 'coin', '../x'])
    expect(await find(emoji)).toMatchObject({ name: 'coin_gold' });
  expect(fetch).not.toHaveBeenCalled();
});

// --- Edits

/** The paths at which two values differ. */
function findDifferences(one: unknown, other: unknown, path = ''): string[] {
  // Compared as JSON, equal parts end the search early, and the same members in another order
  // count as a difference.
  if (JSON.stringify(one) === JSON.stringify(other)) return [];
  // A member that one side lacks arrives here as undefined, so an added instance is reported by
  // its own path, such as layouts.0.instances.3, and not by those of its members.
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return [path];
  // The order of members counts, too.
  const keys = [...new Set([...Object.keys(one), ...Object.keys(other)])];
  const found = keys.flatMap((key) =>
    findDifferences((one as never)[key], (other as never)[key], path ? `${path}.${key}` : key),
  );
  // If the members are equal one by one and the whole still differs, their order does. The path of
  // the whole is reported then.
  return found.length > 0 ? found : [path];
}

/**
 * One byte is no picture, but enough for an edit, which just asks for a Uint8Array.
 */
const sprite = { name: 'gem', bytes: new Uint8Array([1]) };
/**
 * Each project is made or read when its test opens it, so no test gets one that another has used.
 */
const projects = {
  'a generated game': () => make({ mode: 'collect' }).then(read),
  ...Object.fromEntries(
    readdirSync(root).map((slug) => [slug, async () => read(join(root, slug, `${slug}.json`))]),
  ),
  'a game made by hand': async () => makeSmallPlatformer().save() as unknown as StoredProject,
};

test.each(Object.entries(projects))('an edit of %s changes only what it names', async (_, open) => {
  const project = await open();
  const before = JSON.stringify(project);
  const edit = (change: EditChange) => {
    const { output, notes } = games.apply(project, [change]);
    expect(notes).toHaveLength(1);
    // The given project must not change, which also lets each edit below start from the same
    // state.
    expect(JSON.stringify(project)).toBe(before);
    return findDifferences(project, output);
  };
  // Without a match the search gives -1, which becomes 0, the first scene.
  const at = Math.max(
    0,
    project.layouts.findIndex(({ name }) => name === project.firstLayout),
  );
  const scene = project.layouts[at]!;
  const place = `layouts.${at}`;
  const size = project.resources.resources.length;

  const titles =
    /^((layouts\.\d+\.)?objects\.\d+\.(string|characterSize|content\.(text|characterSize))|properties\.name)$/;
  for (const path of edit({ op: 'name', value: 'Frog pond' })) expect(path).toMatch(titles);
  // The colour has three different channels, so that a mix-up would show, provided none equals the
  // scene's own.
  expect(edit({ op: 'sky', value: '#010203' })).toEqual([`${place}.r`, `${place}.v`, `${place}.b`]);

  const everything = [...scene.objects, ...project.objects];
  const [placed] = scene.instances;
  if (placed) {
    const index = scene.instances.indexOf(placed);
    // The first instance of the scene is also the first with its name, so a move without an index
    // has to reach it. The position of 1.5 isn't rounded.
    expect(edit({ op: 'move', object: placed.name, x: 1.5 })).toEqual([`${place}.instances.${index}.x`]);
  }
  expect(edit({ op: 'add', object: everything[0]!.name, x: 5 })).toEqual([
    `${place}.instances.${scene.instances.length}`,
  ]);
  // The rules of generated games write into their texts.
  const text = everything.find(({ type, name }) => type === 'TextObject::Text' && name !== 'Status');
  for (const path of text ? edit({ op: 'text', object: text.name, value: 'Hi' }) : [])
    expect(path).toMatch(/objects\.\d+\.(string|content\.text)$|inlineCode\.\d+$/);
  const image = everything.find(({ type }) => type === 'Sprite');
  if (image) {
    const frame =
      /^(layouts\.\d+\.)?objects\.\d+\.animations\.\d+\.directions\.\d+\.sprites\.\d+\.(image$|\w+CollisionMask)/;
    const paths = edit({ op: 'sprite', object: image.name, asset: sprite });
    // Beside the frames, the one other difference is the new resource. It is added at the end, so
    // its index is the former length.
    expect(paths.filter((path) => !frame.test(path))).toEqual([`resources.resources.${size}`]);
    // Frames whose mask was already off don't differ there. Splitting the text at each mask that
    // is on gives one part more than there are masks, hence the 1 taken off.
    expect(paths.filter((path) => path.endsWith('hasCustomCollisionMask'))).toHaveLength(
      JSON.stringify(image).split('"hasCustomCollisionMask":true').length - 1,
    );
  }
  // Lighting fits worlds alone; other projects would refuse the change.
  if (games.layout(project)!.world)
    for (const path of edit({ op: 'lighting', look: 'Night' }))
      expect(path).toMatch(/\.events\.\d+$|\.variables\.0\.value$/);
});

const noRule = 'Cannot apply this change. Specify an existing scene, object or supported rule.';

test('rules and prices are changed in the event of a generated game', async () => {
  const project = read(await make({ mode: 'shooter', economy: {} }));
  // Two of these four values are usable. The speed is rounded to 300, while a danger speed of 300
  // is out of range here and the lives are a string.
  const changes = [
    { op: 'rules', speed: 300.4, dangerSpeed: 300, lives: '9', pattern: 'wave' },
    { op: 'economy', win: 10, price: 30 },
    { op: 'rules', goal: 20 },
    { op: 'rules', goal: 20 },
  ];
  const { output, notes } = games.apply(project, changes);
  // Four changes leave three notes, because the goal was set to 20 twice and equal notes are
  // merged.
  expect(notes).toEqual(['speed 300, wave', '10 per win · extra life 30 · 3 wins · B to buy', 'goal 20']);
  expect(findDifferences(project, output)).toEqual([
    expect.stringMatching(/^layouts\.0\.events\.0\.inlineCode\.\d+$/),
  ]);
  expect(output.layouts[0]!.events[0]!.inlineCode!.at(-1)).toBe(
    '})(runtimeScene, {"mode":"shooter","pattern":"wave","speed":300,"dangerSpeed":145,"goal":20,"lives":3,"economy":{"win":10,"price":30}});',
  );
  // A single space makes the script differ from the generated one. Its rules are no longer
  // recognised, so the edit is refused rather than overwriting somebody's changes.
  output.layouts[0]!.events[0]!.inlineCode![3] += ' ';
  expect(() => games.apply(output, [{ op: 'rules', goal: 20 }])).toThrow(noRule);
});

test.each<[string, unknown]>([
  ['Invalid edit.', null],
  ['Invalid edit.', [1]],
  ['Specify an existing scene name.', { op: 'sky', scene: 'Nowhere', value: '#000000' }],
  ['There is no matching instance of Hero.', { op: 'move', object: 'Hero', index: 4, x: 1 }],
  ['Specify position or size.', { op: 'move', object: 'Hero', x: '100', width: 0 }],
  ['Specify position or size.', { op: 'move', object: 'Status', x: 1, width: 50 }],
  ['Choose a supported rule value.', { op: 'rules', goal: 2 }],
  ['Choose a 3D scene and a lighting preset.', { op: 'lighting', look: 'Night' }],
  ['The game writes its score into this text.', { op: 'text', object: 'Status', value: 'Bees' }],
  [noRule, { op: 'constructor' }],
  [noRule, { op: 'sprite', object: 'Hero', asset: { file: '/etc/passwd' } }],
  [noRule, { op: 'economy', win: 0, price: 1 }],
])('"%s" is the reply to %j', async (message, change) => {
  const project = read(await make({ mode: 'collect' }));
  // Every change is wrapped in a list, so [1] arrives as a list within a list and fails for not
  // being a record.
  expect(() => games.apply(project, [change as EditChange])).toThrow(message);
});

test('lighting a world again replaces its lights', () => {
  const world = read(join(root, 'rooftop-robots/rooftop-robots.json'));
  const { output } = games.apply(world, [
    { op: 'lighting', look: 'Night' },
    { op: 'lighting', look: 'Foggy forest', fog: 0.01, elevation: '9' },
  ]);
  // Both changes were applied, yet one group may remain: the second has to remove the first, or
  // the scene would be lit twice.
  const groups = output.layouts[0]!.events.filter(({ name }) => name === 'Kelvaro lighting');
  const actions = groups.map(({ events }) => events![0]!['actions']);
  // A fog of 0.01 arrives as a density of 0.0005, and the string '9' is passed over in favour of
  // an elevation of 34.
  expect(actions).toMatchObject([
    [
      { type: { value: 'Looks3D::ApplyLook3D' }, parameters: ['', '""', '"Foggy forest"'] },
      { parameters: ['', '""', '"3D look: Fog"', '"density"', '0.0005'] },
      { parameters: ['', '""', '"3D look: Sun"', '"shadowDistance"', '3200'] },
      { parameters: ['', '""', '"3D look: Sun"', '"elevation"', '34'] },
      { parameters: ['', '""', '"3D look: Bloom"', '"strength"', '0.08'] },
    ],
  ]);
});

/**
 * Pairs both modes with each look, so a new look is tested without further work here.
 */
const worlds = ['driving3d', 'arena3d'].flatMap((mode) => lookNames.map((look) => ({ mode, look })));

test.each(worlds)('the editor finds nothing wrong in a $mode world at "$look"', ({ mode, look }) => {
  // Numbers far off what a world can use. They have to be brought into range, or the editor's own
  // check would find mistakes in the result.
  const extremes = { fog: 1, elevation: 0, bloom: 9, gates: 99, spacing: 1, pickupPoints: 0, driftRate: 1e9 };
  const { world, folder, lighting } = buildWorld(root, { mode, look, title: 'Bees', ...extremes });
  expect(lighting).toBe(look);
  const project = ProjectHelper.createNewVNRTProject();
  project.load(world as unknown as JsonRecord);
  expect(findMistakes(project)).toEqual([]);
  // Each file that the world refers to has to exist in the folder it is built from.
  const missing = world.resources.resources.filter(({ file }) => !existsSync(join(folder, file)));
  expect(missing).toEqual([]);
  const titles = [...world.objects, ...world.layouts[0]!.objects].filter(({ name }) => name === 'TitleText');
  expect(titles).toMatchObject([{ string: 'Bees', content: { text: 'Bees' } }]);
});

// --- The conversation

let conversation: Conversation;
// Turns write to the conversation, its plan, edit and history among them, so every test needs its
// own.
beforeEach(() => {
  const nothing = { project: null, source: null, plan: null, edit: null, results: [], history: [] };
  conversation = { root, progress: vi.fn(), canUndo: false, ...nothing };
});
/**
 * Plays one turn. A string reaches the game as the model's raw reply, anything else as JSON;
 * `options` can replace the request, the model or the limit of the prompt.
 */
const say = (reply: unknown, options: Partial<TurnOptions> = {}) => {
  const ask = vi.fn(async () => (typeof reply === 'string' ? reply : JSON.stringify(reply)));
  const given = { idea: 'A frog', online: false, provider: 'api', fits: () => true, ask, ...options };
  return games.respond(conversation, given, signal);
};
/**
 * Opens a real file, since saving a revision needs the folder of the source as well as the
 * project.
 */
const openGame = async () => {
  const source = await make({ mode: 'collect', title: 'Frog' });
  Object.assign(conversation, { source, project: read(source) });
};

test('a reply is an answer, a search or a new game, with or without text around it', async () => {
  expect(await say('Sure! {"action":"answer","answer":" Hi "} Bye')).toEqual({ answer: 'Hi' });
  const later = { answer: 'Close the project first.', keepsIdea: true };
  expect(await say({ action: 'answer', answer: later.answer, keepIdea: true })).toEqual(later);
  const elsewhere = { answer: 'Send it there.', isForAssistant: true };
  expect(await say({ action: 'answer', answer: elsewhere.answer, toAssistant: true })).toEqual(elsewhere);
  const { results } = await say({ action: 'search', search: 'blue gem' });
  expect(results![0]).toMatchObject({
    name: 'gem_blue',
    src: expect.stringMatching(/^data:image\/png;base64,/),
  });
  expect(results).toHaveLength(3);
  expect(await say({ action: 'search', answer: 'Here are dragons.', search: 'dragon' })).toEqual({
    answer: expect.stringMatching(/^Here are dragons\.\nNo picture found for dragon\..* frog,/),
    results: [],
  });
  const game = { mode: 'collect', title: 'Frog', summary: 'Hop.' };
  expect(await say({ action: 'create', game })).toMatchObject({ title: 'Frog', answer: 'Hop.' });
  // The line break inside the answer is a real one, which strict JSON forbids, and the braces in
  // the thoughts must not be taken for the reply.
  const thoughtful = '<think>Not {this}.</think>{"action": "answer", "answer": "One.\nTwo."}';
  expect(await say(thoughtful)).toEqual({ answer: 'One.\nTwo.' });
  expect(await say({ mode: 'arena3d', title: 'Bees', look: 'Night' })).toMatchObject({
    lighting: 'Night',
    rules: { mode: 'arena3d' },
  });
  expect(conversation.plan!.title).toBe('Bees');
  // One entry for each of the eight turns so far. Ten more would make 18, but the history is held
  // at 12.
  expect(conversation.history).toHaveLength(8);
  for (let turn = 0; turn < 10; turn++) await say({ action: 'answer', answer: 'x' });
  expect(conversation.history).toHaveLength(12);
});

test('a model learns why it cannot change the rules of a game whose script was changed', async () => {
  await openGame();
  const ask = vi.fn(async (_prompt: string) => '{"action":"answer","answer":"Hi"}');
  await say('', { ask });
  // The rules in the last line stay intact; the changed line belongs to the script above them.
  conversation.project!.layouts[0]!.events[0]!.inlineCode![3] += ' ';
  await say('', { ask });
  const described = ask.mock.calls.map(([prompt]) => prompt.includes('"hasChangedScript":true'));
  expect(described).toEqual([false, true]);
});

test('a proposal keeps its instance when the user deletes another', async () => {
  await openGame();
  const change = { op: 'move', object: 'Prize', index: 1, x: 77 };
  await say({ action: 'edit', changes: [change] });
  // These are the conversation's own instances, so that removing some below is what the user's
  // deletion would do.
  const { instances } = conversation.project!.layouts[0]!;
  const [first, second] = instances.filter(({ name }) => name === 'Prize');
  // Applies the waiting edit to the project as it is now and finds the moved instance by its new x
  // of 77.
  const getMoved = () => {
    const { output } = games.apply(conversation.project!, conversation.edit!.changes);
    return output.layouts[0]!.instances.filter(({ x }) => x === 77).map((each) => each.persistentUuid);
  };
  instances.splice(instances.indexOf(first!), 1);
  // After the deletion, index 1 would mean the third prize or none. The edit has to follow the
  // second one, whose index is now 0.
  expect(getMoved()).toEqual([second!.persistentUuid]);
  instances.splice(instances.indexOf(second!), 1);
  // With its instance gone, the edit fails instead of moving a neighbour.
  expect(getMoved).toThrow('There is no matching instance of Prize.');
});

test('edits add up until they are saved, as a copy beside the game', async () => {
  await openGame();
  const { source } = conversation;
  const before = readFileSync(source!, 'utf8');
  await say({ action: 'edit', answer: 'Done.', changes: [{ op: 'name', value: 'Bee' }] });
  const changes = [{ op: 'sprite', object: 'Hero', search: 'bee' }];
  const reply = await say({ action: 'edit', changes });
  // The reply to the second turn lists both changes, as the first is still waiting to be saved.
  expect(reply.notes).toEqual(['Title → Bee', 'Hero · first frame → bee_a']);
  expect(reply.sprites).toMatchObject([{ name: 'bee_a', role: 'Hero' }]);

  const file = await games.saveRevision(conversation);
  expect(basename(file)).toMatch(/^revision-[\da-f]{8}-[\da-f]{3}\.json$/);
  const revision = read(file);
  expect(revision.properties.name).toBe('Bee');
  const { projectUuid } = JSON.parse(before).properties;
  // The copy is a project with its own id, but names the original as the owner of the saves.
  expect(revision.properties).toMatchObject({
    savesOwner: projectUuid,
    projectUuid: expect.not.stringMatching(projectUuid),
  });
  // The new picture was in memory until now. It has to lie beside the revision under the name that
  // the project uses.
  const missing = revision.resources.resources.filter((one) => !existsSync(join(dirname(file), one.file)));
  expect(missing).toEqual([]);
  expect(readFileSync(source!, 'utf8')).toBe(before);
});

test("a copy that can't be saved whole leaves nothing", async () => {
  await openGame();
  await say({ action: 'edit', changes: [{ op: 'sprite', object: 'Hero', search: 'bee' }] });
  const folder = dirname(conversation.source!);
  const files = readdirSync(folder);
  // JSON can't hold a BigInt, so writing the project throws. By then there is also a new picture
  // to save, and the folder must end up without it.
  (conversation.project as unknown as { self: unknown }).self = 1n;
  await expect(games.saveRevision(conversation)).rejects.toThrow('BigInt');
  expect(readdirSync(folder)).toEqual(files);
});

test("what can't be used is refused, and changes nothing", async () => {
  const unusable = 'The model did not return a playable design.';
  for (const reply of [
    '',
    '{"mode":"chess"}',
    '[1]',
    '{"action":"create"}',
    `{"mode":"collect"${' '.repeat(50_000)}}`,
  ])
    await expect(say(reply)).rejects.toThrow(unusable);
  for (const idea of [' ', 'x'.repeat(3001)])
    await expect(say({}, { idea })).rejects.toThrow('Describe your game in 1–3000 characters.');
  const edit = (changes: unknown[]) => say({ action: 'edit', changes });
  // No project is open at this point, so there is nothing to edit.
  await expect(edit([{ op: 'name', value: 'Bee' }])).rejects.toThrow('Save this game as a single local');
  await openGame();
  await expect(say({ mode: 'collect' })).rejects.toThrow('To create a separate game');
  // 30 changes are accepted once. With those still waiting, 30 more would make 60, above the limit
  // of 40.
  const many = Array.from({ length: 30 }, () => ({ op: 'name', value: 'Bee' }));
  await edit(many);
  const pending = conversation.edit;
  await expect(edit(many)).rejects.toThrow('Request up to 40 changes at a time.');
  const sprites = Array.from({ length: 5 }, () => ({ op: 'sprite', object: 'Hero', search: 'bee' }));
  await expect(edit(sprites)).rejects.toThrow('Choose up to four sprites.');
  // There is no saved version to return to, so it is the waiting edit that makes this undo
  // possible. Without it, the same request fails below.
  await expect(say({ action: 'undo' }, {})).resolves.toMatchObject({ undo: true });
  conversation.edit = null;
  await expect(say({ action: 'undo' })).rejects.toThrow('There is no version before this one here.');
  // The refused turns have added nothing to the waiting edit, and the history counts the two that
  // succeeded: the first edit and the undo.
  expect(pending!.changes).toHaveLength(30);
  expect(conversation.history).toHaveLength(2);
});

test('an object keeps its picture when there is none of what was wanted', async () => {
  await openGame();
  const changes = [
    { op: 'sprite', object: 'Prize', search: 'red apple' },
    { op: 'sprite', object: 'Backdrop', search: 'green forest background', emoji: '🌲' },
  ];
  const missing =
    'Done.\nNo picture found for red apple (Prize stays as it is), green forest background (Backdrop stays as it is).';
  const edit = (more: unknown[]) => say({ action: 'edit', answer: 'Done.', changes: [...changes, ...more] });
  expect(await edit([])).toEqual({ answer: missing });
  // Nothing is left of the two changes, so no empty edit may wait to be saved.
  expect(conversation.edit).toBeNull();
  // One usable change gets through, and the answer still names the pictures that weren't found.
  expect(await edit([{ op: 'name', value: 'Bee' }])).toMatchObject({
    answer: missing,
    notes: ['Title → Bee'],
  });
});

test('the picture that an object shows already is no new one', async () => {
  const source = await make({ mode: 'collect', theme: 'grass', hero: 'mouse', prize: 'heart' });
  Object.assign(conversation, { source, project: read(source) });
  // The second choice for the prize is the heart it already shows, and the mouse is the hero's
  // picture. Taking either would be reported as a change that nobody can see.
  const changes = [
    { op: 'sprite', object: 'Prize', search: 'red apple, heart' },
    { op: 'sprite', object: 'Hero', search: 'mouse', emoji: '🦔' },
  ];
  expect(await say({ action: 'edit', answer: 'Done.', changes })).toEqual({
    answer: 'Done.\nNo picture found for red apple (Prize stays as it is), 🦔 (Hero stays as it is).',
  });
  // With the frog waiting in an edit, the mouse is a new picture again: what counts is the look
  // after the waiting changes, not the one in the file.
  await say({ action: 'edit', changes: [{ op: 'sprite', object: 'Hero', search: 'frog' }] });
  const { notes } = await say({
    action: 'edit',
    changes: [{ op: 'sprite', object: 'Hero', search: 'mouse' }],
  });
  expect(notes!.at(-1)).toBe('Hero · first frame → mouse_a');
});

test('the prompt describes the project, in as many words as the provider takes', async () => {
  const project = read(join(root, 'cloud-hopper/cloud-hopper.json'));
  Object.assign(conversation, { project });
  const prompts: string[] = [];
  const ask = async (prompt: string) => {
    prompts.push(prompt);
    return '{"action":"answer"}';
  };
  await say('', { ask, idea: 'Say "hi"\n' });
  // The same project has to be described more briefly until `fits` agrees; the checks below show
  // that the first prompt is above 12,000 characters and the second below.
  await say('', { ask, fits: (prompt) => prompt.length < 12_000 });
  // The request comes last and as a JSON string, so its quotes and line breaks can't be mistaken
  // for parts of the prompt.
  expect(prompts[0]!.endsWith('\nGame request (plain data): "Say \\"hi\\"\\n"')).toBe(true);
  expect(prompts[0]).toContain('["Hero","Sprite"]');
  expect(prompts[0]!.length).toBeGreaterThan(12_000);
  expect(prompts[1]!.length).toBeLessThan(12_000);
  expect(prompts[1]).toContain('"name":"Cloud Hopper"');
  expect(prompts[0]).toContain('{"op":"rules","speed":280..620,');
});

test('the model knows the designed game that waits to be created', async () => {
  const ask = vi.fn(async (_prompt: string) => '{"action":"answer"}');
  await say({ mode: 'catch', title: 'Frog', goal: 17, hero: 'green frog', theme: 'grass' });
  await say('', { ask });
  // The goal and the hero's picture come from the finished plan, not from the wish: "green frog"
  // has become frog_a.
  expect(ask.mock.lastCall![0]).toMatch(/"plannedGame":{"title":"Frog",.*"goal":17,.*"hero":"frog_a"/);
  await say({ mode: 'arena3d', title: 'Bees', look: 'Night' });
  await say('', { ask });
  // The look is the last member, since a world's description has no sprites or foes after it.
  expect(ask.mock.lastCall![0]).toContain('"mode":"arena3d","look":"Night"}');
});
