import { RecordConfiguration } from './RecordConfiguration';

/** An older object that shows advertisements. There is nothing to set up. */
export class AdMobObject extends RecordConfiguration<readonly []> {
  constructor() {
    super([]);
  }
}
