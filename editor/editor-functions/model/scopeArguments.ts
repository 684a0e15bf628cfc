/** The `scope` argument, which says in which place of the project a tool works. */
import { isRecord } from '@core/tables/isRecord';
import * as z from 'zod';
import type { JsonSchema } from './EditorFunction';
import { getErrorMessage, quoteNames, refuse } from './results';

/**
 * The types, the parser, the descriptions and the schemas all derive from this table. A new scope
 * type needs an entry here and a case in `getScopeLabel`. `as const` keeps the field names
 * literal, so that they can become the keys of `EditorFunctionScope`.
 */
const nameFieldsByType = {
  project: [],
  scene: ['scene_name'],
  external_layout: ['external_layout_name'],
  external_events: ['external_events_name'],
  extension: ['extension_name'],
  custom_behavior: ['extension_name', 'custom_behavior_name'],
  custom_object: ['extension_name', 'custom_object_name'],
  custom_object_variant: ['extension_name', 'custom_object_name', 'variant_name'],
} as const;

export type ScopeType = keyof typeof nameFieldsByType;

/**
 * Builds one object type for each scope type, then joins them in a union. Checking `type`
 * therefore tells TypeScript which name fields exist.
 */
export type EditorFunctionScope<Type extends ScopeType = ScopeType> = {
  [Each in Type]: { type: Each } & Record<(typeof nameFieldsByType)[Each][number], string>;
}[Type];

export const scopeTypes = Object.keys(nameFieldsByType) as ScopeType[];

/** The scopes that hold instances directly. */
export const instancesScopeTypes = ['scene', 'custom_object_variant'] as const;

/** Arguments that name a scene, each with the scope argument that has replaced it. */
export const legacySceneArguments = [
  ['scene_name', 'scope'],
  ['duplicated_object_scene', 'duplicated_object_scope'],
] as const;

/**
 * Throws at the first thing that is wrong, with a message that says what to pass. The names are
 * only checked for being there, not for whether the project has such a place.
 */
