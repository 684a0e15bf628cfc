/** The state of an instance as its owner sends it to the other players, who can send anything. */

import { isRecord } from '@core/tables/isRecord';
import { type EffectList, perScene, type RuntimeObject, type Saved, savedClasses } from '@runtime/engine';
import { hasPieces } from '../../internal/pieces';
import { type Encoded, FieldReader, FieldWriter, type SavedFields } from '../../internal/savedFields';
import { mayHaveEffects } from './addedEffects';
import { withoutFixed } from './fixedSettings';
import { behaviorType } from './objectProperties';
import { PieceNews } from './PieceNews';
import { RecentChanges } from './RecentChanges';
import { Room } from './Room';
import type { Turns } from './Turns';

/** What has changed, or all of it. Each by its name. */
export interface InstanceValues {
  fields?: SavedFields['fields'];
  variables?: Record<string, unknown>;
  behaviors?: Record<string, unknown>;
  pieces?: Record<string, unknown>;
}

export interface Choice {
  /** Of all, or of what has changed. */
  isWhole: boolean;
  /** Most behaviors follow from the object: theirs is only told from time to time, as are the pieces of large states. */
  hasBehaviors: boolean;
  /** To a new owner, who goes on with it. */
  isGiven?: boolean;
}

/** Each player counts frames from when the scene has started there. */
const frameRecord = 'onceTriggers';
/** Enemies also have to find the parts of their body there. */
const ownFields = [frameRecord, 'isStarted'];

/** Finds what there is to tell of an instance. */
export class InstanceChanges {
  private readonly fields = new RecentChanges();
  private readonly variables = new RecentChanges();
  private readonly behaviors = new RecentChanges();
  private readonly pieces = new PieceNews();

  /** Somebody needs all of it. */
  repeat(): void {
    this.pieces.repeat();
    for (const changes of [this.fields, this.variables, this.behaviors]) changes.repeatLong();
  }
  /** Returns undefined when there is nothing. */
  pick(
    object: RuntimeObject,
    writer: FieldWriter,
    { isWhole, hasBehaviors, isGiven }: Choice,
    isShared: (behaviorName: string) => boolean,
    turnsOfAll?: Turns,
  ): InstanceValues | undefined {
    // A new owner needs everything at once.
    const turns = isGiven ? undefined : turnsOfAll;
    const writtenFields = writer.writeFields(object, 0, isWhole ? undefined : this.fields.isKnown);
    delete writtenFields[frameRecord];
    const written: Record<string, unknown> = {};
    for (const behavior of hasBehaviors ? object.behaviors : []) {
      if (!isShared(behavior.name)) continue;
      const state = writer.write(behavior);
      delete state.fields[frameRecord];
      written[behavior.name] = { isActive: behavior.activated(), ...state };
    }
    const values: Record<string, unknown> = {};
    for (const [name, variable] of Object.entries(object.getVariables()._variables.items))
      if (this.variables.isDue(name, turns)) values[name] = variable.toObject();

    const findTimelessState = (name: string) =>
      isInstance(writtenFields[name]) ? (Reflect.get(object, name) as Saved).getTimelessState?.() : undefined;
    const fields = this.fields.pick(writtenFields, isWhole, turns, findTimelessState);
    const variables = this.variables.pick(values, isWhole);
    const behaviors = this.behaviors.pick(written, isWhole, turns);
    const pieces = hasBehaviors && hasPieces(object) ? this.pieces.pick(object, isWhole, isGiven) : undefined;
    return fields || variables || behaviors || pieces ? { fields, variables, behaviors, pieces } : undefined;
  }
}
/** Only a whole description can create an instance: changes alone would leave the rest as it was placed. */
export const isWholeDescription = (values: unknown): values is InstanceValues & { fields: object } =>
  isRecord(values) && isRecord(values['fields']) && 'layer' in values['fields'];

/** Thousands of instances can have a value of this length. */
const longestShort = 100;
/** Whoever owns the instance next has to tell of all of it in a single message. */
const longestVariable = 900_000;
const getRoom = perScene((scene) => {
  const listVariables = () =>
    scene
      .getAllInstances()
      .filter((object) => object.findBehavior(behaviorType))
      .flatMap((object) => Object.values(object.getVariables()._variables.items));
  return new Room(longestShort, listVariables, longestVariable);
});

