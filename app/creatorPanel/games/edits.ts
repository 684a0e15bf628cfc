/** Changes of the open project. What a change doesn't name stays as it is, down to the order of its members. */
import { randomUUID } from 'node:crypto';
import { arcadeRules, economyRanges, getRuleRanges, patterns, writeRuleCode } from './arcadeRules';
import type {
  EditChange,
  Games,
  SpriteAsset,
  StoredInstance,
  StoredObject,
  StoredProject,
  StoredScene,
} from './Games';
import { findInstance, findTarget, getFrames } from './scenes';
import { isRecord, isWithin, readColor, text } from './values';
import { lighting, setTitle } from './worlds';

/**
 * What one change works on. The project is the copy made by `apply`, so operations may write to it
 * directly; `art` is one list for all changes of a call and collects the pictures whose bytes
 * still have to be saved.
 */
interface Target {
  project: StoredProject;
  scene: StoredScene;
  object: StoredObject | undefined;
  art: SpriteAsset[];
}

/** Each returns a note for the user, or null if the change doesn't fit. */
type Operation = (change: EditChange, target: Target) => string | null;

const operations: Readonly<Record<string, Operation>> = {
  lighting: (change, { project, scene }) => `${scene.name} · ${lighting(project, scene, change)}`,

  // Generated games keep their prices in the rules of their script, other projects in two
  // variables. The limits are checked before rounding, and a single bad value refuses the whole
  // change.
  economy(change, { project, scene }) {
    if (!isWithin(change['win'], ...economyRanges.win) || !isWithin(change['price'], ...economyRanges.price))
      return null;
    const [win, price] = [Math.round(change['win']), Math.round(change['price'])];
    const arcade = arcadeRules(scene);
    if (arcade) arcade.event.inlineCode = writeRuleCode({ ...arcade.rules, economy: { win, price } });
    else {
      setNumber(project, 'KelvaroWinPoints', win);
      setNumber(project, 'KelvaroLifePrice', price);
    }
    const use = arcade ? 'B to buy' : 'variables only, wire the events in your scene';
    // Rounded up, since a part of a win buys nothing: a price of 30 at 7 per win takes 5 wins.
    return `${win} per win · extra life ${price} · ${Math.ceil(price / win)} wins · ${use}`;
  },

  name(change, { project }) {
    const name = text(change['value'], 70);
    if (!name) return null;
    // This has to come before the new name is stored, because it is given the former one as well.
    setTitle(project, name, project.properties.name);
    project.properties.name = name;
    return `Title → ${name}`;
  },

  sky({ value }, { scene }) {
    const color = readColor(value);
    if (!color) return null;
    [scene.r, scene.v, scene.b] = color;
    return `${scene.name} → ${value}`;
  },

  text({ value }, { scene, object }) {
    if (object?.type !== 'TextObject::Text' || typeof value !== 'string') return null;
    const arcade = arcadeRules(scene);
    if (arcade && object.name === 'Status') throw new Error('The game writes its score into this text.');
    // The script would put its own help over the new text. The flag in its rules makes it keep
    // what the object says.
    if (arcade && object.name === 'Help')
      arcade.event.inlineCode = writeRuleCode({ ...arcade.rules, hasOwnHelp: true });
    object.string = text(value, 240);
    // Objects with a `content` hold their text twice, and both copies have to agree.
    if (object.content) object.content.text = object.string;
    return `${object.name} → ${object.string}`;
  },

  rules(change, { scene }) {
    const arcade = arcadeRules(scene);
    if (!arcade) return null;
    const { event, rules } = arcade;
    const notes: string[] = [];
    const ranges = getRuleRanges(rules.mode);
    // Values out of range or of another type are skipped, not clamped. Speed 300.4 with lives '9'
    // gives the note "speed 300" and leaves the lives alone; the change fails further down if
    // nothing at all was usable.
    for (const name of ['speed', 'dangerSpeed', 'goal', 'lives'] as const) {
      const value = change[name];
      if (!isWithin(value, ...ranges[name])) continue;
      rules[name] = Math.round(value);
      notes.push(`${name} ${rules[name]}`);
    }
    const pattern = patterns.find((choice) => choice === change['pattern']);
    if (pattern) {
      rules.pattern = pattern;
      notes.push(pattern);
    }
    if (notes.length === 0) throw new Error('Choose a supported rule value.');
    event.inlineCode = writeRuleCode(rules);
    return notes.join(', ');
  },

  move: placeInstance,
  add: placeInstance,

  sprite({ asset }, { project, object, art }) {
    const { bytes, name } = isRecord(asset) ? asset : {};
    if (object?.type !== 'Sprite' || !(bytes instanceof Uint8Array)) return null;
    const frames = getFrames(object);
    if (frames.length === 0) throw new Error('Choose a sprite with a first frame.');
    // A random name keeps the new picture from replacing a file that other objects may still show.
    const file = `sprite-${randomUUID()}.png`;
    // With the former frames among them, its animations would flicker between two looks. Their masks wouldn't fit.
    for (const frame of frames)
      Object.assign(frame, { image: file, hasCustomCollisionMask: false, customCollisionMask: [] });
    const resource = { file, name: file, kind: 'image', metadata: '', userAdded: true, smoothed: true };
    project.resources.resources.push(resource);
    // The bytes stay out of the project, which refers to the picture by its file name. This entry
    // carries the same name, so that both can be brought together on saving.
    art.push({ ...(asset as SpriteAsset), file, role: object.name });
    return `${object.name} · ${frames.length > 1 ? 'all frames' : 'first frame'} → ${name}`;
  },
};

