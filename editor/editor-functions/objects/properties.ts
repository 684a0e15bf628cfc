/** The properties of objects, behaviors and effects, as an AI reads and sets them. */

import type { MapStringPropertyDescriptor, Project, PropertyDescriptor } from '@core/library';
import { valueTypeOfProperty } from '@core/tables/propertyValues';
import { findClosestName } from '@foundation/text/findClosestName';
import * as z from 'zod';
import type { ChangeLines } from '../model/changeLists';
import { getErrorMessage, quoteNames, refuse } from '../model/results';
import { readNumber, valueText } from '../model/valueText';
import { howToAddResource } from '../resources/resourceAdditions';

export const changedPropertiesArgument = z
  .array(
    z.strictObject({
      property_name: z.string(),
      new_value: valueText.describe('A string: "12", "true", a color "255;0;0", the name of a resource.'),
    }),
  )
  .max(200)
  .optional();

/**
 * The type after parsing, where `new_value` is text even if the agent passed 12 or true.
 */
export type ChangedProperty = NonNullable<z.output<typeof changedPropertiesArgument>>[number];

export const propertyEntryType =
  '{ name: string; value: string; type: string; label?: string; description?: string; unit?: string; choices?: string[]; resourceKind?: string }';

/**
 * Lower case, since the names of types are compared in lower case throughout.
 */
const getKind = (property: PropertyDescriptor): string => property.getType().toLowerCase();

/**
 * The first extra info item of a resource property holds its kind. The result is "" for other
 * properties, and for a resource that states no kind, which then accepts any.
 */
export const getResourceKind = (property: PropertyDescriptor): string =>
  getKind(property) === 'resource' ? (property.extraInfo.items[0] ?? '').toLowerCase() : '';

/**
 * Choices can come with labels, or as plain extra info items that serve as their own label. The
 * type is checked first because extra info means something else for other types, such as the kind
 * of a resource.
 */
function getChoices(property: PropertyDescriptor): { value: string; label: string }[] {
  if (!['choice', 'numberwithchoices'].includes(getKind(property))) return [];
  return [...property.choices.items, ...property.extraInfo.items.map((value) => ({ value, label: value }))];
}

const getVisibleProperties = ({ items }: MapStringPropertyDescriptor) =>
  [...items].filter(
    ([, property]) => !property.hidden && !property.deprecated && getKind(property) !== 'behavior',
  );

/**
 * "Max Speed", "max_speed" and "max-speed" all become "maxspeed".
 */
export const simplifyName = (name: string): string => name.toLowerCase().replace(/[\s_-]/g, '');

export const getPropertyEntries = (properties: MapStringPropertyDescriptor) =>
  getVisibleProperties(properties).map(([name, property]) => {
    const { label, description, unit } = property;
    const choices = getChoices(property).map(({ value }) => value);
    // Fields that say nothing are undefined, which JSON leaves out. The label "Max speed" of
    // `maxSpeed` is dropped, for example, as it only repeats the name.
    return {
      name,
      value: property.getValue(),
      type: getKind(property) || 'string',
      label: label && simplifyName(label) !== simplifyName(name) ? label : undefined,
      description: description || undefined,
      unit: unit.isUndefined() ? undefined : unit.name,
      choices: choices.length > 0 ? choices : undefined,
      resourceKind: getResourceKind(property) || undefined,
    };
  });

/** One line, such as: speed = "200", solid = "true". */
export const summarizeProperties = (properties: MapStringPropertyDescriptor): string =>
  getVisibleProperties(properties)
    .map(([name, { value }]) => `${name} = ${JSON.stringify(value)}`)
    .join(', ') || 'none';

export interface FoundProperty {
  foundPropertyName: string;
  foundProperty: PropertyDescriptor;
}

/** By exact name, else by name or label, ignoring case and separators. */
export function matchPropertyName(
  properties: MapStringPropertyDescriptor,
  requestedName: string,
): FoundProperty | null {
  // Names are searched among all properties, so a hidden or deprecated one can still be set by its
  // name. Labels only count for visible ones.
  const all = [...properties.items];
  const wanted = simplifyName(requestedName);
  const labelled = getVisibleProperties(properties).filter(
    ([, { label }]) => label && simplifyName(label) === wanted,
  );
  // An exact name comes first, as two names may differ only in case. A label shared by several
  // properties matches none of them, because picking one would be a guess.
  const found =
    all.find(([name]) => name === requestedName) ??
    all.find(([name]) => simplifyName(name) === wanted) ??
    (labelled.length === 1 ? labelled[0] : undefined);
  return found ? { foundPropertyName: found[0], foundProperty: found[1] } : null;
}

