/*
 * Turns tables of sections into calls on an owner that declare its instructions and expressions.
 * Each entry is added with translated texts first, and its parameters follow in a fixed order:
 * context, lead, own parameters, operator and value, options. Sentences mention parameters by
 * name, and `namesOf` rebuilds that same order to turn the names into numbers. A change to the
 * order in which parameters are added therefore needs the same change in `namesOf`, or sentences
 * show the wrong parameter.
 */
import type { CodeExtraInformation } from '../metadata/CodeExtraInformation';
import type { InstructionMetadata } from '../metadata/InstructionMetadata';
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import type { MultipleInstructionMetadata } from '../metadata/MultipleInstructionMetadata';
import type { ParameterOptions } from '../metadata/ParameterOptions';
import type { Parameters } from './parameters';
import type { Action, Condition, Context, Entry, Operand, Section, Value } from './sections';

/** What all sections of an owner have in common. */
export interface SectionsOptions {
  /** The object, or the object and the behavior, with which the instructions start. Free ones have none. */
  readonly lead?: Parameters;
  /** The scripts of the game that have the functions. */
  readonly includeFiles?: readonly string[];
}

/**
 * Declares the instructions and expressions of an extension, an object or a behavior. `vn` is the core library, or as
 * much of it as this needs.
 */
export function declareSections(
  owner: InstructionsOwner,
  vn: { readonly ParameterOptions: { makeNewOptions(): ParameterOptions } },
  translate: (text: string) => string,
  sections: readonly Section[],
  options?: SectionsOptions,
): void {
  for (const section of sections) declareSection(owner, vn, translate, section, options);
}

/**
 * The declaring functions below are hoisted, but they read `translate` and `group`, so those
 * constants must be set before the first entry is declared.
 */
