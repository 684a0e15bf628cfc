/*
 * Turns a starter template into a 3D game, and changes the light and title of 3D games. buildWorld
 * reads a fresh copy of the template, edits it in place and returns it in a plan, which saveWorld
 * then writes to a folder together with the template's assets. The numbers of a design or change
 * are forced into a range, with a default for what is missing or no number. lighting and setTitle
 * also work on a project that exists already, since they search for what they change.
 */
import { randomUUID } from 'node:crypto';
import { cp, lstat } from 'node:fs/promises';
import { join } from 'node:path';
import type { StoredEvent, StoredObject, StoredProject, StoredScene, WorldPlan } from './Games';
import { identify, writeGameFolder } from './newGame';
import { findLayer3D } from './scenes';
import { readTemplate } from './sprites';
import { clamp, limit, text, type Values } from './values';

interface LightingPreset {
  elevation: number;
  bloom: number;
  /** In a large world. Elsewhere it is four times as dense. */
  fog: number;
  /** The panorama that goes with it, if the project has it. */
  sky?: string;
  /** The value of the driving world's variable "Look". */
  look: 0 | 1 | 2;
}

const nightSky = 'rogland_clear_night';
const presets: Readonly<Record<string, LightingPreset>> = {
  'Clear day': {
    ...{ elevation: 35, bloom: 0.1, fog: 0.000006, look: 2 },
    sky: 'kloofendal_48d_partly_cloudy_puresky',
  },
  Sunset: { elevation: 14, bloom: 0.13, fog: 0.000008, look: 0, sky: 'evening_road_01_puresky' },
  Night: { elevation: 21, bloom: 0.23, fog: 0.000009, look: 1, sky: nightSky },
  'Foggy forest': { elevation: 34, bloom: 0.08, fog: 0.000044, look: 0 },
  'Neon city': { elevation: 18, bloom: 0.32, fog: 0.000016, look: 1, sky: nightSky },
  Underground: { elevation: 28, bloom: 0.12, fog: 0.00003, look: 0 },
};
export const lookNames = Object.keys(presets);

/**
 * Asks for own keys, so that inherited names such as "toString" don't pass as a look.
 */
const isLook = (value: unknown): value is string =>
  typeof value === 'string' && Object.hasOwn(presets, value);

const groupType = 'BuiltinCommonInstructions::Group';
/**
 * Later calls find the group by this name. With another name, projects that are already lit would
 * keep the old group and get a second one.
 */
const groupName = 'Kelvaro lighting';
const quote = (value: string): string => JSON.stringify(value);
/** In plain notation: expressions know no exponents. */
const write = (value: number): string =>
  value.toLocaleString('en', { maximumFractionDigits: 20, useGrouping: false });

/** Lights a 3D scene, with an event that later calls replace. Returns the name of the look. */
export function lighting(project: StoredProject, scene: StoredScene, change: Values): string {
  const layer = findLayer3D(scene);
  const { look } = change;
  if (!layer || !isLook(look)) throw new Error('Choose a 3D scene and a lighting preset.');
  const preset = presets[look]!;
  const isLarge = scene.instances.some(({ name }) => name === 'GroundRunway');
  // The default depends on the size of the world: "Sunset" has 0.000008 in a large one and
  // 0.000032 elsewhere.
  const fog = limit(change['fog'], 0, 0.0005, isLarge ? preset.fog : preset.fog * 4);
  const elevation = limit(change['elevation'], 6, 78, preset.elevation);
  const bloom = limit(change['bloom'], 0, 0.55, preset.bloom);

  const act = (type: string, ...parameters: string[]) => ({
    type: { value: type },
    parameters: ['', quote(layer.name), ...parameters],
  });
  // The value goes through write, since plain conversion would turn 0.0000005 into "5e-7".
  const tune = (effect: string, parameter: string, value: number) =>
    act('SetLayerEffectParameter', quote(`3D look: ${effect}`), quote(parameter), write(value));
  // Without a matching resource the look is applied without a sky, so the project needn't have any
  // panorama.
  const sky =
    preset.sky && project.resources.resources.find(({ name }) => name.endsWith(`/${preset.sky}_hdr.png`));
  // The look is applied first and tuned afterwards, so that the values chosen here are the last to
  // be set.
  const start: StoredEvent = {
    type: 'BuiltinCommonInstructions::Standard',
    conditions: [{ type: { value: 'DepartScene' }, parameters: [''] }],
    actions: [
      sky
        ? act('Looks3D::ApplyLook3DWithSky', quote(look), sky.name)
        : act('Looks3D::ApplyLook3D', quote(look)),
      tune('Fog', 'density', fog),
      tune('Sun', 'shadowDistance', isLarge ? 7500 : 3200),
      tune('Sun', 'elevation', elevation),
      tune('Bloom', 'strength', bloom),
    ],
    events: [],
  };
  // The whole content of the group is replaced, so repeated calls don't pile up, but events added
  // to it by hand are lost.
  const group = scene.events.find(({ type, name }) => type === groupType && name === groupName);
  if (group) group.events = [start];
  else scene.events.push({ type: groupType, name: groupName, events: [start], source: '', parameters: [] });

  const variable = isLarge && scene.variables.find(({ name }) => name === 'Look');
  if (variable) variable.value = preset.look;
  return look;
}

