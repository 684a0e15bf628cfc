/** Creates, edits and deletes the properties of custom behaviors and objects. All entries are checked first. */

import type { NamedPropertyDescriptor } from '@core/library';
import { resourceKinds } from '@core/tables/valueTypes';
import {
  addProperty,
  generateGetterAndSetter,
  getPropertyNode,
  type PropertyList,
  removePropertyNode,
  renameProperty,
  reservedPropertyNames,
  setPropertyChoices,
  setPropertyType,
} from '@editor/extensions/edits/properties';
import { mapFor } from '@editor/project/mapFor';
import * as z from 'zod';
import { asTool } from '../model/editorChanges';
import { quoteNames, refuse } from '../model/results';
import { valueText } from '../model/valueText';
import {
  checkBehaviorTypeExists,
  getRenameNotice,
  getUniqueSafeName,
  listNames,
  nameArgument,
  optionalText,
  type Report,
} from './extensionRules';
import { makeFieldNotes, optionalFlag } from './settings';

const baseTypes = [
  'Number',
  'String',
  'Boolean',
  'Choice',
  'NumberWithChoices',
  'Color',
  'MultilineString',
  'Resource',
];

/**
 * What each kind of owner may declare. Shared properties of a behavior can't be of type
 * "Behavior", and "LeaderboardId" is for objects.
 */
const typesByOwner = {
  behavior: [...baseTypes, 'Layer', 'ObjectAnimationName', 'KeyboardKey', 'Behavior'],
  'behavior-shared': [...baseTypes, 'Layer'],
  object: [...baseTypes, 'LeaderboardId'],
};

/**
 * Built per owner, so a type the owner can't have is refused while the arguments are parsed,
 * before any planning.
 */
const propertyEntry = (types: string[]) =>
  z.strictObject({
    property_name: nameArgument.trim().min(1).describe('Created if it does not exist.'),
    delete_this_property: z.boolean().optional(),
    new_name: nameArgument.trim().min(1).optional(),
    type: z.enum(types).optional().describe('"Number" for a new one by default.'),
    default_value: valueText.optional().describe('As a string: "100", "true", "255;0;0".'),
    label: optionalText,
    description: optionalText,
    group: optionalText,
    extra_info: optionalText.describe(
      'The type of a required "Behavior", or the kind of a "Resource" ("image", "audio"…).',
    ),
    choices: z
      .union([
        z.string(),
        z.array(z.union([z.string(), z.strictObject({ value: z.string(), label: optionalText })])),
      ])
      .optional()
      .describe('For "Choice" and "NumberWithChoices", such as ["Small", "Big"].'),
    measurement_unit: optionalText.describe('Such as "Pixel", "PixelSpeed", "Second", "DegreeAngle".'),
    hidden: optionalFlag.describe('For state that only events use.'),
    advanced: optionalFlag,
    deprecated: optionalFlag,
    generate_getter_and_setter: optionalFlag.describe(
      'Adds functions, so that events outside can read and set it.',
    ),
  });

type PropertyEntry = z.output<ReturnType<typeof propertyEntry>>;

export const propertyChangesArgument = (owner: keyof typeof typesByOwner) =>
  z.array(propertyEntry(typesByOwner[owner])).max(200).optional();

/** A property as the entries planned so far leave it. */
interface Draft {
  name: string;
  type: string;
  extraInfo: string;
  /** Null until it is created. */
  property: NamedPropertyDescriptor | null;
}

/**
 * `defaultValue` and `unit` are stored in their resolved form. Working them out can refuse the
 * call, which has to happen before the first change is applied.
 */
interface PlannedChange {
  entry: PropertyEntry;
  draft: Draft;
  defaultValue?: string;
  unit?: string;
}

/**
 * Plays the entries in order on drafts, each one seeing what the previous ones left, and refuses
 * before the project is touched. The result must be applied in the same order, since entries for
 * one property share its draft.
 */
