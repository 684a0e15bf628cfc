/*
 * Describes one function by its type, texts, flags, parameters, object groups and events, and
 * converts all of that to a record and back. The function type steers the rest: it decides whether
 * the function counts as a condition or an expression, and where the parameters for its events
 * come from. For an action with operator these are derived from the getter, which is looked up by
 * name in the container that the caller passes. The derived list is a working copy that is rebuilt
 * on request and not saved.
 */
import { ParameterMetadataContainer } from '../../metadata/ParameterMetadataContainer';
import { ValueTypeMetadata } from '../../metadata/ValueTypeMetadata';
import { ObjectGroupsContainer } from '../../model/objects/ObjectGroupsContainer';
import { type JsonRecord, readBoolean, readRecord, readString } from '../../serialization/json';
import { loaded, SerializableObject } from '../../serialization/SerializableObject';
import { EventsList } from '../EventsList';
import type { Grouped } from '../GroupingFolderOrItem';
import type { EventsFunctionsContainer } from './EventsFunctionsContainer';

/** The name of each type in files, by its enum value. */
const typeNames = ['Action', 'Condition', 'Expression', 'ExpressionAndCondition', 'ActionWithOperator'];

/** A function made of events: an action, a condition or an expression of its extension. */
export class EventsFunction extends SerializableObject implements Grouped {
  /**
   * These values are positions in typeNames, which save and load rely on, so both must keep the
   * same order. Files hold the name, not the number.
   */
  static readonly Action = 0;
  static readonly Condition = 1;
  static readonly Expression = 2;
  static readonly ExpressionAndCondition = 3;
  /** Changes the value that another function, its getter, returns. */
  static readonly ActionWithOperator = 4;

  name = '';
  functionType: number = EventsFunction.Action;
  fullName = '';
  description = '';
  /** With `_PARAM1_` and the like where the parameters go. */
  sentence = '';
  group = '';
  /**
   * Unset until something attaches a node. It is not saved, so a loaded or cloned function starts
   * without one.
   */
  node?: Grouped['node'];
  getterName = '';
  helpUrl = '';
  private = false;
  async = false;
  deprecated = false;
  deprecationMessage = '';
  /**
   * The same name is the default in load, so a new function and one stored without a type agree.
   */
  readonly expressionType = new ValueTypeMetadata().setName('expression');
  readonly parameters = new ParameterMetadataContainer();
  readonly objectGroups = new ObjectGroupsContainer();
  readonly events = new EventsList();
  /**
   * Created on the first request for an action with operator; other types use parameters directly.
   */
  private parametersForEvents?: ParameterMetadataContainer;

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getFunctionType(): number {
    return this.functionType;
  }
  setFunctionType(type: number): void {
    this.functionType = type;
  }
  /**
   * ExpressionAndCondition counts here and in isExpression, so the two can both be true. They are
   * both false for the two kinds of actions.
   */
  isCondition(): boolean {
    const { functionType } = this;
    return (
      functionType === EventsFunction.Condition || functionType === EventsFunction.ExpressionAndCondition
    );
  }
  isExpression(): boolean {
    const { functionType } = this;
    return (
      functionType === EventsFunction.Expression || functionType === EventsFunction.ExpressionAndCondition
    );
  }
  getFullName(): string {
    return this.fullName;
  }
  setFullName(fullName: string): void {
    this.fullName = fullName;
  }
  getDescription(): string {
    return this.description;
  }
  setDescription(description: string): void {
    this.description = description;
  }
  getSentence(): string {
    return this.sentence;
  }
  setSentence(sentence: string): void {
    this.sentence = sentence;
  }
  getGroup(): string {
    return this.group;
  }
  setGroup(group: string): void {
    this.group = group;
    // The node is told after the field has changed, so that it can follow the new value. Assigning
    // the field directly, as load does, skips this step.
    this.node?.followGroup();
  }
  getGetterName(): string {
    return this.getterName;
  }
  setGetterName(name: string): void {
    this.getterName = name;
  }
  getHelpUrl(): string {
    return this.helpUrl;
  }
  setHelpUrl(url: string): void {
    this.helpUrl = url;
  }
  isPrivate(): boolean {
    return this.private;
  }
  setPrivate(isPrivate: boolean): void {
    this.private = isPrivate;
  }
  isAsync(): boolean {
    return this.async;
  }
  setAsync(isAsync: boolean): void {
    this.async = isAsync;
  }
  /** Whether events can wait for it: the flag means nothing to conditions and expressions. */
  isAsyncAction(): boolean {
    // With the flag set, Action and ActionWithOperator give true, while ExpressionAndCondition
    // gives false.
    return this.async && !this.isCondition() && !this.isExpression();
  }
  isDeprecated(): boolean {
    return this.deprecated;
  }
  setDeprecated(isDeprecated: boolean): void {
    this.deprecated = isDeprecated;
  }
  getDeprecationMessage(): string {
    return this.deprecationMessage;
  }
  setDeprecationMessage(message: string): void {
    this.deprecationMessage = message;
  }
  getExpressionType(): ValueTypeMetadata {
    return this.expressionType;
  }
  getObjectGroups(): ObjectGroupsContainer {
    return this.objectGroups;
  }
  getEvents(): EventsList {
    return this.events;
  }

