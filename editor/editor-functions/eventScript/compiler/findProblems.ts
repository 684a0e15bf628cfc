/** The compiler's second pass: asks the core library's validator, and says what is wrong and what was probably meant. */

import type {
  BaseEvent,
  Instruction,
  InstructionMetadata,
  ParameterMetadata,
  ProjectScopedContainers,
} from '@core/library';
import { defaultEasingNames, parseCubicBezier } from '@core/tables/easings';
import { eventTypes } from '@core/tables/eventTypes';
import { familyOf, resourceKindOf } from '@core/tables/valueTypes';
import { variableInstructions } from '@core/tables/variableInstructions';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { findClosestName } from '@foundation/text/findClosestName';
import { truncateText } from '@foundation/text/truncateText';
import { searchDocEntries } from '../../docs/searchDocEntries';
import {
  formatSignature,
  getParameterChoices,
  getParameterLabel,
  getParameterWords,
  getWrittenParameters,
} from '../../docs/signatures';
import { howToAddResource } from '../../resources/resourceAdditions';
import { findPathWithoutOwner, getObjectNameFor } from './completeEvents';

/**
 * Caps how many names a message lists. With 30 known names, `suggest` shows the first 25 and ends
 * with `, ...`.
 */
const maxListedNames = 25;

/** The closest name, or else what there is to choose from. */
function suggest(name: string, known: readonly string[], what: string): string {
  // When no name is close enough, a known name that contains the written one will do, so "Coin"
  // can lead to "GoldCoin". Texts of one or two characters are kept out of this, because they
  // would match by chance.
  const closest =
    findClosestName(name, known) ?? known.find((each) => name.length > 2 && each.includes(name));
  if (closest) return `Did you mean "${closest}"?`;
  const listed = known.slice(0, maxListedNames).map((each) => `"${each}"`);
  return `${what}: ${listed.join(', ') || 'none'}${known.length > listed.length ? ', ...' : ''}.`;
}

const articles = { condition: 'a condition', action: 'an action' };

/**
 * Explains a type for which there is no metadata of the wanted kind. It first looks in the index
 * of the other kind, since an action used as a condition exists but stands in the wrong place.
 */
function describeUnknownInstruction(type: string, isCondition: boolean): string {
  const [kind, otherKind] = isCondition
    ? (['condition', 'action'] as const)
    : (['action', 'condition'] as const);
  const { index } = vn.JsPlatform.get();
  const [ofKind, ofOtherKind] = isCondition
    ? [index.conditions, index.actions]
    : [index.actions, index.conditions];
  const problem = ofOtherKind.has(type)
    ? `${type} is ${articles[otherKind]}, not ${articles[kind]}.`
    : `There is no ${kind} ${type}.`;

  // Compares by the part after the last `::`, so that a wrong or forgotten extension prefix
  // doesn't hide a good match. `Physics2::Remove joint` counts as `Remove joint`, and a type
  // without a prefix as itself.
  const ownName = (name: string) => name.split('::').at(-1)!;
  const offered = [...ofKind.values()].filter(({ hidden }) => !hidden);
  const closest = findClosestName(
    ownName(type),
    offered.map(({ name }) => ownName(name)),
  );
  // Instructions of different extensions can share the closest own name, so each of them is taken,
  // ahead of the search results. The set drops a metadata object found both ways, and keeps this
  // order for the cut to three below.
  const candidates = new Set([
    ...offered.filter(({ name }) => ownName(name) === closest),
    ...searchDocEntries(type, (entry) => entry.kind === kind).map(
      ({ metadata }) => metadata as InstructionMetadata,
    ),
  ]);
  const signatures = [...candidates].slice(0, 3).map((metadata) => `\n    ${formatSignature(metadata)}`);
  return `${problem} Find names with \`search_docs\`.${signatures.length > 0 ? ' Did you mean one of these?' : ''}${signatures.join('')}`;
}

/**
 * Parses the text, lets the validator visit the tree, and returns up to three different messages
 * in one string. An empty string means that no error was found, and callers test for that.
 */
