/** The state of an instance as its owner sends it to the other players, who can send anything. */
import { type RuntimeObject, savedClasses } from '@runtime/engine';
import { type Encoded, type FieldReader, FieldWriter, type SavedFields } from '../../internal/savedFields';
import { isRecord } from './isRecord';

export type InstanceValues = Record<string, unknown>;

interface Choice {
  /** Most behaviors follow from the object: theirs is only told from time to time. */
  hasBehaviors: boolean;
  isShared(behaviorName: string): boolean;
}

export function writeInstance(
  object: RuntimeObject,
  writer: FieldWriter,
  { hasBehaviors, isShared }: Choice,
): InstanceValues {
  const values: InstanceValues = {};
  for (const [name, value] of Object.entries(writer.writeFields(object))) values[`field ${name}`] = value;
  for (const [name, variable] of Object.entries(object.getVariables()._variables.items))
    values[`variable ${name}`] = variable.toObject();
  for (const behavior of hasBehaviors ? object.behaviors : [])
    if (isShared(behavior.name))
      values[`behavior ${behavior.name}`] = { isActive: behavior.activated(), ...writer.write(behavior) };
  return values;
}
/** Only a whole description can create an instance: changes alone would leave the rest as it was placed. */
export const isWholeDescription = (values: unknown): values is InstanceValues =>
  isRecord(values) && 'field layer' in values;

/** Takes over what the instance would send itself, if the values make sense there. */
export function readInstance(
  object: RuntimeObject,
  values: InstanceValues,
  writer: FieldWriter,
  reader: FieldReader,
): void {
  const own = writer.writeFields(object);
  const fields: SavedFields['fields'] = {};
  for (const [key, value] of Object.entries(values)) {
    const [, kind, name = ''] = /^(\w+) (.*)$/s.exec(key) ?? [];
    if (kind === 'field' && Object.hasOwn(own, name) && fits(own[name]!, value, name)) fields[name] = value;
    else if (kind === 'variable' && object.getVariables().has(name))
      object.getVariables().get(name).fromObject(value);
    else if (kind === 'behavior') readBehavior(object, name, value, writer, reader);
  }
  reader.read(object, { fields });
  object.showAgain();
}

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
  const fields = Object.fromEntries(
    Object.entries(saved['fields']).filter(
      ([field, value]) => Object.hasOwn(own.fields, field) && fits(own.fields[field]!, value, field),
    ),
  ) as SavedFields['fields'];
  const { state } = saved;
  const hasState = own.state !== undefined && hasShapeOf(own.state, state);
  reader.read(behavior, hasState ? { fields, state: state as Encoded } : { fields });
}

/** What may be in fields that are empty until they are used. */
const classesOfEmptyFields: Record<string, string> = {
  forces: 'Forces',
  _timers: 'Timers',
  onceTriggers: 'OnceTriggers',
};
const plainWriter = new FieldWriter(() => undefined);
function getEmptySample(field: string): Encoded | undefined {
  const saved = savedClasses.get(classesOfEmptyFields[field] ?? '') as (new () => object) | undefined;
  return saved && plainWriter.encode(new saved());
}

const isNothing = (value: unknown): boolean =>
  value === null || (isRecord(value) && value['$'] === 'undefined');
const isReference = (value: unknown): boolean =>
  isRecord(value) && (value['$'] === 'object' || value['$'] === 'behavior');

/** Whether a value can be where `own` is now, without breaking the code that uses it. */
function fits(own: Encoded, value: unknown, field = ''): value is Encoded {
  if (isNothing(own)) {
    const sample = getEmptySample(field);
    return isNothing(value) || isReference(value) || (sample !== undefined && fits(sample, value));
  }
  if (isNothing(value)) return isReference(own) || field in classesOfEmptyFields;
  if (Array.isArray(own)) return Array.isArray(value) && value.every((item) => item !== null);
  if (!isRecord(own)) return typeof own === typeof value;
  if (!isRecord(value) || value['$'] !== own['$'] || value['className'] !== own['className']) return false;
  if (own['$'] !== 'instance') return !('items' in own) || fits(own['items']!, value['items']);
  const { fields } = value;
  const ownFields = own['fields'] as SavedFields['fields'];
  return (
    isRecord(fields) &&
    Object.entries(fields).every(
      ([name, each]) => Object.hasOwn(ownFields, name) && fits(ownFields[name]!, each, name),
    )
  );
}

/** The state of a library has the same parts each time. */
const hasShapeOf = (own: Encoded, value: unknown): boolean => {
  if (Array.isArray(own))
    return (
      Array.isArray(value) &&
      own.length === value.length &&
      own.every((item, i) => hasShapeOf(item, value[i]))
    );
  if (!isRecord(own)) return typeof own === typeof value;
  return isRecord(value) && Object.keys(own).every((key) => hasShapeOf(own[key]!, value[key]));
};