  getParameters(): ParameterMetadataContainer {
    return this.parameters;
  }
  /**
   * What the function's events can use. An action with operator declares nothing itself: it takes what its getter takes
   * and, right after the object and the behavior, the new value.
   */
  getParametersForEvents(container: EventsFunctionsContainer): ParameterMetadataContainer {
    // The other types declare their parameters themselves, so callers get the real container here
    // and changes to it are saved.
    if (this.functionType !== EventsFunction.ActionWithOperator) return this.parameters;
    this.parametersForEvents ??= new ParameterMetadataContainer();
    // The same list is refilled and returned on each call. Edits made to it are lost at the next
    // call, and a result that was kept from an earlier call changes along with it.
    const list = this.parametersForEvents;
    // Reads the getter's declared parameters without following a getter of its own. Without a
    // match by name, an empty record is loaded and no value parameter is added.
    const getter = container.functions.find((candidate) => candidate.name === this.getterName);
    list.load(getter?.parameters.save() ?? {});
    // Inserted after the getter's parameters are in, because the position counts them: with an
    // ownParametersCount of 2, Value comes after the first two and before the rest. It takes its
    // type from what the getter returns.
    if (getter)
      list
        .insertNewParameter('Value', container.ownParametersCount)
        .setDescription('New value')
        .getValueTypeMetadata()
        .load(getter.expressionType.save());
    return list;
  }

  /**
   * Copies by saving and loading, so the clone has its own containers and events. What save leaves
   * out, such as node and the derived parameters, is not carried over.
   */
  clone(): EventsFunction {
    return loaded(new EventsFunction(), this.save());
  }

  save(): JsonRecord {
    const data: JsonRecord = {
      name: this.name,
      functionType: typeNames[this.functionType],
      fullName: this.fullName,
      description: this.description,
      sentence: this.sentence,
      group: this.group,
      getterName: this.getterName,
      helpUrl: this.helpUrl,
      private: this.private,
      async: this.async,
      deprecated: this.deprecated,
      deprecationMessage: this.deprecationMessage,
    };
    data['expressionType'] = this.expressionType.save();
    data['objectGroups'] = this.objectGroups.save();
    data['events'] = this.events.save();
    // The parameters container chooses its own keys, which are merged into the function's record.
    // This is why load passes it the whole data and not a member.
    return Object.assign(data, this.parameters.save());
  }
  load(data: JsonRecord): void {
    this.name = readString(data, 'name');
    // A name that is not in the list gives -1, which is raised to 0, so the function becomes an
    // Action. "Expression" gives 2.
    this.functionType = Math.max(0, typeNames.indexOf(readString(data, 'functionType')));
    this.fullName = readString(data, 'fullName');
    this.description = readString(data, 'description');
    this.sentence = readString(data, 'sentence');
    this.group = readString(data, 'group');
    this.getterName = readString(data, 'getterName');
    this.helpUrl = readString(data, 'helpUrl');
    this.private = readBoolean(data, 'private');
    this.async = readBoolean(data, 'async');
    this.deprecated = readBoolean(data, 'deprecated');
    this.deprecationMessage = readString(data, 'deprecationMessage');
    // The stored record is spread last, so its type replaces the default when there is one.
    this.expressionType.load({ type: 'expression', ...readRecord(data, 'expressionType') });
    this.objectGroups.loadMember(data, 'objectGroups');
    this.events.loadMember(data, 'events');
    this.parameters.load(data);
  }

  protected override destroyChildren(): void {
    this.expressionType.destroy();
    this.parameters.destroy();
    // Exists only if the parameters of an action with operator were once requested, hence the
    // optional call.
    this.parametersForEvents?.destroy();
    this.objectGroups.destroy();
    this.events.destroy();
  }
}