/** Takes over what the instance would send itself, if the values make sense there. */
export function readInstance(
  object: RuntimeObject,
  { fields, variables, behaviors, pieces }: { [Part in keyof InstanceValues]?: unknown },
  writer: FieldWriter,
  reader: FieldReader,
  isShared: (behaviorName: string) => boolean = () => true,
): void {
  const fitting: SavedFields['fields'] = {};
  for (const [name, value] of entriesOf(fields)) {
    const own = writer.writeField(object, name);
    const taken = own === undefined ? undefined : adapt(own, withoutFixed(object, object, name, value), name);
    if (taken !== undefined && (name !== 'effects' || mayHaveEffects(object, decode(taken) as EffectList)))
      fitting[name] = taken;
  }
  for (const [name, value] of entriesOf(variables))
    if (object.getVariables().has(name))
      getRoom(object.getScene()).follow(object.getVariables().get(name), value);
  for (const [name, value] of entriesOf(behaviors))
    if (isShared(name)) readBehavior(object, name, value, writer, reader);
  reader.read(object, { fields: fitting });
  object.showAgain();
  if (hasPieces(object)) for (const [name, value] of entriesOf(pieces)) object.writePiece(name, value);
}
/** Without a change of the game. */
const decode = (value: Encoded): unknown => new FieldReader(new Map(), () => undefined).decode(value);
const entriesOf = (values: unknown): [string, unknown][] => (isRecord(values) ? Object.entries(values) : []);

function readBehavior(
  object: RuntimeObject,
  name: string,
  saved: unknown,
  writer: FieldWriter,
  reader: FieldReader,
): void {
  const behavior = object.behaviors.find((each) => each.name === name);
  if (!behavior || !isRecord(saved) || !isRecord(saved['fields'])) return;
  behavior.activate(saved['isActive'] === true);
  const own = writer.write(behavior);
  const sent = Object.entries(saved['fields']).map(([field, value]) => [
    field,
    withoutFixed(object, behavior, field, value),
  ]);
  const fields = adaptFields(own.fields, Object.fromEntries(sent));
  const { state } = saved;
  const hasState = own.state !== undefined && hasShapeOf(own.state, state);
  reader.read(behavior, hasState ? { fields, state: state as Encoded } : { fields });
}

/** What may be in fields that are empty until they are used: a number, or an instance of a class. */
const typesOfEmptyFields: Record<string, string> = {
  forces: 'Forces',
  _timers: 'Timers',
  crossfadeDuration: 'number',
  wrappingWidth: 'number',
  customWidth: 'number',
  customHeight: 'number',
  reloadingFor: 'number',
  isInHand: 'boolean',
};

/** What others send in place of nothing must be like these. */
const samples = new Map<string, Encoded | undefined>([
  ['number', 0],
  ['boolean', false],
]);
function findSample(type: unknown): Encoded | undefined {
  if (typeof type !== 'string') return undefined;
  const savedClass = savedClasses.get(type);
  if (savedClass && !samples.has(type)) {
    const example = savedClass.makeExample?.();
    samples.set(type, example && new FieldWriter(() => undefined).encode(example));
  }
  return samples.get(type);
}

const isNothing = (value: unknown): boolean =>
  value === null || (isRecord(value) && value['$'] === 'undefined');
/** Also an infinite one, which JSON lacks. */
const isNumber = (value: unknown): boolean =>
  typeof value === 'number' || (isRecord(value) && value['$'] === 'number');
const isInstance = (value: unknown): boolean => isRecord(value) && value['$'] === 'instance';
const isReference = (value: unknown): boolean =>
  isRecord(value) && (value['$'] === 'object' || value['$'] === 'behavior');
/** To an object that only the sender has. */
const isLostReference = (value: unknown): boolean =>
  isReference(value) && Reflect.get(value as object, 'id') === '';

/** Beyond any position, size, time or date of a game: what moves or draws with such a number would never end. */
const largestNumber = 1e13;
const longestText = 100_000;
export const isShowable = (value: unknown): boolean => {
  if (typeof value === 'number') return Math.abs(value) <= largestNumber;
  if (typeof value === 'string') return value.length <= longestText;
  if (typeof value !== 'object' || value === null) return true;
  if (isLostReference(value)) return false;
  const { $: kind, className, text } = value as Record<string, unknown>;
  if (kind === 'number') return !Number.isFinite(Number(text));
  if (kind === 'record') {
    const members = readMembers(value as Record<string, unknown>);
    // Some are copied in each frame.
    if (!members || members.size > mostMembers) return false;
  }
  if (kind !== 'instance') return Object.values(value).every(isShowable);
  const sample = findSample(className);
  return sample !== undefined && isLike(sample, value);
};