/** Follows a "not found" message, and starts with a space. */
export function suggestProperties(requestedName: string, ...maps: MapStringPropertyDescriptor[]): string {
  const names = maps.flatMap(getVisibleProperties).map(([name]) => name);
  const closest = findClosestName(requestedName, names);
  return `${closest ? ` Did you mean "${closest}"?` : ''} Existing properties: ${quoteNames(names)}.`;
}

/** Returns the text that `updateProperty` expects. Throws, with what to pass, if the type has no such value. */
export function normalizePropertyValue(property: PropertyDescriptor, value: string): string {
  // Only comparisons use this lowered text. Free text is returned exactly as it was given, with
  // its spaces and capitals.
  const text = value.trim().toLowerCase();
  const choices = getChoices(property);
  if (choices.length > 0) {
    // The exact value wins over a match that ignores case, and a label is accepted too. What is
    // returned is the stored value, not the label.
    const choice =
      choices.find((each) => each.value === value) ??
      choices.find((each) => each.value.toLowerCase() === text || each.label.toLowerCase() === text);
    return choice?.value ?? refuse(`Use one of ${quoteNames(choices.map((each) => each.value))}.`);
  }
  if (getKind(property) === 'color') return normalizeColor(text);
  switch (valueTypeOfProperty(property.getType())) {
    case 'boolean':
      // Updates take "1" and "0", while reading the property back gives "true" and "false".
      // `verifyPropertyAfterSet` translates between them.
      if (text === 'true' || text === '1') return '1';
      return text === 'false' || text === '0' ? '0' : refuse('Use "true" or "false".');
    case 'number':
      // Returns the trimmed text, not the number that was read. "1,920" is refused here, but
      // "800x600" starts with 800 and passes: the check after setting warns of it if the owner
      // kept something else.
      if (Number.isFinite(readNumber(text))) return value.trim();
      return refuse(
        severalNumbers.test(text)
          ? `"${value}" looks multi-dimensional; only a single number is allowed.`
          : 'Use a number, such as "12.5".',
      );
    default:
      return value;
  }
}

/**
 * Expects lower case, as `normalizePropertyValue` passes it. "#ff8000" splits into ff, 80 and 00
 * and gives "255;128;0". Six digits without separators are read as hexadecimal too, so "255000" is
 * "37;80;0".
 */
export function normalizeColor(text: string): string {
  const channels = /^#?[\da-f]{6}$/.test(text)
    ? text.match(/[\da-f]{2}/g)?.map((pair) => Number.parseInt(pair, 16))
    : /^(\d+)\s*[;,]\s*(\d+)\s*[;,]\s*(\d+)$/.exec(text)?.slice(1).map(Number);
  // Text in neither form has no channels and is refused, as is "256;0;0".
  return channels?.every((channel) => channel <= 255)
    ? channels.join(';')
    : refuse('Use a color such as "255;128;0" or "#ff8000".');
}

const toComparedPath = (name: string): string => name.replaceAll('\\', '/').toLowerCase();

/** The resource that `name` means, or else up to five with the same file name. */
export function findResourceName(project: Project, name: string): { found?: string; candidates: string[] } {
  const resources = project.getResourcesManager();
  if (resources.hasResource(name)) return { found: name, candidates: [] };
  const names = resources.getAllResourceNames().toJSArray();
  const path = toComparedPath(name);
  // Forgives case and backslashes, but only if a single resource matches. Two names that differ
  // just in case become candidates instead.
  const samePath = names.filter((each) => toComparedPath(each) === path);
  if (samePath.length === 1) return { found: samePath[0], candidates: [] };
  // For "Assets\Jump.WAV" this is "jump.wav"; without a slash it is the whole name. Candidates
  // only have to end with it, so "sounds/bigjump.wav" is suggested as well.
  const base = path.slice(path.lastIndexOf('/') + 1);
  return { candidates: names.filter((each) => toComparedPath(each).endsWith(base)).slice(0, 5) };
}

export const describeMissingResource = (name: string, candidates: readonly string[]): string =>
  `resource "${name}" does not exist.${candidates.length > 0 ? ` Did you mean: ${quoteNames(candidates)}?` : ''}`;

