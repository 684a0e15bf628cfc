import type { Project } from '../../project/Project';
import { type JsonRecord, readString } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import { BaseEvent } from '../BaseEvent';
import type { EventsList } from '../EventsList';

/** Includes the events of another sheet. */
export class LinkEvent extends BaseEvent {
  readonly type = eventTypes.link;
  /** The name of external events or of a scene; empty when none is chosen. */
  target = '';

  override rewriteTexts(rewrite: (text: string) => string): void {
    this.target = rewrite(this.target);
  }
  getTarget(): string {
    return this.target;
  }
  setTarget(name: string): void {
    this.target = name;
  }
  /** The linked events: external events take precedence over a scene of the same name. */
  findEvents(project: Project): EventsList | undefined {
    return LinkEvent.findSheet(project, this.target);
  }
  static findSheet({ externalEvents, layouts }: Project, target: string): EventsList | undefined {
    const isTarget = ({ name }: { name: string }) => name === target;
    return (externalEvents.find(isTarget) ?? layouts.find(isTarget))?.events;
  }

  override save(): JsonRecord {
    return { ...super.save(), target: this.target };
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.target = readString(data, 'target');
  }
}