function findExpressionProblem(
  text: string,
  containers: ProjectScopedContainers,
  ...[type, objectName, extraInfo]: [type: string, objectName?: string, extraInfo?: string]
): string {
  const parser = new vn.ExpressionParser2();
  const validator = new vn.ExpressionValidator(vn.JsPlatform.get(), containers, type, objectName, extraInfo);
  try {
    parser.parseExpression(text).get().visit(validator);
    // One mistake can be met at several places of an expression, so equal messages are merged
    // before the cut to three.
    return [...new Set(validator.getAllErrors().items.map((error) => error.getMessage()))]
      .slice(0, 3)
      .join(' ');
  } finally {
    // Both objects are released by hand. Doing it in `finally` covers the case where parsing or
    // visiting throws, and the messages have already been copied into a string by then.
    validator.delete();
    parser.delete();
  }
}

function describeWrongObject(
  name: string,
  requiredType: string,
  { objects }: ProjectScopedContainers,
): string {
  // A name that exists can only have failed by its type. A group without one common type gives
  // nothing to print, hence `(mixed)`.
  if (objects.hasObjectOrGroupNamed(name))
    return `It takes an object of type ${requiredType}, but ${name} is of type ${objects.getTypeOfObject(name) || '(mixed)'}.`;
  // Gathers objects and groups from each container in scope. A name may occur in more than one of
  // them, so the caller below passes the list through a set.
  const known = objects.containers.flatMap((container) =>
    [...container.objects, ...container.groups.groups].map((each) => each.name),
  );
  return `There is no such object or group here. ${suggest(name, [...new Set(known)], 'Objects')}`;
}

function describeWrongBehavior(
  type: string,
  objectName: string,
  { objects }: ProjectScopedContainers,
): string {
  // If a behavior of the required type is there, the type was right and just the name was wrong,
  // so the first fitting name is the answer. Otherwise the message lists what the object has, with
  // types.
  const [fitting] = objects.getBehaviorNamesInObjectOrGroup(objectName, type, true).items;
  if (fitting !== undefined) return `On ${objectName}, this behavior is named ${fitting}.`;
  const behaviors = objects
    .getBehaviorsOfObject(objectName, true)
    .items.map((name) => `${name} (${objects.getTypeOfBehaviorInObjectOrGroup(objectName, name, true)})`);
  return `${objectName} has no behavior of type ${type || 'that name'}, and none can be added to it here. It has: ${behaviors.join(', ') || 'none'}.`;
}

/** The names that a text may hold, where the validator doesn't know or doesn't tell them. */
function getKnownTexts(
  parameter: ParameterMetadata,
  objectName: string,
  containers: ProjectScopedContainers,
) {
  const { project, layout, object } = containers.place;
  // Passes `undefined` on when there is no list to read. That differs from an empty list:
  // `undefined` makes `findArgumentProblem` skip the name check, whereas an empty list refuses
  // every literal name.
  const names = (items?: readonly { name: string }[]) => items?.map(({ name }) => name);
  switch (parameter.getType()) {
    case 'layer':
      return names((layout ?? object?.defaultVariant)?.layers.layers);
    case 'sceneName':
      return names(project.layouts);
    case 'externalLayoutName':
      return names(project.externalLayouts);
    case 'objectAnimationName': {
      // In a group, one object that has the animation is enough.
      const animations = containers.objects
        .findObjects(objectName)
        .flatMap(({ name }) => containers.objects.getAnimationNamesOfObject(name).items);
      // With no animations found there is nothing to compare with, so the check is skipped instead
      // of refusing the name.
      return animations.length > 0 ? [...new Set(animations)] : undefined;
    }
    case 'easing':
      return [...defaultEasingNames, ...containers.getNamedEasings().easings.map(({ name }) => name)];
    default:
      return getParameterChoices(parameter);
  }
}

