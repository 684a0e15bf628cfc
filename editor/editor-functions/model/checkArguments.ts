/** Checks the arguments of a call against the tool's schema, with messages that say what to pass instead. */

import { isRecord } from '@core/tables/isRecord';
import { findClosestName } from '@foundation/text/findClosestName';
import type * as z from 'zod';
import type { JsonSchema } from './EditorFunction';
import { refuse } from './results';
import { legacySceneArguments, normalizeEditorFunctionArguments } from './scopeArguments';

type Path = readonly PropertyKey[];

/**
 * Limits both the problems listed for a call and the unknown keys named in one problem.
 */
const maxReportedProblems = 8;

/** Returns the checked arguments, or throws with all that is wrong with them. */
export function checkArguments(schema: z.ZodType, jsonSchema: JsonSchema, args: unknown): unknown {
  // Aliases are rewritten first, and this can already throw when a scene's name and its scope
  // disagree. The schema then sees the canonical form without needless nulls.
  const input = withoutNulls(dropUnusedAliases(args, jsonSchema), jsonSchema);
  const result = schema.safeParse(input, { error: (issue) => describeIssue(issue, jsonSchema) });
  if (result.success) return result.data;
  // Several issues can have the same text, which is reported once. With 11 different problems, the
  // agent reads 8 lines and "And 3 more."
  const problems = [...new Set(result.error.issues.map(({ message }) => message))];
  const omitted = problems.length - maxReportedProblems;
  return refuse(
    [...problems.slice(0, maxReportedProblems), ...(omitted > 0 ? [`And ${omitted} more.`] : [])].join('\n'),
  );
}

/** Normalized arguments have both a scene's name and its scope. A tool declares one of them, and the other goes. */
function dropUnusedAliases(args: unknown, { properties = {} }: JsonSchema): unknown {
  const normalized = normalizeEditorFunctionArguments(args);
  if (!isRecord(normalized)) return normalized;
  const kept = { ...normalized };
  // For `scene_name: "Level 1"`, normalizing has added a scene scope. The strict schema would
  // report whichever of the two the tool doesn't declare. If it declares neither, only the scope
  // goes, so the error names the argument that the caller wrote.
  for (const [legacyName, scopeName] of legacySceneArguments) {
    if (!kept[legacyName] || typeof kept[legacyName] !== 'string') continue;
    if (!properties[scopeName]) delete kept[scopeName];
    else if (!properties[legacyName]) delete kept[legacyName];
  }
  return kept;
}

/**
 * A schema with neither `type` nor `anyOf` takes any value, null included. `includes` works for a
 * single type name as well as for a list of them.
 */
const acceptsNull = ({ type, anyOf }: JsonSchema): boolean =>
  anyOf ? anyOf.some(acceptsNull) : !type || type.includes('null');

/** Many agents fill the optional fields that they don't need with null. */
function withoutNulls(value: unknown, { items, properties }: JsonSchema): unknown {
  // Null items of a list stay, since removing them would shift the indexes of the others; the
  // schema then judges them.
  if (Array.isArray(value)) return items ? value.map((item) => withoutNulls(item, items)) : value;
  if (!isRecord(value) || !properties) return value;
  return Object.fromEntries(
    Object.entries(value).flatMap(([key, field]) => {
      // `hasOwn` keeps a key such as "constructor" from finding an inherited member instead of a
      // schema.
      const schema = Object.hasOwn(properties, key) ? properties[key] : undefined;
      // A null in a required field that doesn't accept it is dropped as well, so it is reported as
      // missing. An undeclared field with null disappears without an error.
      if (field === undefined || (field === null && !(schema && acceptsNull(schema)))) return [];
      return [[key, schema ? withoutNulls(field, schema) : field]];
    }),
  );
}

/**
 * Follows list items and properties, but not `anyOf`. Where the path leads nowhere the result is
 * `{}`, so callers can read its fields without a check.
 */
const findSchema = (root: JsonSchema, path: Path): JsonSchema =>
  path.reduce<JsonSchema>(
    (schema, key) => (typeof key === 'number' ? schema.items : schema.properties?.[String(key)]) ?? {},
    root,
  );

/**
 * `['parameters', 0, 'type']` becomes `parameters[0].type`.
 */