/**
 * Has no capturing group, because the expression below refers to its separator as group 1.
 */
const decimal = String.raw`\s*[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?\s*`;
/**
 * Two or three numbers with the same separator throughout: "800x600" and "1, 2, 3" match, "1,2;3"
 * does not.
 */
const severalNumbers = new RegExp(String.raw`^${decimal}([,;xX*×])${decimal}(?:\1${decimal})?$`);

/** Reads a property back, since its owner may have rounded or ignored the value. */
function verifyPropertyAfterSet(
  location: string,
  properties: MapStringPropertyDescriptor,
  name: string,
  requested: string,
  { changes, warnings }: ChangeLines,
): void {
  // Looked up again in the properties read after the update, since setting a value can change
  // which properties exist.
  const property = matchPropertyName(properties, name)?.foundProperty;
  if (!property) {
    changes.push(`Set ${location} but property not found afterwards - double-check the values.`);
    return;
  }
  const actual = property.getValue();
  const warnOfDifference = (expected: string) =>
    warnings.push(`${location}: actual "${actual}" ≠ requested "${expected}".`);
  if (getKind(property) === 'boolean') {
    // Without this translation, each boolean that was set correctly would be reported as
    // different.
    const expected = requested === '1' ? 'true' : requested === '0' ? 'false' : requested;
    if (actual !== expected) warnOfDifference(expected);
  } else if (actual.trim().toLowerCase() !== requested.trim().toLowerCase()) {
    // A plain number that was rounded or reformatted, such as "12.50" kept as "12.5", gets no
    // warning. The line added below shows the actual value anyway.
    if (getKind(property) !== 'number') warnOfDifference(requested);
    else if (severalNumbers.test(requested))
      warnings.push(
        `${location} = "${actual}", but requested "${requested}" looks multi-dimensional; only a single number is allowed.`,
      );
  }
  changes.push(`Set ${location} = "${actual}".`);
}

/** Returns the name of the resource that a property should get. Throws if the project has none of the right kind. */
function resolveResourceValue(project: Project, property: PropertyDescriptor, value: string): string {
  // No resource, such as the default font.
  if (!value) return value;
  const expectedKind = getResourceKind(property);
  const { found, candidates } = findResourceName(project, value);
  if (found === undefined) {
    refuse(
      `${describeMissingResource(value, candidates)} New resources cannot be added just by name. ${howToAddResource}`,
    );
  }
  // The project's own name for the resource is used here and returned, since the requested one may
  // differ in case or slashes.
  const kind = project.getResourcesManager().getResource(found).getKind().toLowerCase();
  if (expectedKind && kind !== expectedKind)
    refuse(`resource "${found}" has kind "${kind}" but expected "${expectedKind}".`);
  return found;
}

/** The configuration of an object, a behavior, or the shared data of one. */
export interface PropertiesOwner {
  getProperties(): MapStringPropertyDescriptor;
  /**
   * Returns false if the owner did not take the value.
   */
  updateProperty(name: string, value: string): boolean;
}

/** Sets the property on each owner, and adds the outcome to `lines`. Returns whether any of them took the value. */
export function setProperty(
  project: Project,
  owners: readonly PropertiesOwner[],
  { foundPropertyName: name, foundProperty: property }: FoundProperty,
  requested: string,
  location: string,
  lines: ChangeLines,
): boolean {
  const isResource = getKind(property) === 'resource';
  // Converted once, before any owner is touched: an invalid value leaves all of them unchanged and
  // ends as a warning, not an exception.
  let value: string;
  try {
    value = isResource
      ? resolveResourceValue(project, property, requested)
      : normalizePropertyValue(property, requested);
  } catch (error) {
    const problem = isResource
      ? `${location} -> "${requested}":`
      : `Could not set ${location}: invalid value or type.`;
    lines.warnings.push(`${problem} ${getErrorMessage(error)}`);
    return false;
  }
  // The filter does the updating: it calls each owner, and a refusal by one doesn't stop the next.
  const updated = owners.filter((owner) => owner.updateProperty(name, value));
  if (updated.length < owners.length)
    lines.warnings.push(`Could not set ${location}: invalid value or type.`);
  // Only the first owner that took the value is read back, and it stands for the others. After a
  // partial failure, the lines therefore hold both a warning and a change.
  if (updated[0]) verifyPropertyAfterSet(location, updated[0].getProperties(), name, value, lines);
  return updated.length > 0;
}