/** The elements of an array have numbers: any other name stands for the first. Objects come before variables. */
function findArrayProblem(text: string, { objects, variables }: ProjectScopedContainers): string {
  // Empties the string literals first, so that a dotted word inside quotes isn't taken for a path.
  // The pattern then finds just the root of a path, followed by a dot and a letter or underscore:
  // `Items.size` matches at `Items`, while `Items[0].size` and `1.5` don't match.
  const paths = text
    .replace(/"(\\.|[^"\\])*"/gs, '""')
    .matchAll(/(?<![\p{L}\p{M}\p{N}_.])([\p{L}\p{M}\p{N}_]+)\.[\p{L}_]/gu);
  const name = [...paths]
    .map(([, root = '']) => root)
    .find(
      (root) =>
        !objects.hasObjectOrGroupNamed(root) &&
        variables.findContainer(root)?.find(root)?.type === vn.Variable.Array,
    );
  return name
    ? `${name} is an array: its length is \`VariableChildCount(${name})\`, and its elements are \`${name}[0]\` and so on.`
    : '';
}

/**
 * Accepts three numbers with semicolons, or three or six hexadecimal digits with an optional `#`:
 * `255;128;0`, `#f80` and `ff8800` all fit. It is tested on the text without its quotes.
 */
const colorFormat = /^(\d+;\d+;\d+|#?([\da-f]{3}|[\da-f]{6}))$/i;

/**
 * Returns the problem of one argument, or an empty string. The checks at the top catch what gets a
 * better message before the validator is asked. Once the validator has refused the argument, the
 * rest just looks for the most helpful explanation, so the order of the branches decides which
 * message wins.
 */
function findArgumentProblem(
  instruction: Instruction,
  metadata: InstructionMetadata,
  index: number,
  containers: ProjectScopedContainers,
  isKept: boolean,
): string {
  const parameter = metadata.getParameter(index);
  const { type, extraInfo, defaultValue } = parameter.valueType;
  // An argument that was left out is treated like one that is empty.
  const text = instruction.parameters[index] ?? '';
  const objectName = getObjectNameFor(instruction, metadata, index);
  const family = familyOf(type);

  // Set only if the whole argument is one plain string without escapes. `"Walk"` gives `Walk`, but
  // `"Walk" + Suffix` gives `undefined`, as the name that it makes can't be known here, and the
  // checks of names are skipped.
  const literal = /^"([^"\\]+)"$/.exec(text)?.[1];
  // An easing may also be written as a cubic Bézier curve. Such a literal isn't a name, so it must
  // not be looked up among the named easings.
  const isCurve = type === 'easing' && !!literal && !!parseCubicBezier(literal);
  const knownTexts = literal && !isCurve && getKnownTexts(parameter, objectName, containers);
  if (knownTexts && !knownTexts.includes(literal))
    return `Nothing has that name. ${suggest(literal, knownTexts, 'Choose from')}`;

  if (type === 'color' && literal && !colorFormat.test(literal))
    return 'Write a color as red, green and blue, from 0 to 255: "255;128;0".';

  if (type === 'key' && text && !getParameterWords(parameter)?.includes(text)) return 'No key has that name.';

  const platform = vn.JsPlatform.get();
  // An empty argument with a default value is complete, so this must come before the checks that
  // call it missing.
  if (!text && defaultValue) return '';
  // The editor takes it for False, but whoever leaves it out means True.
  if (!text && type === 'trueorfalse' && !isKept) return 'It is missing.';
  // The types whose text is searched for paths into arrays. `objectvar` is left out: its variables
  // belong to an object, while `findArrayProblem` looks among the variables in scope.
  const isExpression =
    family === 'number' || family === 'string' || (family === 'variable' && type !== 'objectvar');
  // Stands before the validator's verdict, because a path into an array is reported even where the
  // validator accepts it.
  const arrayProblem = isExpression && findArrayProblem(text, containers);
  if (arrayProblem) return arrayProblem;
  if (vn.InstructionValidator.isParameterValid(platform, containers, instruction, metadata, index)) return '';
  const belongsToObject = type === 'behavior' || type === 'objectvar';
  // The object's own argument is reported.
  if (belongsToObject && !containers.objects.hasObjectOrGroupNamed(objectName)) return '';
  // Comes before the test for empty text, so that a missing behavior is answered with the names
  // that the object offers.
  if (type === 'behavior') return describeWrongBehavior(extraInfo, objectName, containers);
  if (!text) return 'It is missing.';
  if (family === 'object') return describeWrongObject(text, extraInfo, containers);
  if (family === 'resource') {
    const kind = resourceKindOf(type);
    const known = containers.resources.containers
      .flatMap(({ resources }) => resources)
      .flatMap((resource) => (resource.getKind() === kind ? resource.getName() : []));
    return `The project has no such resource. ${suggest(text, known, `Its resources of kind ${kind}`)} ${howToAddResource}`;
  }
  const words = getParameterWords(parameter);
  if (words) return `Write one of: ${words.join(' ')}`;
  const path = family === 'variable' && findPathWithoutOwner(text, containers);
  if (path) {
    // Cuts off the path and the dot before it. For `Player.Health` with the path `Health`, 7
    // characters go and `Player` remains. If that is an object and the instruction isn't for
    // object variables, the message below names the other instruction: `SetNumberVariable` becomes
    // `SetNumberObjectVariable`.
    const owner = text.slice(0, -path.length - 1);
    return type === 'objectvar' || !containers.objects.hasObjectOrGroupNamed(owner)
      ? `Write the variable without its owner: ${path}`
      : `The variables of objects have instructions of their own: ${instruction.type.replace('Variable', 'ObjectVariable')}(${owner}, ${path}, ...).`;
  }
  // The validator of instructions has refused the argument by now, so there must be a message even
  // if the expression itself shows no error.
  const problem = findExpressionProblem(text, containers, type, objectName, extraInfo) || 'It is not valid.';
  // Looks for a variable written as a call, such as `Player.Health()`. The hint replaces the
  // validator's message only if that message quotes the same name, so an unrelated error elsewhere
  // in the text isn't hidden.
  const [call, owner = '', name = ''] = /([\p{L}\p{M}\p{N}_]+)\.([\p{L}\p{M}\p{N}_]+)\(\)/u.exec(text) ?? [];
  const isVariable = !!call && containers.objects.hasObjectOrGroupWithVariableNamed(owner, name);
  return isVariable && problem.includes(`"${name}"`)
    ? `${name} is a variable: write \`${owner}.${name}\`, without parentheses.`
    : problem;
}