function parseScope<Type extends ScopeType>(
  scope: unknown,
  allowedTypes: readonly Type[],
): EditorFunctionScope<Type> {
  if (scope == null) {
    const types = allowedTypes.map((type) => `"${type}"`).join(' | ');
    refuse(`Missing \`scope\`: pass { type: ${types}, ...name fields } to say where to work.`);
  }
  if (!isRecord(scope)) refuse('`scope` must be an object like { type: "scene", scene_name: "MyScene" }.');
  const type = scope.type as Type;
  // The cast above proves nothing, so this check must come before the type is used to look up its
  // fields. A type that exists but isn't allowed here gets its own message below.
  if (!scopeTypes.includes(type)) refuse(`\`scope.type\` must be one of: ${quoteNames(allowedTypes)}.`);
  if (!allowedTypes.includes(type))
    refuse(`\`scope.type\` "${type}" is not accepted here: use one of ${quoteNames(allowedTypes)}.`);
  const fields: readonly string[] = nameFieldsByType[type];
  // The default variant has no name.
  if (
    !fields.every((field) => typeof scope[field] === 'string' && (scope[field] || field === 'variant_name'))
  )
    refuse(`\`scope\` of type "${type}" requires ${fields.map((field) => `\`${field}\``).join(' and ')}.`);
  // Copies only the fields of this type: an `extension_name` next to a scene's name is dropped
  // without an error.
  return Object.fromEntries(['type', ...fields].map((key) => [key, scope[key]])) as EditorFunctionScope<Type>;
}

/** How each type is written. */
export function describeScopeTypes(types: readonly ScopeType[]): string {
  // A scene is written as "scene (scene_name)", and the project, which needs no name, as
  // "project".
  const forms = types.map((type) => {
    const fields = nameFieldsByType[type];
    return fields.length > 0 ? `${type} (${fields.join(', ')})` : type;
  });
  const variantNote = types.includes('custom_object_variant')
    ? ' variant_name "" is the default variant.'
    : '';
  return `Types, with the fields they need: ${forms.join('; ')}.${variantNote}`;
}

/** The schema of a scope argument. It is one flat object rather than a union, which some MCP clients reject. */
export function scopeArgument<const Type extends ScopeType>(
  allowedTypes: readonly Type[],
  purpose = 'Where to work.',
) {
  // Several types share names such as `extension_name`; the set lists each once.
  const fields = new Set(allowedTypes.flatMap((type) => nameFieldsByType[type]));
  // Takes any value, so that `parseScope` writes the messages. The schema that agents read comes
  // from `meta`, where only `type` is required because the name fields depend on it.
  return z
    .unknown()
    .transform((scope, context) => {
      try {
        return parseScope(scope, allowedTypes);
      } catch (error) {
        // An error thrown in a transform would escape `safeParse`. As an issue, it is reported
        // together with the problems of the other arguments.
        context.issues.push({ code: 'custom', input: scope, message: getErrorMessage(error) });
        return z.NEVER;
      }
    })
    .meta({
      description: `${purpose} ${describeScopeTypes(allowedTypes)}`,
      type: 'object',
      properties: {
        type: { type: 'string', enum: allowedTypes },
        ...Object.fromEntries([...fields].map((field) => [field, { type: 'string' }])),
      },
      required: ['type'],
    });
}

/** The types that a scope argument takes. Undefined for the schemas of other arguments. */
export function getScopeTypes({ properties }: JsonSchema): readonly ScopeType[] | undefined {
  // Recognizes what `scopeArgument` declares by the values of its `type` property. An object whose
  // `type` is one of "number" or "string" gives undefined, as those aren't scope types.
  const types = properties?.['type']?.enum as readonly ScopeType[] | undefined;
  return types?.every((type) => scopeTypes.includes(type)) ? types : undefined;
}

/** Returns a copy in which the legacy forms of arguments are rewritten. */
export function normalizeEditorFunctionArguments(args: unknown): unknown {
  if (!isRecord(args)) return args;
  // The copy is shallow, and what changes below is replaced rather than edited, so the caller's
  // arguments stay as they were.
  const normalized = { ...args };
  for (const [legacyName, scopeName] of legacySceneArguments) {
    const sceneName = args[legacyName];
    if (!sceneName || typeof sceneName !== 'string') continue;
    // A scope that was given is kept, and only null or undefined is filled in from the scene's
    // name. The legacy argument stays beside it; `checkArguments` later removes the one that the
    // tool doesn't declare.
    const scope = args[scopeName] ?? { type: 'scene', scene_name: sceneName };
    normalized[scopeName] = scope;
    // Passing both is fine while they name the same scene. Scene "A" with a scope for scene "B",
    // or for an external layout, is refused rather than letting one win.
    if (!isRecord(scope) || scope.type !== 'scene' || scope.scene_name !== sceneName)
      refuse('Both scene_name and scope were given and they disagree: pass only scope.');
  }
  // Replaces one exact value in one field of each item, and leaves other items as they are, null
  // ones included. Without such a list, no key is added.
  const replaceInItems = (listName: string, field: string, legacyValue: string, value: string) => {
    const list = args[listName];
    if (Array.isArray(list))
      normalized[listName] = list.map((item) =>
        item?.[field] === legacyValue ? { ...item, [field]: value } : item,
      );
  };
  replaceInItems('event_batches', 'placement_relation', 'append_to_scene', 'append_to_end');
  replaceInItems('parameters', 'type', 'object', 'objectList');
  return normalized;
}

export function getScopeLabel(scope: EditorFunctionScope): string {
  switch (scope.type) {
    case 'project':
      return 'the project';
    case 'scene':
      return `scene "${scope.scene_name}"`;
    case 'external_layout':
      return `external layout "${scope.external_layout_name}"`;
    case 'external_events':
      return `external events "${scope.external_events_name}"`;
    case 'extension':
      return `extension "${scope.extension_name}"`;
    case 'custom_behavior':
      return `custom behavior "${scope.extension_name}::${scope.custom_behavior_name}"`;
    case 'custom_object':
      return `custom object "${scope.extension_name}::${scope.custom_object_name}"`;
    case 'custom_object_variant': {
      // An empty name stands for the default variant, as in `parseScope`.
      const variant = scope.variant_name ? `variant "${scope.variant_name}"` : 'default variant';
      return `custom object "${scope.extension_name}::${scope.custom_object_name}" (${variant})`;
    }
  }
}

/* For `renderForEditor`, which gets checked arguments. */

interface ScopedArguments {
  scope?: EditorFunctionScope;
  function_name?: string;
}

export const getScopeLabelFromArgs = ({ scope }: ScopedArguments): string =>
  scope ? getScopeLabel(scope) : 'unknown scope';

/**
 * Empty for other scopes and without one, so callers need no null check.
 */
export const getSceneNameFromArgs = ({ scope }: ScopedArguments): string =>
  scope?.type === 'scene' ? scope.scene_name : '';

/**
 * Null without a function name, or for a scope outside extensions, such as a scene.
 */
export function getEventsFunctionReferenceFromArgs({ scope, function_name: functionName }: ScopedArguments) {
  if (!functionName || !scope || !('extension_name' in scope)) return null;
  const extensionName = scope.extension_name;
  const behaviorName = scope.type === 'custom_behavior' ? scope.custom_behavior_name : undefined;
  const objectName = scope.type === 'custom_object' ? scope.custom_object_name : undefined;
  const owner = behaviorName ?? objectName;
  // Function "Jump" of behavior "Body" in extension "Physics" gives "Physics::Body.Jump"; directly
  // in the extension, it is "Physics::Jump".
  const functionReference = `${extensionName}::${owner ? `${owner}.` : ''}${functionName}`;
  return { functionReference, extensionName, functionName, behaviorName, objectName };
}