export function planPropertyChanges(
  list: PropertyList,
  entries: readonly PropertyEntry[] = [],
): PlannedChange[] {
  // Reassigned when a property is deleted, hence `let`. Only the first item of the extra info is
  // tracked, the one that holds the behavior type or the resource kind.
  let drafts: Draft[] = list.properties.properties.map((property) => ({
    name: property.name,
    type: property.type,
    extraInfo: property.extraInfo.items[0] ?? '',
    property,
  }));
  return entries.map((entry) => {
    const { property_name: name } = entry;
    const existing = drafts.find((each) => each.name === name);
    if (entry.delete_this_property) {
      if (!existing)
        refuse(
          `Property "${name}" not found: it cannot be deleted. Existing properties: ${listNames(drafts)}.`,
        );
      // A later entry with the same name then starts a new property instead of editing the deleted
      // one.
      drafts = drafts.filter((each) => each !== existing);
      return { entry, draft: existing };
    }
    // A new property takes its name from `property_name`, so passing `new_name` for one that
    // doesn't exist is treated as a mistake and not as a creation.
    if (!existing && entry.new_name)
      refuse(
        `Property "${name}" not found: it cannot be renamed. Existing properties: ${listNames(drafts)}.`,
      );

    const draft = existing ?? { name, type: 'Number', extraInfo: '', property: null };
    // Extra info belongs to the former type and is dropped with it. Turning a "Resource" into a
    // "Behavior" therefore requires `extra_info` in the same entry.
    if (entry.type && entry.type !== draft.type) Object.assign(draft, { type: entry.type, extraInfo: '' });
    draft.extraInfo = entry.extra_info ?? draft.extraInfo;
    // Comes after the type and extra info are updated but before the rename: the rules apply to
    // the new type, while the messages use the name the caller knows.
    checkEntry(list, entry, draft);
    // The draft itself is excluded from the comparison, so renaming a property to its present name
    // doesn't count as a duplicate.
    if (!existing || entry.new_name)
      draft.name = getUniqueSafeName(
        entry.new_name ?? name,
        (candidate) =>
          reservedPropertyNames.includes(candidate) ||
          drafts.some((each) => each !== draft && each.name === candidate),
      );
    if (!existing) drafts.push(draft);
    return {
      entry,
      draft,
      defaultValue: getDefaultValue(entry, draft),
      unit: entry.measurement_unit && resolveMeasurementUnitName(entry.measurement_unit),
    };
  });
}

/**
 * Choices passed in the entry replace the stored ones, so a default value given along with them is
 * checked against the new list. A property that isn't created yet has no stored ones.
 */
function getChoiceValues(entry: PropertyEntry, property: NamedPropertyDescriptor | null): string[] {
  const choices = entry.choices === undefined ? (property?.choices.items ?? []) : parseChoices(entry.choices);
  return choices.map(({ value }) => value);
}

function checkEntry({ scope }: PropertyList, entry: PropertyEntry, draft: Draft): void {
  const { name, type, extraInfo, property } = draft;
  if (type === 'Behavior') {
    if (!extraInfo)
      refuse(
        'A "Behavior" property needs `extra_info` with the type of the required behavior, like "MyExtension::MyBehavior".',
      );
    // A behavior type that was already stored is not looked up again, so other fields can be
    // edited even if that behavior is gone.
    if (entry.extra_info) checkBehaviorTypeExists(scope.project, extraInfo);
  }
  // Leaving the kind out is allowed for a resource: `setFields` falls back to "json".
  if (type === 'Resource' && entry.extra_info && !resourceKinds.some((kind) => kind === extraInfo))
    refuse(`\`extra_info\` of "${name}" is the kind of the resource: one of ${quoteNames(resourceKinds)}.`);
  if (entry.choices !== undefined && type !== 'Choice' && type !== 'NumberWithChoices')
    refuse(
      `\`choices\` can only be given for a "Choice" or "NumberWithChoices" property, but "${name}" is of type "${type}": pass \`type\` too.`,
    );
  const choices = getChoiceValues(entry, property);
  // An empty default value passes, and so does any value when there are no choices. Otherwise the
  // match is exact: with "Small" and "Big", "small" is refused.
  if (entry.default_value && choices.length > 0 && !choices.includes(entry.default_value))
    refuse(`\`default_value\` of "${name}" must be one of its choices: ${quoteNames(choices)}.`);
  // "12.5" and "1e3" pass; "abc" gives NaN and is refused, as is "Infinity".
  if (type === 'Number' && entry.default_value && !Number.isFinite(Number(entry.default_value)))
    refuse(
      `\`default_value\` of the "Number" property "${name}" must be a number, or pass another \`type\`.`,
    );
}

/**
 * Booleans are brought to the exact texts "true" and "false": " TRUE " and "1" become "true", "0"
 * becomes "false", and "yes" is refused. Values of other types and empty ones are returned
 * unchanged.
 */
