/*
 * Adds conditions and actions to the base event, together with their place in the saved data.
 * Sub-events live in the base class but are saved and loaded here, so a subclass that overrides
 * save or load has to call super to keep all three.
 */
import type { JsonRecord } from '../../serialization/json';
import { BaseEvent } from '../BaseEvent';
import { InstructionsList } from '../InstructionsList';

/** The base class of events with conditions and actions. */
export abstract class ActingEvent extends BaseEvent {
  override readonly conditions = new InstructionsList();
  override readonly actions = new InstructionsList();

  getConditions(): InstructionsList {
    return this.conditions;
  }
  getActions(): InstructionsList {
    return this.actions;
  }
  override canHaveSubEvents(): boolean {
    return true;
  }
  override canHaveVariables(): boolean {
    return true;
  }

  override save(): JsonRecord {
    const data = super.save();
    data['conditions'] = this.conditions.save();
    data['actions'] = this.actions.save();
    // An event without sub-events gets no 'events' member, whereas empty conditions and actions
    // are still written.
    if (this.subEvents.events.length > 0) data['events'] = this.subEvents.save();
    return data;
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.conditions.loadMember(data, 'conditions');
    this.actions.loadMember(data, 'actions');
    this.subEvents.loadMember(data, 'events');
  }
}
