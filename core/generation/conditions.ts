import type { Instruction } from '../events/Instruction';
import type { InstructionMetadata } from '../metadata/InstructionMetadata';
import { MetadataProvider } from '../metadata/MetadataProvider';
import { JsPlatform } from '../vocabulary/JsPlatform';
import type { CodePlace } from './CodePlace';
import { functionCode } from './expressions';
import { FunctionCode } from './FunctionCode';
import { findInstances } from './instances';
import { argumentsOf, findNamedValue, findOperation } from './instructions';
import { grouped, isReading, negated, recordCode } from './javaScript';
import { listsCode } from './objects';
import { once } from './Triggers';
import { comparisonCode, readCode } from './values';

const [or, and, not] = ['Or', 'And', 'Not'].map((name) => `BuiltinCommonInstructions::${name}`);

/** Functions that get the time with which a timer is compared, and return by how much it has passed that. */
const timers = new Set(['vnrt.evtTools.time.getTimer', 'getTimerElapsedTime']);

/** Conditions that all have to be true: the function returns at the first that isn't. */
export function writeConditions(conditions: readonly Instruction[], place: CodePlace): void {
  for (const condition of conditions) {
    const { type, inverted, subInstructions } = condition;
    // A condition without a type is ignored.
    if (type === '') continue;
    const isPlainList = type === and ? !inverted : type === not && inverted;
    if (isPlainList) writeConditions(subInstructions?.instructions ?? [], place);
    else if (type === or && !inverted) writeAlternatives(subInstructions?.instructions ?? [], place);
    else place.code.require(conditionCode(condition, place));
  }
}

/** Whether a condition is true. Removes the instances for which it is false from the picked ones. */
function conditionCode(condition: Instruction, place: CodePlace): string {
  const { type, inverted, subInstructions } = condition;
  const turn = (test: string) => (inverted ? negated(test) : test);
  const { script } = place.code;
  place.code.asked.add(type);
  if (type === once) {
    const id = script.file.takeOnceTrigger(place.code.hashEvent);
    return turn(`${script.surroundings.triggerOwner(place.code)}.triggerOnce(${id})`);
  }
  const nested = subInstructions?.instructions ?? [];
  if (type === not || type === and) return negated(allCode(nested, place));
  if (type === or) return negated(anyCode(nested, place));

  const metadata = MetadataProvider.getConditionMetadata(JsPlatform.get(), type);
  // An unknown condition is always false.
  if (MetadataProvider.isBadInstructionMetadata(metadata)) return 'false';
  for (const file of metadata.includeFiles) script.file.includeFiles.add(file);
  const knowsInversion = metadata.parameters.parameters.some(
    ({ valueType }) => valueType.type === 'conditionInverted',
  );
  const invert = (test: string) => (knowsInversion ? test : turn(test));
  if (metadata.ownParametersCount === 0)
    return invert(testCode(condition, metadata, place, (name, given) => `${functionCode(name)}(${given})`));
  const instances = findInstances(condition, metadata, place);
  if (!instances) return 'false';
  const test = invert(testCode(condition, metadata, instances.place, instances.call));
  const lists = listsCode(place.code, instances.sources, 'narrow');
  const keep = instances.sources.some(({ list }) => isReading(test, list)) ? 'keepAtOnce' : 'keep';
  return `evtTools.lists.${keep}(${lists}, (${instances.instance}) => ${test})`;
}

function testCode(
  condition: Instruction,
  metadata: InstructionMetadata,
  place: CodePlace,
  call: (functionName: string, argumentsCode: string) => string,
): string {
  const named = findNamedValue(condition, metadata, place);
  const operation = findOperation(condition, metadata, place);
  if (named && !operation) {
    const isTrue = readCode(named.value, 'boolean');
    return /^true$/i.test(condition.parameters[metadata.ownParametersCount + 1] ?? '')
      ? isTrue
      : negated(isTrue);
  }
  const { functionName } = metadata;
  const given = () => argumentsOf(condition, metadata, 'narrow', place);
  if (!operation) return call(functionName, given());
  const { operator, operand, type } = operation;
  if (timers.has(functionName))
    return comparisonCode(call(functionName, `${given()}, ${operand}`), operator, '0');
  // Without a function, the first parameter itself is compared.
  const left = named
    ? readCode(named.value, type === 'boolean' ? 'number' : type)
    : functionName
      ? call(functionName, given())
      : given();
  return comparisonCode(left, operator, operand);
}

// --- Nested conditions. They pick into lists of their own.

/** One without a type is ignored. */
const isChosen = ({ type }: Instruction): boolean => type !== '';

/** Whether all conditions are true; nothing is picked by that. */
function allCode(conditions: readonly Instruction[], place: CodePlace): string {
  const part = new FunctionCode(place.code.script, place.code);
  part.failure = 'return false;';
  writeConditions(conditions, { ...place, code: part });
  const test = part.getPlainTest();
  if (test !== undefined) {
    place.code.include(part);
    return test;
  }
  part.add('return true;');
  place.code.script.addFunction(part, 'areAllTrue');
  return part.callFrom(place.code);
}

/** Whether one of the conditions is true; nothing is picked by that. */
function anyCode(conditions: readonly Instruction[], place: CodePlace): string {
  const part = new FunctionCode(place.code.script, place.code);
  const tests = conditions
    .filter(isChosen)
    .map((condition) => allCode([condition], { ...place, code: part }));
  return joinTests(tests, [part], place);
}

/** Whether one of the tests is true, which were written for other functions. */
function joinTests(tests: readonly string[], parts: readonly FunctionCode[], place: CodePlace): string {
  const { code, scope } = place;
  for (const part of parts) code.include(part);
  const asked = parts.flatMap((part) => [...part.asked]);
  // A trigger has to be asked in each frame in which the tests before it are true, also if another one is.
  return code.script.file.triggers.areIn(asked, scope.place.project)
    ? `[${tests.join(', ')}].some(Boolean)`
    : tests.map(grouped).join(' || ') || 'false';
}

/** Continues if one of the conditions is true, with the instances for which one is. */
function writeAlternatives(conditions: readonly Instruction[], place: CodePlace): void {
  const { code } = place;
  const parts = conditions.filter(isChosen).map((condition) => {
    const part = new FunctionCode(code.script, code);
    writeConditions([condition], { ...place, code: part });
    return part;
  });
  const tests = parts.flatMap((part) => part.getPlainTest() ?? []);
  if (tests.length === parts.length) {
    code.require(joinTests(tests, parts, place));
    return;
  }
  for (const part of parts) {
    part.add(`return ${recordCode(part.getChangedLists().map(({ list }) => list))};`);
    code.script.addFunction(part, 'pickFor');
  }
  const found = code.script.file.names.of(parts, 'found');
  const calls = parts.map((part) => part.callFrom(code));
  code.declare(found, `evtTools.lists.unite(${calls.join(', ')})`);
  code.require(found);
  for (const source of new Set(parts.flatMap((part) => part.getChangedLists())))
    code.setList(source, `${found}.${source.list} ?? ${source.empty(code)}`);
}
