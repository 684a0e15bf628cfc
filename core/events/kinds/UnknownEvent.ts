import { copyJson, type JsonRecord } from '../../serialization/json';
import { BaseEvent } from '../BaseEvent';
import type { EventsList } from '../EventsList';

/** An event of a type that no extension declares any more. It keeps its data, so that nothing is lost. */
export class UnknownEvent extends BaseEvent {
  private data: JsonRecord = {};

  constructor(
    subEvents: EventsList,
    readonly type: string,
  ) {
    super(subEvents);
  }

  override isExecutable(): boolean {
    return false;
  }

  override save(): JsonRecord {
    return { ...copyJson(this.data), ...super.save() };
  }
  override load(data: JsonRecord): void {
    super.load(data);
    const { type, disabled, folded, aiGeneratedEventId, ...others } = data;
    this.data = copyJson(others);
  }

  protected override makeEmpty(): UnknownEvent {
    return new UnknownEvent(this.subEvents.makeEmpty(), this.type);
  }
}
