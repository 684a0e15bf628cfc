import type { Instruction } from '../events/Instruction';
import type { InstructionMetadata } from '../metadata/InstructionMetadata';
import { MetadataProvider } from '../metadata/MetadataProvider';
import { familyOf } from '../tables/valueTypes';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { type CodePlace, sourcesOf } from './CodePlace';
import { functionCode } from './expressions';
import { FunctionCode } from './FunctionCode';
import { findInstances } from './instances';
import { argumentsOf, findNamedValue, findOperation } from './instructions';
import { instancesCode, type ObjectSource } from './objects';
import { changedValueCode, readCode, writeCode } from './values';

const sceneChanges = new Set(
  ['replaceScene', 'pushScene', 'popScene'].map((name) => `vnrt.evtTools.scene.${name}`),
);
/** Whether a condition asks what the player presses. */
const isInput = ({ type, subInstructions }: Instruction): boolean =>
  MetadataProvider.getConditionMetadata(JsPlatform.get(), type).functionName.startsWith(
    'vnrt.evtTools.input.',
  ) || !!subInstructions?.instructions.some(isInput);

/** Generates actions, then the code after them. After an awaited action, the rest goes into a continuation function. */
export function writeActions(
  actions: readonly Instruction[],
  place: CodePlace,
  finish: (place: CodePlace) => void,
): void {
  for (const [index, action] of actions.entries()) {
    const task = writeAction(action, place);
    if (!task) continue;
    const { code } = place;
    const { script } = code;
    const after = new FunctionCode(script, code);
    after.ownLists();
    script.addFunction(after, `${code.name.replace(/After\d*$/, '')}After`);
    keepLoopVariables(place, after);
    writeActions(actions.slice(index + 1), { ...place, code: after }, finish);
    code.add(script.surroundings.continueAfter(task, after, code));
    return;
  }
  finish(place);
}

/** Loops go on while a round waits: it continues with the index and the child that it had. */
function keepLoopVariables({ code, loopVariables = [] }: CodePlace, after: FunctionCode): void {
  for (const [index, find] of loopVariables.entries()) {
    const [now, later] = [find(code), find(after)];
    if (now.kind !== 'variable' || later.kind !== 'variable') continue;
    const kept = code.declare(
      code.script.file.names.of(after, `kept${index}`, 'kept'),
      `${now.code}.clone()`,
    );
    after.add(`${later.code}.copyFrom(${after.use(kept)});`);
  }
}

/** Returns the task to wait for, if there is one. */
function writeAction(action: Instruction, place: CodePlace): string | undefined {
  const { code } = place;
  const metadata = MetadataProvider.getActionMetadata(JsPlatform.get(), action.type);
  if (MetadataProvider.isBadInstructionMetadata(metadata)) return undefined;
  for (const file of metadata.includeFiles) code.script.file.includeFiles.add(file);
  const { functionName, asyncFunctionName } = metadata;
  const isAwaited = asyncFunctionName !== '' && (functionName === '' || action.awaited);
  const called = isAwaited ? asyncFunctionName : functionName;
  // An action with operator has nothing to call without its getter.
  if (called === '') return undefined;

  if (metadata.ownParametersCount === 0) {
    const done = actionCode(
      action,
      metadata,
      called,
      place,
      (name, given) => `${functionCode(name)}(${given})`,
    );
    shareGivenLists(action, metadata, place);
    if (isAwaited) return done;
    code.add(statement(done));
    // The key that has led to another scene must not act there, too.
    if (sceneChanges.has(called) && place.conditions?.some(isInput))
      code.add(`evtTools.input.endPresses(${code.script.surroundings.scene(code)});`);
    return undefined;
  }
  const instances = findInstances(action, metadata, place);
  if (!instances) return undefined;
  const { sources, instance } = instances;
  const list = instancesCode(code, sources, 'act');
  const done = actionCode(action, metadata, called, instances.place, instances.call);
  const tasks = isAwaited ? code.script.file.names.of(action, 'tasks') : undefined;
  if (tasks) code.declare(tasks, 'new vnrt.TaskGroup()');
  const act = tasks ? `${tasks}.add(${done})` : done;
  const given = givenListsCode(action, metadata, place);
  code.add(
    given
      ? `evtTools.lists.actInTurn(${list}, [${given}], (${instance}) => ${act});`
      : `for (const ${instance} of ${list}) ${statement(act)}`,
  );
  shareGivenLists(action, metadata, place);
  return tasks;
}

const statement = (code: string): string => (code.endsWith('}') ? code : `${code};`);

/** The objects that an action is given besides its owner. */
function findGiven(
  { parameters }: Instruction,
  { parameters: declared, ownParametersCount }: InstructionMetadata,
  place: CodePlace,
): ObjectSource[] {
  const sources = declared.parameters.flatMap(({ valueType }, index) =>
    index >= ownParametersCount && familyOf(valueType.type) === 'object'
      ? sourcesOf(parameters[index] ?? '', place)
      : [],
  );
  return [...new Set(sources)].filter((source) => place.code.isPicked(source));
}
function givenListsCode(action: Instruction, metadata: InstructionMetadata, place: CodePlace): string {
  return findGiven(action, metadata, place)
    .map((source) => {
      const list = place.code.pick(source);
      return source.isMap ? `...${list}.values()` : list;
    })
    .join(', ');
}
/** The events of a function can wait, and go on with the lists that it was given. */
function shareGivenLists(action: Instruction, metadata: InstructionMetadata, place: CodePlace): void {
  const { parameters } = metadata.parameters;
  if (parameters.some(({ valueType }) => valueType.type === 'eventsFunctionContext'))
    place.code.shareLists(findGiven(action, metadata, place));
}

/** An expression, or a block. */
function actionCode(
  action: Instruction,
  metadata: InstructionMetadata,
  functionName: string,
  place: CodePlace,
  call: (functionName: string, argumentsCode: string) => string,
): string {
  const operation = findOperation(action, metadata, place);
  if (!operation) return call(functionName, argumentsOf(action, metadata, 'narrow', place));
  const { operator, operand, type } = operation;
  const named = findNamedValue(action, metadata, place);
  if (named) {
    let target = named.value;
    let lookup = '';
    const value = changedValueCode(type, operator, operand, () => {
      // A call in brackets can give another child each time, as in `Cards[Random(3)]`.
      if (target.kind === 'variable' && action.parameters[metadata.ownParametersCount]?.includes('(')) {
        const changed = place.code.script.file.names.of(action, 'changed');
        lookup = `const ${changed} = ${target.code};`;
        target = { kind: 'variable', code: changed };
      }
      return readCode(target, type);
    });
    const change = writeCode(target, type, value);
    return lookup ? `{\n  ${lookup}\n  ${change};\n}` : change;
  }
  const getter = metadata.getter || functionName.replace(/(^|\.)set([^.]*)$/, '$1get$2');
  const kept = new Map<string, string>();
  // The setter gets what the getter got, also from `Random(3)`.
  const keep = (index: number, code: string) => {
    const name = place.code.script.file.names.of(action, `given${index}`, 'given');
    kept.set(name, code);
    return name;
  };
  const readOld = () => call(getter, argumentsOf(action, metadata, 'look', place, { keep }));
  const newValue = changedValueCode(type, operator, operand, readOld);
  const options = kept.size > 0 ? { newValue, keep } : { newValue };
  const done = call(functionName, argumentsOf(action, metadata, 'narrow', place, options));
  return kept.size > 0
    ? `((${[...kept.keys()].join(', ')}) => ${done})(${[...kept.values()].join(', ')})`
    : done;
}
