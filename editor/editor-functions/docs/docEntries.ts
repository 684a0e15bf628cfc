/** The documentation of everything that events can use, written from the metadata that is loaded right now. */
import type {
  BehaviorMetadata,
  EffectMetadata,
  ExpressionMetadata,
  InstructionMetadata,
  MapStringPropertyDescriptor,
  ObjectMetadata,
  PlatformExtension,
} from '@core/library';
import { formatSignature, getWrittenParameters, logicConditionTypes } from './signatures';

export type DocKind = 'object' | 'behavior' | 'effect' | 'condition' | 'action' | 'expression';

type Owner = PlatformExtension | ObjectMetadata | BehaviorMetadata;
type Declaration = Owner | EffectMetadata | InstructionMetadata | ExpressionMetadata;

/**
 * Keeps the metadata beside the text, so that entries can be searched or filtered before anything
 * is formatted.
 */
export interface DocEntry {
  kind: DocKind;
  metadata: Declaration;
  extension: PlatformExtension;
  /** The object or behavior that it is or belongs to, or else the extension. */
  owner: Owner;
  /** One item of a Markdown list. */
  format(): string;
}

/**
 * These conditions are written with syntax of their own in EventScript, so this text replaces the
 * signature that formatSignature would give.
 */
const logicSyntax = new Map<string, string>([
  [logicConditionTypes.once, 'once'],
  [logicConditionTypes.or, 'Or({condition}, {condition}, ...)'],
  [logicConditionTypes.and, '({condition} and {condition})'],
  [logicConditionTypes.not, 'not ({condition} and {condition})'],
]);

/**
 * Falls back to the full name when the description is empty.
 */
function describe(metadata: Declaration): string {
  const description = metadata.getDescription() || metadata.getFullName();
  return description + (metadata.isPrivate() ? ' Private to its extension.' : '');
}

/**
 * Joins the description, those of the written parameters and the limits of use into one line.
 * Conditions that don't hold leave false in the list, and empty descriptions leave an empty text:
 * the filter drops both.
 */
function describeUse(metadata: InstructionMetadata | ExpressionMetadata): string {
  const sentences = [
    describe(metadata),
    ...getWrittenParameters(metadata).map((parameter) => parameter.getLongDescription()),
    !metadata.isRelevantForLayoutEvents() && 'Only in the functions of extensions.',
    'isOptionallyAsync' in metadata &&
      metadata.isOptionallyAsync() &&
      'Write `await` before it to wait for its end.',
  ];
  return sentences.filter(Boolean).join(' ');
}

/**
 * Choices take precedence over the type: a property with the choices Left and Right is shown as
 * "(Left|Right)", and one named Speed of type Number with value 50 as "Speed (number, default
 * 50)". Values of 40 characters or more are left out. The text starts with a space, or is empty,
 * so that callers can append it directly.
 */
function listProperties({ items }: MapStringPropertyDescriptor): string {
  const properties = [...items]
    .filter(([, { hidden, deprecated }]) => !hidden && !deprecated)
    .map(([name, { type, value, choices }]) => {
      const kind =
        choices.items.map((choice) => choice.getValue()).join('|') || type.toLowerCase() || 'string';
      return `${name} (${kind}${value && value.length < 40 ? `, default ${value}` : ''})`;
    });
  return properties.length > 0 ? ` Properties: ${properties.join(', ')}.` : '';
}

/**
 * The entry without a name stands for what all objects share, and the others point to it instead
 * of repeating its contents.
 */
function describeObject(object: ObjectMetadata): string {
  if (!object.name) return 'What every object can do.';
  const capabilities = object.defaultBehaviors.map((type) => {
    const { defaultName } = vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), type);
    return `${defaultName} (${type})`;
  });
  const more = capabilities.length > 0 ? ` It always has these behaviors: ${capabilities.join(', ')}.` : '';
  return `${describe(object)}${more} What every object can do is in BuiltinObject.`;
}

const describeBehavior = (behavior: BehaviorMetadata): string =>
  `${describe(behavior)} Usually named ${behavior.defaultName}.${behavior.objectType && ` Only for ${behavior.objectType} objects.`}${listProperties(behavior.getProperties())}`;

/**
 * Each limit brings its own leading space, so they are joined with nothing between them.
 */
function describeEffect(effect: EffectMetadata): string {
  const limits = [
    effect.isMarkedAsNotWorkingForObjects() && ' For layers only.',
    effect.isMarkedAsOnlyWorkingFor2D() && ' 2D only.',
    effect.isMarkedAsOnlyWorkingFor3D() && ' 3D only.',
  ];
  return describe(effect) + limits.filter(Boolean).join('') + listProperties(effect.properties);
}

/**
 * Lists the extension's own instructions first, then each object and each behavior followed by its
 * instructions, and effects last.
 */
export function listDocEntries(extension: PlatformExtension): DocEntry[] {
  const entries: DocEntry[] = [];
  // The text is built only when format() is called, so listing an extension doesn't pay for
  // signatures and descriptions that nobody reads.
  const add = (kind: DocKind, metadata: Declaration, owner: Owner, getText: () => string) =>
    entries.push({ kind, metadata, extension, owner, format: () => `- ${kind} ${getText()}` });

  /** `receiver` is what stands before the name of an expression. */
  function addInstructions(owner: Owner, receiver: string, skipped: number): void {
    for (const [kind, { items }] of [
      ['condition', owner.conditions],
      ['action', owner.actions],
    ] as const)
      for (const metadata of items.values())
        if (!metadata.hidden)
          add(
            kind,
            metadata,
            owner,
            () =>
              `\`${logicSyntax.get(metadata.name) ?? formatSignature(metadata)}\`: ${describeUse(metadata)}`,
          );
    // Number and text expressions form one list, and the return type written in each entry tells
    // them apart.
    for (const metadata of [...owner.expressions.items.values(), ...owner.strExpressions.items.values()])
      if (!metadata.hidden)
        add('expression', metadata, owner, () => {
          const result = metadata.returnType === 'number' ? 'number' : 'text';
          // `skipped` leaves out the leading parameters that the receiver already expresses: none
          // for an extension, the object for an object's expression, and the object and behavior
          // for a behavior's. JumpSpeed of a behavior named PlatformerObject thus starts with
          // `{object}.PlatformerObject::`.
          return `\`${receiver}${formatSignature(metadata, skipped)}\` (${result}): ${describeUse(metadata)}`;
        });
  }

  addInstructions(extension, '', 0);
  for (const object of extension.objects.values()) {
    // A hidden object is left out with all its instructions, but the nameless one stays even if
    // hidden, because the other objects refer to it.
    if (object.hidden && object.name) continue;
    add('object', object, object, () => `\`${object.name || '(any)'}\`: ${describeObject(object)}`);
    addInstructions(object, '{object}.', 1);
  }
  for (const behavior of extension.behaviors.values()) {
    add('behavior', behavior, behavior, () => `\`${behavior.name}\`: ${describeBehavior(behavior)}`);
    addInstructions(behavior, `{object}.${behavior.defaultName}::`, 2);
  }
  // An effect isn't an owner and has no instructions, so it belongs to the extension.
  for (const effect of extension.effects.values())
    if (!effect.hidden)
      add('effect', effect, extension, () => `\`${effect.name}\`: ${describeEffect(effect)}`);
  return entries;
}

/**
 * Reads the platform anew at each call, so extensions loaded since the last one are included.
 */
export const getDocumentedExtensions = (): PlatformExtension[] =>
  vn.JsPlatform.get().extensions.filter(({ hidden }) => !hidden);