function getDefaultValue({ default_value: value }: PropertyEntry, { name, type }: Draft): string | undefined {
  if (type !== 'Boolean' || !value) return value;
  if (/^\s*(true|1)\s*$/i.test(value)) return 'true';
  return /^\s*(false|0)\s*$/i.test(value)
    ? 'false'
    : refuse(`\`default_value\` of the "Boolean" property "${name}" must be "true" or "false".`);
}

/**
 * The keys are passed on as names of default units. The aliases must be written as `normalizeUnit`
 * returns them, in lowercase letters only: one with a slash, a space or a capital would never
 * match.
 */
const unitAliases = {
  AngularSpeed: [
    'degreepersecond',
    'degreespersecond',
    'degpersec',
    'degpers',
    'angularvelocity',
    'rotationspeed',
  ],
  PixelSpeed: ['pixelpersecond', 'pixelspersecond', 'pxpers', 'speed'],
  PixelAcceleration: ['pixelpersecondpersecond', 'pixelpersecondsquared', 'acceleration'],
  DegreeAngle: ['degree', 'degrees', 'deg', 'angle'],
  Pixel: ['pixel', 'pixels', 'px'],
  Second: ['second', 'seconds', 'sec', 's', 'time', 'duration'],
  Dimensionless: ['number', 'none'],
  Newton: ['force'],
};

/**
 * Powers and slashes become words before the remaining signs are stripped, or they would be lost.
 * "pixel/second^2" turns into "pixelpersecondsquared", "px/s" into "pxpers", and "Degrees /
 * Seconds" into "degreespersecond" once the last step removes the plural.
 */
const normalizeUnit = (text: string): string =>
  text
    .toLowerCase()
    .replace(/\^2|²/g, 'squared')
    .replaceAll('/', 'per')
    .replace(/[^a-z]/g, '')
    .replace(/perseconds$/, 'persecond');

function resolveMeasurementUnitName(text: string): string {
  const units = vn.MeasurementUnit;
  const names = mapFor(0, units.getDefaultMeasurementUnitsCount(), (index) =>
    units.getDefaultMeasurementUnitAtIndex(index).getName(),
  );
  const wanted = normalizeUnit(text);
  // Real unit names win over aliases. A text without letters, such as "%", normalizes to an empty
  // string; the `wanted &&` test keeps it from matching a name that would normalize to nothing
  // too, and it ends in the refusal.
  return (
    names.find((name) => wanted && normalizeUnit(name) === wanted) ??
    Object.entries(unitAliases).find(([, aliases]) => aliases.includes(wanted))?.[0] ??
    refuse(`Measurement unit "${text}" does not exist. Existing measurement units: ${quoteNames(names)}.`)
  );
}

/**
 * Carries out a plan from `planPropertyChanges` on the same list. A property created by one entry
 * is stored in its draft, where later entries that edit or delete it find it.
 */
export function applyPropertyChanges(
  list: PropertyList,
  plan: readonly PlannedChange[],
  report: Report,
): void {
  for (const change of plan) {
    const { entry, draft } = change;
    if (draft.property && entry.delete_this_property) {
      // Read before the removal, for the report.
      const { name } = draft.property;
      removePropertyNode(list, getPropertyNode(list, draft.property), asTool);
      report.addChange(
        `Deleted property "${name}": the events and expressions still reading or setting it are now invalid - update them, or create the property again.`,
      );
      continue;
    }

    // Must be read before the next line fills `draft.property`, after which a new property looks
    // like an existing one.
    const isNew = !draft.property;
    draft.property ??= addProperty(list, { name: entry.property_name, type: entry.type }, asTool);
    const { property } = draft;
    // The spread runs the generator and with it the rename and the type change. The fields follow
    // because a type change clears the extra info, which `setFields` then writes anew.
    const notes = [
      ...(isNew ? [`type "${property.type}"`] : changeNameAndType(list, property, entry)),
      ...setFields(property, change),
    ];
    const { name } = property;
    if (notes.length > 0)
      report.addChange(
        isNew
          ? `Created property "${name}" (${notes.join(', ')}).`
          : `Property "${name}": ${notes.join(', ')}.`,
      );
    // Compares the name asked for with the one obtained. When the entry neither creates nor
    // renames, both arguments are the same name.
    report.addNote(getRenameNotice(entry.new_name ?? (isNew ? entry.property_name : name), name));
    // Left for last, since whether functions can be generated depends on the final name and type.
    if (entry.generate_getter_and_setter) generateFunctions(list, property, report);
  }
}

