/*
 * Turns the plan of a 2D game into a project folder with images, sounds, credits and one scene.
 * The blank template supplies the project's frame and two objects that serve as models; its own
 * objects and images are replaced. Positions come from the mode and, in part, from the plan, while
 * the game itself runs in a single JavaScript event. That script finds objects by name and counts
 * with fixed sizes, so the names, sizes and positions used here have to agree with it.
 */
import { randomUUID } from 'node:crypto';
import { copyFile, mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { writeRuleCode } from './arcadeRules';
import type { ArcadePlan, SpriteAsset, StoredInstance, StoredObject, StoredResource } from './Games';
import { identify, writeGameFolder } from './newGame';
import {
  artAuthor,
  blankTemplate,
  catalog,
  credit,
  findAsset,
  platformerTemplate,
  readTemplate,
} from './sprites';
import { readColor } from './values';

type Point = readonly [x: number, y: number];
type Size = readonly [width: number, height: number];

/**
 * Part of the name of the backdrop image: "grass" gives `background_color_hills_front`. Every
 * theme but "space" needs an entry here.
 */
const lands: Readonly<Record<string, string>> = {
  grass: 'hills',
  sand: 'desert',
  snow: 'trees',
  purple: 'mushrooms',
  stone: 'hills',
};
/**
 * The top left corner of the hero, as all positions are: 612 plus half of its 56 pixels is 640,
 * the middle of a field 1280 wide.
 */
const centre: Point = [612, 356];
/** Around the player at the start. */
const safeDistance = 240;

/** Where things are in each mode. What the plan says counts where players can move freely. */
function placeThings({ rules: { mode }, items, foes, enemies }: ArcadePlan) {
  const isJumping = mode === 'runner' || mode === 'platform';
  const isFalling = mode === 'catch' || mode === 'shooter';
  // Modes without an entry, dodge and shooter, get no prizes.
  const prizes: Readonly<Partial<Record<typeof mode, readonly Point[]>>> = {
    platform: [
      [168, 443],
      [495, 303],
      [798, 173],
      [1095, 418],
      [345, 600],
    ],
    catch: [
      [220, 105],
      [510, 305],
      [914, 180],
    ],
    runner: [
      [420, 455],
      [785, 552],
      [1150, 480],
    ],
    collect:
      items.length > 0
        ? items
        : [
            [190, 170],
            [960, 285],
            [345, 565],
            [1130, 595],
          ],
  };

  // The plan's number is only an upper wish: 5 enemies become 2 in a runner and 3 in a platform
  // game. With none, `placeHazard` is never called, so its divisions by `count` can't meet zero.
  const count = Math.min(enemies, mode === 'runner' ? 2 : mode === 'platform' ? 3 : 6);
  const placeHazard = (i: number): Point => {
    // Spreads them evenly and staggers their height: three hazards start at x 198, 595 and 992,
    // and at y 95, 162 and 229.
    if (isFalling) return [Math.round((1190 * (i + 0.5)) / count), 95 + 67 * i];
    // A hazard is 52 high, so at 608 it stands on the ground, whose top is 660.
    if (mode === 'runner') return [670 + 600 * i, 608];
    if (mode === 'platform') return [460 + 290 * i, 608];
    // Example: the second of four hazards without a planned place gets 431, 294. That is about 191
    // from the centre, less than 240, so it moves up to y 145 and is then about 278 away.
    const [x, y] = foes[i] ?? [Math.round((1150 * (i + 0.5)) / count), 145 + ((149 * i) % 370)];
    return [x, Math.hypot(x - centre[0], y - centre[1]) < safeDistance ? 145 : y];
  };

  // Ten tiles of 128 cover the full width of 1280.
  const ground = isJumping ? Array.from({ length: 10 }, (_, i): Point => [128 * i, 660]) : [];
  const ledges: readonly Point[] =
    mode === 'platform'
      ? [
          [85, 505],
          [416, 365],
          [720, 235],
          [1000, 480],
        ]
      : [];
  // A jumping hero starts at 604, so its feet, 56 lower, touch the ground at 660.
  return {
    hero: isJumping ? ([115, 604] as const) : isFalling ? ([612, 636] as const) : centre,
    ground,
    ledges,
    prizes: prizes[mode] ?? [],
    hazards: Array.from({ length: count }, (_, i) => placeHazard(i)),
  };
}

/** Writes a designed 2D game as a project of its own. */
export function createProject(root: string, workspace: string, plan: ArcadePlan): Promise<string> {
  // Only letters, digits, spaces and hyphens get into the folder's name: "Cat: Run!" becomes "Cat
  // Run". The project itself keeps the full title.
  const name = plan.title
    .replace(/[^\p{L}0-9 -]/gu, '')
    .trim()
    .slice(0, 36);
  return writeGameFolder(workspace, `Game-${name}-`, async (folder) => {
    const project = readTemplate(root, blankTemplate);
    const scene = project.layouts[0]!;
    // Both models must exist in the template. They are cloned later and don't become part of the
    // game.
    const findModel = (wanted: string) => project.objects.find((object) => object.name === wanted)!;
    const [spriteModel, textModel] = [findModel('Meteor'), findModel('ScoreText')];

    // The script plays sounds by their path under `assets/sfx/`, so they keep their files and
    // resource entries.
    const sounds = project.resources.resources.filter(({ file }) => file.startsWith('assets/sfx/'));
    // This also creates `assets`, where `addSprite` writes its images.
    await mkdir(join(folder, 'assets/sfx'), { recursive: true });
    for (const { file } of sounds) {
      await mkdir(dirname(join(folder, file)), { recursive: true });
      await copyFile(join(root, blankTemplate, file), join(folder, file));
    }
    // Both files have the same name, so the template's name is put in front.
    for (const slug of [blankTemplate, platformerTemplate])
      await copyFile(join(root, slug, 'assets/LICENSES.md'), join(folder, `${slug}-licenses.md`));

    const objects: StoredObject[] = [];
    const images: StoredResource[] = [];
    const instances: StoredInstance[] = [];
    const credits = [
      `${artAuthor.name}, CC0 — ${artAuthor.address}`,
      'See the source pack details in this folder.',
    ];

    // The file's path is also the resource's name, and the sprite refers to its image by it. All
    // three have to stay the same.
    const addSprite = async (objectName: string, sprite: SpriteAsset): Promise<void> => {
      const file = `assets/${objectName}.png`;
      await writeFile(join(folder, file), sprite.bytes);
      const image = { file, name: file, metadata: '', kind: 'image', smoothed: true, userAdded: true };
      images.push(image);
      objects.push(makeSprite(spriteModel, objectName, file));
      const source = sprite.url ? `${credit}\n${sprite.url}` : `${sprite.slug} / ${sprite.name}`;
      credits.push(`${objectName}: ${source}`);
    };
    // Without a size, the instance is marked as having no custom size, and the zeros are mere
    // fillers. The named layers must exist in the template's scene, whose layers are kept.
    const place = (
      objectName: string,
      [x, y]: Point,
      size: Size | null,
      zOrder: number,
      layer = '',
    ): void => {
      const [width, height] = size ?? [0, 0];
      const persistentUuid = randomUUID();
      const shape = { x, y, customSize: size !== null, keepRatio: false, width, height, layer, zOrder };
      const rest = { initialVariables: [], numberProperties: [], stringProperties: [] };
      instances.push({ name: objectName, ...shape, persistentUuid, angle: 0, locked: false, ...rest });
    };
    const addText = (objectName: string, text: string, characterSize: number, at: Point): void => {
      objects.push(makeText(textModel, objectName, text, characterSize));
      place(objectName, at, null, 9, 'HUD');
    };

    const { theme, rules } = plan;
    const isInSpace = theme === 'space';
    const art = catalog(root);
    for (const sprite of plan.sprites) {
      // A role "hero" becomes the object "Hero", the spelling that the script looks for.
      const role = sprite.role ?? '';
      await addSprite(role.charAt(0).toUpperCase() + role.slice(1), sprite);
    }
    await addSprite(
      'Backdrop',
      findAsset(art, '', isInSpace ? 'nebula' : `background_color_${lands[theme]}_front`),
    );
    // No instance is placed: the script creates the pulses while the game runs, which needs the
    // object to exist.
    if (rules.mode === 'shooter') await addSprite('Pulse', findAsset(art, '', 'laser_cyan'));
    const things = placeThings(plan);
    // Ground and ledges are instances of one object in different sizes. Ledges occur only in
    // platform games, which have ground too, so this check covers both.
    if (things.ground.length > 0)
      await addSprite('Ledge', findAsset(art, '', `platform_${isInSpace ? 'purple' : theme}`));

    // Other backdrops fill only the lower 470 pixels, and the scene's colour shows above them as
    // the sky.
    const backdrop: [Point, Size] = isInSpace
      ? [
          [0, 0],
          [1280, 720],
        ]
      : [
          [0, 250],
          [1280, 470],
        ];
    place('Backdrop', ...backdrop, 0, 'Background');
    // The script takes the hero to be 56 pixels wide and high when it lands it on ledges and stops
    // it at the edges.
    place('Hero', things.hero, [56, 56], 5);
    for (const at of things.ground) place('Ledge', at, [128, 60], 2);
    for (const at of things.ledges) place('Ledge', at, [216, 40], 2);
    for (const at of things.prizes) place('Prize', at, [40, 40], 2);
    for (const at of things.hazards) place('Hazard', at, [52, 52], 2);
    addText('Status', `Score 0 / ${rules.goal}     Lives ${rules.lives}`, 30, [28, 20]);
    // The script remembers this object's place and size, and puts its own hint in place of the
    // title when a round starts, unless the rules have `hasOwnHelp`.
    addText('Help', plan.title, 21, [30, 62]);
    if (plan.sprites.some(({ url }) => url)) addText('Credit', credit, 13, [15, 698]);

    identify(project, plan.title, plan.summary);
    project.properties['author'] = '';
    // Black bars keep the whole field on the screen: what is outside of it can hit, too.
    project.properties['sizeOnStartupMode'] = '';
    // A sky that can't be read as a colour becomes black.
    const [r, v, b] = readColor(plan.sky) ?? [0, 0, 0];
    Object.assign(scene, { r, v, b, variables: [], behaviorsSharedData: [], objectsGroups: [], instances });
    // Later edits recognise a generated game by this event and read its rules back from it.
    scene.events = [
      {
        type: 'BuiltinCommonInstructions::JsCode',
        useStrict: true,
        parameterObjects: '',
        inlineCode: writeRuleCode(rules),
      },
    ];
    await writeFile(join(folder, 'CREDITS.txt'), credits.join('\n'));
    // Replaces the template's objects and everything that refers to them, including the folder
    // tree, which must name the new objects.
    return Object.assign(project, {
      eventsFunctionsExtensions: [],
      variables: [],
      objects,
      objectsFolderStructure: {
        ...(project['objectsFolderStructure'] as object),
        children: objects.map((object) => ({ objectName: object.name })),
      },
      resources: { ...project.resources, resources: [...sounds, ...images], resourceFolders: [] },
    });
  });
}

function makeSprite(model: StoredObject, name: string, image: string): StoredObject {
  // Each sprite needs a copy of its own, as the next lines write deep into it.
  const object = structuredClone(model);
  const animation = object.animations![0]!;
  // The model's collision mask and origin fit its own image, so they are reset for the new one.
  Object.assign(animation.directions![0]!.sprites![0]!, {
    image,
    hasCustomCollisionMask: false,
    customCollisionMask: [],
    originPoint: { name: 'origine', x: 0, y: 0 },
  });
  const animations = [{ ...animation, name: 'Default' }];
  return Object.assign(object, { name, persistentUuid: randomUUID(), behaviors: [], animations });
}

function makeText(model: StoredObject, name: string, text: string, characterSize: number): StoredObject {
  const object = structuredClone(model);
  Object.assign(object, { name, persistentUuid: randomUUID(), string: text, font: '', characterSize });
  Object.assign(object.content!, { text, font: '', characterSize });
  return object;
}
