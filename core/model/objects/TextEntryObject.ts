import { RecordConfiguration } from './RecordConfiguration';

/** An older object that lets players type a text. There is nothing to set up. */
export class TextEntryObject extends RecordConfiguration<readonly []> {
  constructor() {
    super([]);
  }
}