/**
 * A variable without a type counts as a number. One that is missing is added, and one of another
 * type is an error, so its value isn't overwritten.
 */
function setNumber({ variables }: StoredProject, name: string, value: number): void {
  const variable = variables.find((candidate) => candidate.name === name);
  if (!variable) variables.push({ name, type: 'number', value });
  else if ((variable.type ?? 'number') === 'number') variable.value = value;
  else throw new Error('Choose a numeric variable for the economy.');
}

/**
 * Positions may go as far as this in both directions; sizes start at 1.
 */
const placeRanges = { x: 100_000, y: 100_000, width: 8192, height: 8192 };

function placeInstance(change: EditChange, { scene, object }: Target): string | null {
  if (!object) return null;
  const { name } = object;
  const { op } = change;
  const found = findInstance(scene, change);
  if (!found && op === 'move') throw new Error(`There is no matching instance of ${name}.`);
  const lists = { initialVariables: [], numberProperties: [], stringProperties: [] };
  const initial: StoredInstance = { name, x: 0, y: 0, layer: '', zOrder: 2, angle: 0, ...lists };
  // Moving writes to the instance in the scene. Adding starts from a copy of the matching
  // instance, if there is one, so the new one takes over its layer, angle and size unless the
  // change gives others.
  const instance = op === 'move' ? found! : structuredClone(found ?? initial);
  const notes: string[] = [];
  let hasNewSize = false;
  for (const field of ['x', 'y', 'width', 'height'] as const) {
    const value = change[field];
    const isSize = field === 'width' || field === 'height';
    if (!isWithin(value, isSize ? 1 : -placeRanges[field], placeRanges[field])) continue;
    instance[field] = value;
    hasNewSize ||= isSize;
    notes.push(`${field} ${value}`);
  }
  if (hasNewSize) instance.customSize = true;
  // Objects in their own size have none stored: with only one side given, they would vanish.
  const { width = 0, height = 0 } = instance;
  // A width of 50 for an instance without a stored height leaves the height at 0, and is refused.
  if (notes.length === 0 || (hasNewSize && !(width > 0 && height > 0)))
    throw new Error('Specify position or size.');
  // The fresh id comes last in order to replace the one copied from the matching instance.
  if (op === 'add') scene.instances.push({ ...instance, persistentUuid: randomUUID() });
  return `${op} ${name} · ${notes.join(', ')}`;
}

/**
 * Applies the changes in order to one copy, so that a later change sees what the earlier ones did.
 * If one throws, the copy is dropped with it and the given project stays as it was.
 */
export const apply: Games['apply'] = (project, changes) => {
  const output = structuredClone(project);
  const art: SpriteAsset[] = [];
  const notes = changes.map((change) => {
    if (!isRecord(change)) throw new Error('Invalid edit.');
    const { op } = change;
    const { scene, object } = findTarget(output, change);
    if (!scene) throw new Error('Specify an existing scene name.');
    // Just the table's own members count: 'constructor' is inherited by every object and would
    // otherwise be called as an operation.
    const note = Object.hasOwn(operations, String(op))
      ? operations[String(op)]!(change, { project: output, scene, object, art })
      : null;
    if (note === null)
      throw new Error('Cannot apply this change. Specify an existing scene, object or supported rule.');
    return note;
  });
  // The same change in several scenes has the same note.
  return { output, notes: [...new Set(notes)], art };
};
