import { nullObject } from '../binding/BoundObject';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import { type JsonRecord, readBoolean, readString } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';
import { Serializer } from '../serialization/Serializer';
import type { EventsList } from './EventsList';
import type { Expression } from './Expression';
import { InstructionsList } from './InstructionsList';

/** A parameter of an event itself, and what it takes. */
export interface EventParameter {
  readonly type: 'number' | 'object' | 'variable';
  readonly expression: Expression;
}

/** An event of a sheet. Each kind has its own class; what all can have is declared here. */
export abstract class BaseEvent extends SerializableObject {
  static override readonly trackedName = 'BaseEvent';

  abstract readonly type: string;
  // Not class fields: as in `BoundObject`, defining these would take long.
  declare disabled: boolean;
  declare folded: boolean;
  /** Set on events that were generated, so that they can be found again. */
  declare aiGeneratedEventId: string;

  // Kinds of events without such a list leave it out.
  declare readonly conditions?: InstructionsList;
  declare readonly actions?: InstructionsList;
  declare readonly whileConditions?: InstructionsList;

  declare private ownVariables?: VariablesContainer;
  declare readonly subEvents: EventsList;

  /**
   * The list is always there, and always empty in kinds that can't have any. It is injected to avoid an import cycle:
   * lists create events, so events can't create lists.
   */
  constructor(subEvents: EventsList) {
    super();
    this.subEvents = subEvents;
    this.disabled = false;
    this.folded = false;
    this.aiGeneratedEventId = '';
    this.ownVariables = undefined;
  }

  /** The parameters of the event itself, as opposed to those of its instructions. */
  get parameters(): readonly EventParameter[] {
    return [];
  }

  /** Maps the text that users typed into the event itself through a function. */
  rewriteTexts(rewrite: (text: string) => string): void {
    for (const { expression } of this.parameters) expression.text = rewrite(expression.text);
  }

  getType(): string {
    return this.type;
  }
  /** False for comments and the like, which generate no code. */
  isExecutable(): boolean {
    return true;
  }
  isDisabled(): boolean {
    return this.disabled;
  }
  setDisabled(isDisabled: boolean): void {
    this.disabled = isDisabled;
  }
  isFolded(): boolean {
    return this.folded;
  }
  setFolded(isFolded: boolean): void {
    this.folded = isFolded;
  }
  getAiGeneratedEventId(): string {
    return this.aiGeneratedEventId;
  }
  setAiGeneratedEventId(id: string): void {
    this.aiGeneratedEventId = id;
  }

  canHaveSubEvents(): boolean {
    return false;
  }
  getSubEvents(): EventsList {
    return this.subEvents;
  }
  canHaveVariables(): boolean {
    return false;
  }
  hasVariables(): boolean {
    return this.ownVariables !== undefined && this.ownVariables.variables.length > 0;
  }
  /** The event's local variables. Most events never have any. */
  get variables(): VariablesContainer | undefined {
    if (this.canHaveVariables()) this.ownVariables ??= new VariablesContainer(VariablesContainer.Local);
    return this.ownVariables;
  }
  getVariables(): VariablesContainer {
    return this.variables ?? nullObject(VariablesContainer);
  }
  /** The list with a label; a null object when this event has none of that label. */
  getInstructionList(label: string): InstructionsList {
    const lists: Record<string, InstructionsList | undefined> = {
      conditions: this.conditions,
      actions: this.actions,
      whileConditions: this.whileConditions,
    };
    return lists[label] ?? nullObject(InstructionsList);
  }

  /** Hides the sub-events while `run` saves or loads the rest of the event: they keep their identity. */
  withoutSubEvents<Result>(run: () => Result): Result {
    const { events } = this.subEvents;
    this.subEvents.events = [];
    try {
      return run();
    } finally {
      this.subEvents.events = events;
    }
  }

  clone(): BaseEvent {
    const copy = this.makeEmpty();
    copy.load(this.save());
    return copy;
  }
  protected override makeEmpty(): BaseEvent {
    return new (this.constructor as new (subEvents: EventsList) => BaseEvent)(this.subEvents.makeEmpty());
  }

  save(): JsonRecord {
    const data: JsonRecord = { type: this.type };
    if (this.disabled) data['disabled'] = true;
    if (this.folded && !Serializer.isCanonicalMode()) data['folded'] = true;
    if (this.hasVariables()) data['variables'] = this.variables?.save();
    if (this.aiGeneratedEventId) data['aiGeneratedEventId'] = this.aiGeneratedEventId;
    return data;
  }
  /** The type in the data is ignored, so that the content of one kind of event can be loaded into another. */
  load(data: JsonRecord): void {
    this.disabled = readBoolean(data, 'disabled');
    this.folded = readBoolean(data, 'folded');
    this.aiGeneratedEventId = readString(data, 'aiGeneratedEventId');
    if (data['variables'] || this.hasVariables()) this.variables?.loadMember(data, 'variables');
  }

  protected override destroyChildren(): void {
    this.conditions?.destroy();
    this.actions?.destroy();
    this.whileConditions?.destroy();
    this.ownVariables?.destroy();
    this.subEvents.destroy();
  }
}