function declareSection(
  owner: InstructionsOwner,
  vn: { readonly ParameterOptions: { makeNewOptions(): ParameterOptions } },
  translateText: (text: string) => string,
  section: Section,
  { lead = {}, includeFiles = [] }: SectionsOptions = {},
): void {
  // Missing or empty text becomes the empty string without reaching `translateText`.
  const translate = (text = '') => text && translateText(text);
  const { icon, smallIcon } = section;
  const group = translate(section.group);

  for (const [name, value] of Object.entries(section.values ?? {})) declareValue(name, value);
  for (const [name, condition] of Object.entries(section.conditions ?? {})) declareCondition(name, condition);
  for (const [name, action] of Object.entries(section.actions ?? {})) declareAction(name, action);
  for (const [name, entry] of Object.entries(section.numbers ?? {}))
    complete(owner.addExpression(name, translate(entry.name), translate(entry.help), group, icon), entry);
  for (const [name, entry] of Object.entries(section.texts ?? {}))
    complete(owner.addStrExpression(name, translate(entry.name), translate(entry.help), group, icon), entry);

  function declareCondition(name: string, condition: Condition): void {
    // The method is picked without its object, so it is called with `owner` as `this` below.
    const add = section.isUnscoped ? owner.addCondition : owner.addScopedCondition;
    const metadata = add.call(owner, name, ...textsOf(condition), group, icon, smallIcon);
    // The own parameters must be there before the operator and the value are added, because
    // `namesOf` counts them in that order.
    complete(metadata, condition);
    if (condition.compares)
      metadata.useStandardRelationalOperatorParameters(
        condition.compares.type,
        optionsOf(condition.compares),
      );
    // Comes after everything that a sentence can mention, so it shifts no parameter number.
    if (condition.picks) metadata.addCodeOnlyParameter('conditionInverted');
    if (condition.hasSubConditions) metadata.setCanHaveSubInstructions();
    advise(metadata, condition);
  }

  function declareAction(name: string, action: Action): void {
    const add = section.isUnscoped ? owner.addAction : owner.addScopedAction;
    const metadata = add.call(owner, name, ...textsOf(action), group, icon, smallIcon);
    complete(metadata, action);
    if (action.changes)
      metadata.useStandardOperatorParameters(action.changes.type, optionsOf(action.changes));
    // `namesOf` leaves two slots for the operator and the value before these, so they must be
    // added after them.
    addParameters(metadata, action.options);
    if (action.get) metadata.setGetter(functionNamed(action.get));
    // Reads the name that `complete` has set, so it can't move above that call. With 'always', the
    // plain name is emptied only afterwards, and just the async one remains.
    if (action.waits) metadata.setAsyncFunctionName(metadata.functionName);
    if (action.waits === 'always') metadata.setFunctionName('');
    if (action.onlyFor) metadata.setRelevantOnlyFor(action.onlyFor);
    advise(metadata, action);
  }

  // Shared by actions and conditions. The hint is translated, while the help path is passed on as
  // it is.
  function advise(metadata: InstructionMetadata, instruction: Action | Condition): void {
    const { hint, helpPath, isSimple, isAdvanced } = instruction;
    if (hint) metadata.setHint(translate(hint));
    if (helpPath) metadata.setHelpPath(helpPath);
    if (isSimple) metadata.markAsSimple();
    if (isAdvanced) metadata.markAsAdvanced();
  }

  function declareValue(name: string, value: Value): void {
    const { type = 'number', value: chosen, set } = value;
    // Without a sentence of its own, the value uses its subject. Names are replaced before
    // translating, so the text to translate already holds `_PARAM1_` and the like, and changes
    // when parameters move.
    const sentence = translate(fillIn(value.sentence ?? value.subject, namesOf(value)));
    const texts = [translate(value.name), translate(value.subject), sentence, group, icon] as const;
    const metadata = set
      ? owner.addExpressionAndConditionAndAction(type, name, ...texts, value.action)
      : owner.addExpressionAndCondition(type, name, ...texts);
    if (value.actionName) metadata.action?.setFullName(translate(value.actionName));

    begin(metadata, value.context);
    addParameters(metadata, value.parameters);
    // The operand can have another type than the expression. Without `value.value` both are the
    // same, and 'number' if no type is given either.
    metadata.useStandardParameters(chosen?.type ?? type, optionsOf(chosen));
    addParameters(metadata, value.options);
    // With a setter, the setter is the function and `get` becomes the getter. A value that can't
    // be changed has `get` as its function.
    if (set) metadata.setFunctionName(functionNamed(set)).setGetter(functionNamed(value.get));
    else metadata.setFunctionName(functionNamed(value.get));
    if (value.isSimple) metadata.markAsSimple();
    if (value.isAdvanced) metadata.markAsAdvanced();
    // An explicit false on the value wins over a hidden section, since only a missing setting
    // falls through.
    if (value.isHidden ?? section.isHidden) metadata.setHidden();
  }

  // The common part of everything but values, which have their own order of calls because their
  // operand comes between parameters and options.
  function complete(metadata: CodeExtraInformation, entry: Entry): void {
    begin(metadata, entry.context);
    addParameters(metadata, entry.parameters);
    metadata
      .setFunctionName(functionNamed(entry.call))
      .setHidden(entry.isHidden ?? section.isHidden ?? false);
  }

  // Adds what comes before an entry's own parameters. The context, if there is one, takes slot 0,
  // and the lead follows it.
  function begin(metadata: Declared, context?: Context): void {
    metadata.addIncludeFiles(includeFiles);
    const first = contextOf(context);
    if (first) metadata.addCodeOnlyParameter(first);
    addParameters(metadata, lead);
  }

  function addParameters(metadata: Declared, parameters: Parameters = {}): void {
    // Parameters come in the order in which the table writes them, except that keys that look like
    // whole numbers would come first. `Object.keys` in `namesOf` has the same order, so the
    // numbers agree.
    for (const parameter of Object.values(parameters)) {
      const { type, label, extraInfo, default: value, isOptional, longDescription } = parameter;
      // An empty string counts as a default, too, so such a parameter is optional unless
      // `isOptional` says otherwise.
      metadata.addParameter(type, translate(label), extraInfo, isOptional ?? value !== undefined);
      if (value !== undefined) metadata.setDefaultValue(value);
      if (longDescription) metadata.setParameterLongDescription(longDescription);
    }
  }

  // An entry's own context wins over the section's, and 'currentScene' is the last resort. A lead
  // with an `object` gets no context at all, whatever the entry asks for.
  function contextOf(context: Context = section.context ?? 'currentScene'): string | undefined {
    return context === 'none' || 'object' in lead ? undefined : context;
  }

  /** A name with a dot is a full one already. */
  function functionNamed(name: string): string {
    // With the tools `input`, `isDown` becomes `vnrt.evtTools.input.isDown`. An empty name stays
    // empty.
    return name && section.tools && !name.includes('.') ? `vnrt.evtTools.${section.tools}.${name}` : name;
  }

  function textsOf(entry: Action | Condition): [name: string, help: string, sentence: string] {
    const sentence = fillIn(entry.sentence, namesOf(entry));
    return [translate(entry.name), translate(entry.help), translate(sentence)];
  }

  /** The names of all parameters in their order; of a value, with the operator and the value itself. */
  function namesOf(entry: Entry | Value): string[] {
    // For a free action with the parameter `width` and the option `easing`, this is '', width, '',
    // '', easing: `{width}` becomes `_PARAM1_` and `{easing}` becomes `_PARAM4_`. The blanks only
    // hold places: a placeholder needs at least one character, so none can refer to them.
    return [
      ...(contextOf(entry.context) ? [''] : []),
      ...Object.keys(lead),
      ...Object.keys(entry.parameters ?? {}),
      ...('options' in entry ? ['', '', ...Object.keys(entry.options ?? {})] : []),
    ];
  }

  // Without an operand, both the description and the extra information are empty.
  function optionsOf(operand?: Operand): ParameterOptions {
    return vn.ParameterOptions.makeNewOptions()
      .setDescription(translate(operand?.label))
      .setTypeExtraInfo(operand?.extraInfo ?? '');
  }
}

type Declared = CodeExtraInformation | MultipleInstructionMetadata;

/** Puts `_PARAM2_` in place of `{width}`. */
const fillIn = (sentence: string, names: readonly string[]): string =>
  sentence.replace(/\{(\w+)\}/g, (_, name: string) => {
    // A misspelled name stops the declaration with an error instead of leaving the placeholder in
    // the sentence.
    const index = names.indexOf(name);
    if (index < 0) throw new Error(`"${sentence}" mentions "${name}", which is no parameter.`);
    return `_PARAM${index}_`;
  });
