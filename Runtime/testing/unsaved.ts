import type { BehaviorData } from '@core/tables/savedFormat';
import '../Extensions/SaveState/SaveConfigurationRuntimeBehavior';

/** Keeps an object out of saved games: a load leaves it alone. */
export const unsaved: BehaviorData = {
  name: 'Save',
  type: 'SaveState::SaveConfiguration',
  content: { defaultProfilePersistence: 'DoNotSave' },
};