/** Changes the large title of a 3D game, which stands in an object of its own. */
export function setTitle({ objects, layouts }: StoredProject, title: string, former?: string): void {
  const texts = [objects, ...layouts.map((scene) => scene.objects)].flat();
  // With a former title, just the texts that still show it are changed; a text that was edited
  // since then stays. Without one, every object of this name and type gets the new title.
  const isTitle = ({ name, type, string, content }: StoredObject) =>
    name === 'TitleText' &&
    type === 'TextObject::Text' &&
    (former === undefined || (content?.text ?? string) === former);
  // Longer titles get smaller letters: up to 12 characters have a size of 165, 25 have 80 and 48
  // have 42.
  const characterSize = Math.round(Math.min(165, 2000 / title.length));
  for (const object of texts.filter(isTitle)) {
    Object.assign(object, { string: title, characterSize });
    // The text and its size are stored both in the object and in its content, if it has one, so
    // both have to change together.
    if (object.content) Object.assign(object.content, { text: title, characterSize });
  }
}

function addGates(scene: StoredScene, design: Values): void {
  const cone = scene.instances.find(({ name }) => name === 'Cone');
  if (!cone) throw new Error('The driving template has no cone.');
  const count = clamp(design['gates'], 3, 14, 7);
  const spacing = clamp(design['spacing'], 550, 1450, 900);
  for (let gate = 0; gate < count; gate++)
    for (const side of [-300, 300]) {
      // Gates follow each other along x and sway along y, with 600 between their two cones. With
      // the default spacing, gate 0 is at x 12400 with cones at y 6700 and 7300, gate 1 at x 13300
      // with cones at 7012 and 7612.
      const x = 12_400 + spacing * gate;
      const y = 7000 + Math.round(Math.sin(1.24 * gate) * 330) + side;
      // A deep copy, so that the cones share no nested values, and an id of its own, as
      // findInstance takes the first instance with a given id.
      scene.instances.push({ ...structuredClone(cone), persistentUuid: randomUUID(), x, y });
    }
}

/**
 * Does nothing if the project lacks the variable. The callback gets the present value, so it can
 * serve as the default.
 */
function setVariable({ variables }: StoredProject, name: string, read: (initial: unknown) => number): void {
  const variable = variables.find((candidate) => candidate.name === name);
  if (variable) variable.value = read(variable.value);
}

/** Makes a 3D game out of a starter template. */
export function buildWorld(root: string, design: Values): WorldPlan {
  const isArena = design['mode'] === 'arena3d';
  const slug = isArena ? 'rooftop-robots' : 'airfield-drift';
  const world = readTemplate(root, slug);
  const scene = world.layouts[0]!;
  const title = text(design['title'], 48) || world.properties.name;
  const summary = text(design['summary'], 245);
  identify(world, title, summary);
  setTitle(world, title);
  const { look } = design;
  const chosen = isLook(look) ? look : isArena ? 'Neon city' : 'Sunset';
  if (!isArena) {
    addGates(scene, design);
    setVariable(world, 'NutPoints', () => clamp(design['pickupPoints'], 10, 5000, 500));
    // Without a rate in the design, the template's own is kept, but raised to at least 1; one that
    // isn't a number becomes 1.
    setVariable(world, 'DriftRate', (rate) =>
      clamp(design['driftRate'], 1, 1000, Math.max(1, Number(rate) || 0)),
    );
  }
  // lighting runs while the plan is put together, and changes the same project that world refers
  // to, so the plan holds the lit version. It gets a look that is known to exist, and so doesn't
  // throw over a wrong one in the design.
  return {
    title,
    summary,
    sprites: [],
    world,
    folder: join(root, slug),
    lighting: lighting(world, scene, { ...design, look: chosen }),
    rules: { mode: isArena ? 'arena3d' : 'driving3d' },
  };
}

export const saveWorld = (workspace: string, { world, folder }: WorldPlan): Promise<string> =>
  writeGameFolder(workspace, 'World-', async (target) => {
    await cp(join(folder, 'assets'), join(target, 'assets'), {
      recursive: true,
      // lstat doesn't follow links, so symbolic links are neither directory nor file here and
      // aren't copied.
      filter: async (source) => {
        const found = await lstat(source);
        return found.isDirectory() || found.isFile();
      },
    });
    return world;
  });