/**
 * A generator: the changes happen as it is consumed, and each yields its note. The names are
 * compared instead of trusting `new_name`, so renaming to the same name adds no note.
 */
function* changeNameAndType(list: PropertyList, property: NamedPropertyDescriptor, entry: PropertyEntry) {
  const oldName = property.name;
  if (entry.new_name) renameProperty(list, property, entry.new_name, asTool);
  if (property.name !== oldName) yield `renamed from "${oldName}"`;
  if (entry.type && entry.type !== property.type) {
    property.extraInfo.clear();
    setPropertyType(list, property, entry.type, asTool);
    yield `type set to "${entry.type}"`;
  }
}

/**
 * A string is split at commas, so "Small, Big," gives "Small" and "Big": blanks are trimmed and
 * empty parts vanish through the empty array. A choice given as an object keeps its value as it is
 * and uses it as label when the label is missing or empty.
 */
const parseChoices = (choices: NonNullable<PropertyEntry['choices']>) =>
  (typeof choices === 'string' ? choices.split(',') : choices).flatMap((choice) => {
    if (typeof choice !== 'string') return { value: choice.value, label: choice.label || choice.value };
    return choice.trim() ? { value: choice.trim(), label: choice.trim() } : [];
  });

/** Returns a note for each field that was given. */
function setFields(
  property: NamedPropertyDescriptor,
  { entry, defaultValue, unit }: PlannedChange,
): string[] {
  const { notes, set } = makeFieldNotes();
  // Replaces all items with this single one, so no older item stays behind it.
  const setExtraInfo = (info: string) => property.extraInfo.items.splice(0, Infinity, info);
  const choices = entry.choices === undefined ? undefined : parseChoices(entry.choices);
  set(entry.extra_info, setExtraInfo, `extra info "${entry.extra_info}"`);
  // Comes after the given extra info is written, so the fallback applies only when there is still
  // no kind. It adds no note, as the caller didn't ask for it.
  if (property.type === 'Resource' && !property.extraInfo.items[0]) setExtraInfo('json');
  set(choices, (all) => setPropertyChoices(property, all), `${choices?.length} choices`);
  set(entry.label, (label) => property.setLabel(label), 'label');
  set(entry.description, (text) => property.setDescription(text), 'description');
  set(entry.group, (group) => property.setGroup(group), 'group');
  set(defaultValue, (value) => property.setValue(value), `default value "${defaultValue}"`);
  set(entry.hidden, (flag) => property.setHidden(flag), entry.hidden ? 'hidden' : 'visible');
  set(entry.advanced, (flag) => property.setAdvanced(flag), entry.advanced ? 'advanced' : 'not advanced');
  set(
    entry.deprecated,
    (flag) => property.setDeprecated(flag),
    entry.deprecated ? 'deprecated' : 'not deprecated',
  );
  // An empty unit text reaches this point unresolved. It is turned into `undefined` to count as
  // not given, instead of being looked up as a unit name.
  set(
    unit || undefined,
    (name) => property.setMeasurementUnit(vn.MeasurementUnit.getDefaultMeasurementUnitByName(name)),
    `measurement unit "${unit}"`,
  );
  // Has to follow the `hidden` field above, which it overrides. It also catches a hidden property
  // that has just become a "Behavior" without `hidden` being passed.
  if (property.type === 'Behavior' && property.isHidden())
    set(false, (flag) => property.setHidden(flag), 'visible (a required behavior is always shown)');
  return notes;
}

function generateFunctions(list: PropertyList, property: NamedPropertyDescriptor, report: Report): void {
  const { name, type } = property;
  // Only the first letter changes: "maxSpeed" gives "MaxSpeed" and "SetMaxSpeed". These names are
  // built here for the messages; the generator makes the functions itself, so both must follow the
  // same naming.
  const getter = name.charAt(0).toUpperCase() + name.slice(1);
  if (vn.PropertyFunctionGenerator.canGenerateGetterAndSetter(list.entity, property)) {
    generateGetterAndSetter(list, property, asTool);
    report.addChange(`Generated the functions "${getter}" and "Set${getter}" for "${name}".`);
  } else
    report.addNote(
      `No getter and setter generated for "${name}": functions named "${getter}" or "Set${getter}" already exist, or the type "${type}" is not a number, a string or a boolean.`,
    );
}