const formatPath = (path: Path): string =>
  path
    .map((key, index) => (typeof key === 'number' ? `[${key}]` : `${index ? '.' : ''}${String(key)}`))
    .join('');

/**
 * Numbers bypass JSON, which would write NaN and Infinity as null. JSON has no text for undefined,
 * hence "nothing".
 */
function formatValue(value: unknown): string {
  const text = typeof value === 'number' ? String(value) : (JSON.stringify(value) ?? 'nothing');
  return text.length > 60 ? `${text.slice(0, 60)}…` : text;
}

/** The schema as a TypeScript type, without comments. */
export function formatType(schema: JsonSchema): string {
  const { type, items, properties, required = [], anyOf } = schema;
  // Comes before the look at `type`, because a schema with fixed values can have a type too, and
  // the values say more. `in` also finds a `const` that is null or false.
  const values = schema.enum ?? ('const' in schema ? [schema.const] : null);
  if (values) return values.map((value) => JSON.stringify(value)).join(' | ');
  if (anyOf) return anyOf.map(formatType).join(' | ');
  if (Array.isArray(type)) return type.join(' | ');
  if (type === 'array') return `Array<${formatType(items ?? {})}>`;
  if (!properties) return type === 'integer' ? 'number' : (type ?? 'unknown');
  const fields = Object.entries(properties).map(
    ([name, field]) => `${name}${required.includes(name) ? '' : '?'}: ${formatType(field)}`,
  );
  return `{ ${fields.join('; ')} }`;
}

function describeIssue(issue: z.core.$ZodRawIssue, root: JsonSchema): string {
  const { path = [], input } = issue;
  const schema = findSchema(root, path);
  const name = formatPath(path);
  // Must come before the check for an empty name: unknown keys at the top level have an empty path
  // too. The path leads to the object that holds the keys, not to the keys.
  if (issue.code === 'unrecognized_keys') {
    const known = Object.keys(schema.properties ?? {});
    const unknown = issue.keys.slice(0, maxReportedProblems).map((key) => {
      const closest = findClosestName(key, known);
      return `\`${formatPath([...path, key])}\`${closest ? ` (did you mean \`${closest}\`?)` : ''}`;
    });
    return `Unknown argument: ${unknown.join(', ')}. Accepted ${name ? `in \`${name}\`` : 'arguments'}: ${known.join(', ') || 'none'}.`;
  }
  if (!name) return `The arguments must be an object: ${formatType(root)}.`;

  const hint = schema.description ? ` ${schema.description}` : '';
  // Whether a field is required is written in the schema of its parent, so the last key is cut off
  // to find it.
  const isRequired = findSchema(root, path.slice(0, -1)).required?.includes(String(path.at(-1)));
  if (issue.code === 'invalid_type' && issue.expected === 'string' && isRequired)
    return `Missing or invalid required string argument: ${name}${hint && `.${hint}`}`;
  const expected = describeExpectation(issue, schema);
  return input === undefined
    ? `Missing \`${name}\`: pass ${expected}.${hint}`
    : `Invalid \`${name}\`: pass ${expected}, not ${formatValue(input)}.${hint}`;
}

function describeExpectation(issue: z.core.$ZodRawIssue, schema: JsonSchema): string {
  if (issue.code === 'too_small' || issue.code === 'too_big') {
    // Only an explicit `inclusive: false` makes the bound strict. A list with a minimum of 1 gives
    // "a list of at least 1 item(s)".
    const [bound, limit] =
      issue.code === 'too_small'
        ? [issue.inclusive === false ? 'more than' : 'at least', issue.minimum]
        : [issue.inclusive === false ? 'less than' : 'at most', issue.maximum];
    if (issue.origin === 'string') return `a string of ${bound} ${limit} character(s)`;
    return issue.origin === 'array' ? `a list of ${bound} ${limit} item(s)` : `a number of ${bound} ${limit}`;
  }
  if (issue.code === 'invalid_format') return `a string that matches ${issue.pattern ?? issue.format}`;
  // `formatType` writes integers as `number`, which wouldn't explain why 1.5 is refused.
  if (schema.type === 'integer') return 'a whole number';
  return `${schema.enum ? 'one of' : 'a value of type'} ${formatType(schema)}`;
}