/** What of a value can be where `own` is now, without breaking the code that uses it. Undefined if nothing can. */
function adapt(own: Encoded, value: unknown, field = ''): Encoded | undefined {
  if (ownFields.includes(field) || isLostReference(value)) return undefined;
  if (isRecord(own) && isRecord(value) && value['$'] === own['$']) {
    if (own['$'] === 'record') return adaptRecord(own, value);
    if (own['$'] === 'instance' && !findSample(own['className'])) return adaptInstance(own, value);
  }
  return fits(own, value, field) ? value : undefined;
}
function fits(own: Encoded, value: unknown, field = ''): value is Encoded {
  const type = typesOfEmptyFields[field];
  if (isNothing(value)) return isNothing(own) || isReference(own) || type !== undefined;
  const sample = findSample(type ?? (isRecord(own) ? own['className'] : undefined));
  if (sample !== undefined) return isLike(sample, value);
  if (isNothing(own)) return isReference(value);
  if (Array.isArray(own))
    return Array.isArray(value) && value.every((item) => item !== null && isShowable(item));
  if (!isRecord(own)) return typeof own === typeof value && isShowable(value);
  if (!isRecord(value) || value['$'] !== own['$']) return false;
  if (own['$'] === 'number') return own['text'] === value['text'];
  return !('items' in own) || fits(own['items']!, value['items']);
}

function adaptFields(own: SavedFields['fields'], values: Record<string, unknown>): SavedFields['fields'] {
  const fields: SavedFields['fields'] = {};
  for (const [name, value] of Object.entries(values)) {
    const taken = Object.hasOwn(own, name) ? adapt(own[name]!, value, name) : undefined;
    if (taken !== undefined) fields[name] = taken;
  }
  return fields;
}
/** All of its fields, or none. */
function adaptInstance(own: Record<string, Encoded>, value: Record<string, unknown>): Encoded | undefined {
  const { className, fields } = value;
  if (className !== own['className'] || !isRecord(fields)) return undefined;
  const taken = adaptFields(own['fields'] as SavedFields['fields'], fields);
  const isWhole = Object.keys(taken).length === Object.keys(fields).length;
  return isWhole ? { ...(value as Record<string, Encoded>), fields: taken } : undefined;
}

/** Others can invent names: they must not fill the memory. */
const mostMembers = 500;
/**
 * The other player can have another build of the game, whose custom behaviors have other properties: what is missing or
 * doesn't fit stays as it is. Events can have added members that were never set here.
 */
function adaptRecord(own: Record<string, Encoded>, value: Record<string, unknown>): Encoded | undefined {
  const [members, news] = [readMembers(own), readMembers(value)];
  if (!members || !news) return undefined;
  for (const [name, each] of news) {
    if (members.size >= mostMembers && !members.has(name)) continue;
    const current = members.get(name) as Encoded | undefined;
    // Events can divide by zero.
    const isFree = current === undefined || isNothing(current) || (isNumber(current) && isNumber(each));
    const taken = !isFree ? adapt(current, each) : isShowable(each) ? each : undefined;
    if (taken !== undefined) members.set(name, taken);
  }
  return { $: 'record', items: [...members] as Encoded[] };
}

/** A variable, and what is undefined in the sample, can be missing. */
function isLike(sample: Encoded, value: unknown): boolean {
  if (Array.isArray(sample)) return Array.isArray(value) && value.every((item) => isLike(sample[0]!, item));
  if (!isRecord(sample)) return typeof sample === typeof value && isShowable(value);
  if (isNothing(sample) || sample['$'] === 'variable')
    return value === undefined || isNothing(value) || (isRecord(value) && value['$'] === sample['$']);
  if (!isRecord(value) || value['$'] !== sample['$'] || value['className'] !== sample['className'])
    return false;
  const [wanted, members] = [readMembers(sample), readMembers(value)];
  if (!wanted || !members) return false;
  const any = wanted.get('');
  if (any !== undefined)
    return (
      members.size <= mostMembers && [...members.values()].every((member) => isLike(any as Encoded, member))
    );
  return (
    [...members.keys()].every((name) => wanted.has(name)) &&
    [...wanted].every(([name, each]) => isLike(each as Encoded, members.get(name)))
  );
}
/** Those of an encoded instance, record or dictionary. */
function readMembers({ $: kind, fields, items }: Record<string, unknown>): Map<string, unknown> | undefined {
  const members = kind === 'instance' && isRecord(fields) ? Object.entries(fields) : items;
  const isMember = (item: unknown) => Array.isArray(item) && item.length === 2 && typeof item[0] === 'string';
  return Array.isArray(members) && members.every(isMember) ? new Map(members) : undefined;
}

/** The state of a library has the same parts each time, under the same names. */
const hasShapeOf = (own: Encoded, value: unknown): boolean => {
  if (Array.isArray(own))
    return (
      Array.isArray(value) &&
      own.length === value.length &&
      own.every((item, i) => hasShapeOf(item, value[i]))
    );
  if (typeof own === 'string') return own === value;
  if (!isRecord(own)) return typeof own === typeof value && isShowable(value);
  return isRecord(value) && Object.keys(own).every((key) => hasShapeOf(own[key]!, value[key]));
};