/** There is one instruction for each type of variable. */
function findVariableTypeProblem(instruction: Instruction, containers: ProjectScopedContainers): string[] {
  const switcher = vn.VariableInstructionSwitcher;
  // A row holds the instructions that do the same for different types, in the order number,
  // string, boolean. Instructions outside the table have no counterpart to suggest.
  const row = variableInstructions.find((each: readonly string[]) => each.includes(instruction.type));
  if (!row || instruction.type.startsWith('Add')) return [];
  const type = switcher.getVariableTypeFromParameters(vn.JsPlatform.get(), containers, instruction);
  // For a string variable the index is 1, which picks the second instruction of the row. Any other
  // type gives -1, hence `undefined`, and nothing is reported.
  const fitting =
    row[[vn.Variable.Number, vn.Variable.String, vn.Variable.Boolean].findIndex((each) => each === type)];
  return fitting && fitting !== instruction.type
    ? [`The variable is a ${vn.Variable.typeAsString(type)}: use ${fitting} in place of ${instruction.type}.`]
    : [];
}

/**
 * Checks one condition or action, and returns its problems ready to show. An unknown, unavailable,
 * private or wrongly awaited instruction gives a single problem and ends the check. Otherwise each
 * written argument is checked, and the type of the variable after that. With `isKept`, an empty
 * true-or-false argument is accepted.
 */
