import { Declaration } from './Declaration';

/** A kind of event, as the events sheet offers it. */
export class EventMetadata extends Declaration {
  group = '';

  getGroup(): string {
    return this.group;
  }
}
