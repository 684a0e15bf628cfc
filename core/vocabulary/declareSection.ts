/*
 * Reads one section and declares its values, conditions, actions and expressions on the owner.
 * Each starts with begin, which adds the context parameter, if there is one, and then the leading
 * parameters. namesOf lists the same parameters in the same order without touching the metadata,
 * so that fillIn can turn names in a sentence into positions. The two must change together: a
 * parameter added in only one of them would shift the numbers in the sentences.
 */
import type { CodeExtraInformation } from '../metadata/CodeExtraInformation';
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import type { MultipleInstructionMetadata } from '../metadata/MultipleInstructionMetadata';
import { ParameterOptions } from '../metadata/ParameterOptions';
import type { Action, Condition, Context, Entry, Operand, Section, Value } from './declarations';
import type { Parameters } from './parameters';

/**
 * Declares a section on its owner. The leading parameters are the object, or the object and the behavior; free
 * instructions have none.
 */
export function declareSection(owner: InstructionsOwner, section: Section, lead: Parameters = {}): void {
  const { group, icon } = section;

  for (const [name, value] of Object.entries(section.values ?? {})) declareValue(name, value);
  for (const [name, condition] of Object.entries(section.conditions ?? {})) declareCondition(name, condition);
  for (const [name, action] of Object.entries(section.actions ?? {})) declareAction(name, action);
  for (const [name, entry] of Object.entries(section.numbers ?? {}))
    complete(owner.addExpression(name, entry.name, entry.help, group, icon), entry);
  for (const [name, entry] of Object.entries(section.texts ?? {}))
    complete(owner.addStrExpression(name, entry.name, entry.help, group, icon), entry);

  function declareCondition(name: string, condition: Condition): void {
    const sentence = fillIn(condition.sentence, namesOf(condition));
    // A method read into a variable loses its object, which is why it is invoked through call with
    // the owner.
    const add = section.isUnscoped ? owner.addCondition : owner.addScopedCondition;
    const metadata = add.call(owner, name, condition.name, condition.help, sentence, group, icon);
    complete(metadata, condition);
    if (condition.compares)
      metadata.useStandardRelationalOperatorParameters(
        condition.compares.type,
        optionsOf(condition.compares),
      );
    // Added last, so that it does not shift the positions already written into the sentence.
    if (condition.picks) metadata.addCodeOnlyParameter('conditionInverted');
    if (condition.hasSubConditions) metadata.setCanHaveSubInstructions();
    if (condition.isAdvanced) metadata.markAsAdvanced();
  }

  function declareAction(name: string, action: Action): void {
    const sentence = fillIn(action.sentence, namesOf(action));
    const add = section.isUnscoped ? owner.addAction : owner.addScopedAction;
    const metadata = add.call(owner, name, action.name, action.help, sentence, group, icon);
    complete(metadata, action);
    if (action.changes)
      metadata.useStandardOperatorParameters(action.changes.type, optionsOf(action.changes));
    if (action.get) metadata.setGetter(functionNamed(action.get));
    // Runs after complete, which has set the function name that is copied here. With 'always' the
    // next line then empties the plain name, so the copy has to come first.
    if (action.waits) metadata.setAsyncFunctionName(metadata.functionName);
    if (action.waits === 'always') metadata.setFunctionName('');
    if (action.onlyFor) metadata.setRelevantOnlyFor(action.onlyFor);
    if (action.isAdvanced) metadata.markAsAdvanced();
  }

  function declareValue(name: string, value: Value): void {
    const { type = 'number', value: chosen, set } = value;
    const sentence = fillIn(value.sentence ?? value.subject, namesOf(value));
    const texts = [value.name, value.subject, sentence, group, icon] as const;
    // With a setter this makes an expression, a condition and an action; without one there is no
    // action, hence the optional access below.
    const metadata = set
      ? owner.addExpressionAndConditionAndAction(type, name, ...texts, value.action)
      : owner.addExpressionAndCondition(type, name, ...texts);
    if (value.actionName) metadata.action?.setFullName(value.actionName);

    begin(metadata, value.context);
    addParameters(metadata, value.parameters);
    // The operator and the operand stand between the parameters and the options, which is the gap
    // of two empty names in namesOf.
    metadata.useStandardParameters(chosen?.type ?? type, optionsOf(chosen));
    addParameters(metadata, value.options);
    // The action runs the setter, so the getter is stored apart; a value that is only read has its
    // getter as the function itself.
    if (set) metadata.setFunctionName(functionNamed(set)).setGetter(functionNamed(value.get));
    else metadata.setFunctionName(functionNamed(value.get));
    if (value.isAdvanced) metadata.markAsAdvanced();
    if (value.isHidden) metadata.setHidden();
  }

  function complete(metadata: CodeExtraInformation, entry: Entry): void {
    begin(metadata, entry.context);
    addParameters(metadata, entry.parameters);
    metadata.setFunctionName(functionNamed(entry.call)).setHidden(entry.isHidden ?? false);
  }

  function begin(metadata: Declared, context?: Context): void {
    const first = contextOf(context);
    if (first) metadata.addCodeOnlyParameter(first);
    addParameters(metadata, lead);
  }

  // An entry's own context wins over that of the section, and currentScene is the last resort.
  // With an object in the lead no context is added.
  function contextOf(context: Context = section.context ?? 'currentScene'): string | undefined {
    return context === 'none' || 'object' in lead ? undefined : context;
  }

  /** A name with a dot is a full one already. */
  function functionNamed(name: string): string {
    // With the tools 'sound', 'play' becomes 'vnrt.evtTools.sound.play'. An empty name stays
    // empty, so that an instruction without a function does not get half a path.
    return name && section.tools && !name.includes('.') ? `vnrt.evtTools.${section.tools}.${name}` : name;
  }

  /** The names of all parameters in their order; of a value, with the operator and the value itself. */
  function namesOf(entry: Entry | Value): string[] {
    // For the size action of a resizable behavior this gives object, behavior, width, height, so
    // {width} becomes _PARAM2_ and {height} _PARAM3_. A context takes up position 0 with an empty
    // name, which no sentence can mention.
    return [
      ...(contextOf(entry.context) ? [''] : []),
      ...Object.keys(lead),
      ...Object.keys(entry.parameters ?? {}),
      ...('options' in entry ? ['', '', ...Object.keys(entry.options ?? {})] : []),
    ];
  }
}

const optionsOf = (operand?: Operand) =>
  ParameterOptions.makeNewOptions()
    .setDescription(operand?.label ?? '')
    .setTypeExtraInfo(operand?.extraInfo ?? '');

type Declared = CodeExtraInformation | MultipleInstructionMetadata;

function addParameters(metadata: Declared, parameters: Parameters = {}): void {
  // Follows the order of the keys, so keys that look like whole numbers must be avoided:
  // JavaScript would put them first.
  for (const { type, label, extraInfo, default: value } of Object.values(parameters)) {
    // A parameter is optional exactly when it has a default; an empty text or a zero counts as
    // one.
    metadata.addParameter(type, label, extraInfo, value !== undefined);
    if (value !== undefined) metadata.setDefaultValue(value);
  }
}

/** Puts `_PARAM2_` in place of `{width}`. */
const fillIn = (sentence: string, names: readonly string[]): string =>
  sentence.replace(/\{(\w+)\}/g, (_, name: string) => {
    const index = names.indexOf(name);
    // Stops the declaration at a misspelled name, which would otherwise end up as _PARAM-1_ in the
    // sentence.
    if (index < 0) throw new Error(`"${sentence}" mentions "${name}", which is no parameter.`);
    return `_PARAM${index}_`;
  });