export function findInstructionProblems(
  instruction: Instruction,
  isCondition: boolean,
  containers: ProjectScopedContainers,
  isKept = false,
): string[] {
  const { type, parameters } = instruction;
  const metadata = getInstructionMetadata(type, isCondition);
  // Must come first, as the checks below rely on the metadata of a real instruction. The type can
  // be any text that stood before a parenthesis, so it is shortened for the message.
  if (vn.MetadataProvider.isBadInstructionMetadata(metadata))
    return [describeUnknownInstruction(truncateText(type, 200), isCondition)];
  const { extension } = containers.place;
  if (!extension && !metadata.isRelevantForLayoutEvents())
    return [`${type} only works in the functions of extensions.`];
  if (metadata.isPrivate() && !type.startsWith(`${extension?.name}::`))
    return [`${type} is private to its extension.`];
  if (instruction.awaited && !metadata.isAsync()) return [`${type} ends at once: remove \`await\`.`];

  // Scripts leave some parameters out, so there are two countings. `position` counts the written
  // arguments and is what the message shows, while `index` finds the value in `parameters`. If
  // parameter 0 isn't written, the first written one has position 0 and index 1, and is reported
  // as argument 1.
  const written = getWrittenParameters(metadata);
  const problems = written.flatMap((parameter, position) => {
    const index = metadata.parameters.parameters.indexOf(parameter);
    const problem = findArgumentProblem(instruction, metadata, index, containers, isKept);
    const shown = parameters[index] ? ` \`${truncateText(parameters[index], 80)}\`` : '';
    return problem
      ? `${type}, argument ${position + 1} (${getParameterLabel(parameter)})${shown}: ${problem}`
      : [];
  });
  // Looks past the last parameter of the metadata, and ignores empty surplus arguments. The
  // problem goes to the front, since a wrong count often explains the others.
  if (parameters.slice(metadata.getParametersCount()).some(Boolean))
    problems.unshift(`${type} takes ${written.length} argument(s), and got more.`);
  const advice = metadata.hidden
    ? `${type} is outdated: find what replaces it with \`search_docs\`.`
    : `Usage: ${formatSignature(metadata)}`;
  // Adds the advice to the last problem alone, so that the signature appears once however many
  // arguments are wrong.
  if (problems.length > 0) problems.push(`${problems.pop()}\n    ${advice}`);
  return [...findVariableTypeProblem(instruction, containers), ...problems];
}

export function findCodeProblems(code: string): string[] {
  try {
    // Only compiled, never called.
    new Function(code);
    return [];
  } catch (error) {
    // Errors other than syntax errors say nothing about the code, for instance when the page's
    // security policy forbids `new Function`, so they count as no problem.
    return error instanceof SyntaxError ? [`The JavaScript code has a syntax error: ${error.message}.`] : [];
  }
}

/** The problems of the header, apart from its conditions. */
export function findEventProblems(event: BaseEvent, containers: ProjectScopedContainers): string[] {
  const problems = event.parameters.flatMap(({ type, expression: { text } }, index) => {
    // The first expression of a header is required, except for `while` and JavaScript events. The
    // others are options such as `limit`, and may stay empty.
    const isRequired = index === 0 && event.type !== eventTypes.while && event.type !== eventTypes.jsCode;
    if (!text && !isRequired) return [];
    const isIterable = index === 0 && event.type === eventTypes.forEachChildVariable;
    const problem = findExpressionProblem(text, containers, type, '', isIterable ? 'collection' : '');
    return problem ? `${text && `\`${truncateText(text, 80)}\`: `}${problem}` : [];
  });
  if (event.type === eventTypes.jsCode)
    problems.push(...findCodeProblems(vn.asJsCodeEvent(event).inlineCode));
  // Events without a list of `while` conditions give `undefined` here, which isn't 0, so they
  // pass.
  if (event.whileConditions?.size() === 0) problems.push('`while` needs a condition.');
  if (event.type === eventTypes.forEach) {
    const { limit, orderBy } = vn.asForEachEvent(event);
    if (limit.text && !orderBy.text) problems.push('`limit` only works after `order by`.');
  }
  if (event.type === eventTypes.link) {
    const { project } = containers.place;
    const link = vn.asLinkEvent(event);
    const known = [...project.externalEvents, ...project.layouts].map(({ name }) => name);
    // A link can lead to external events or to a scene, so the suggestion draws on the names of
    // both.
    if (!link.findEvents(project))
      problems.push(
        `No external events or scene have that name. ${suggest(link.target, known, 'Choose from')}`,
      );
  }
  return problems;
}
