import { ConfiguredBehavior, registerBehavior } from '@runtime/engine';
import { saveConfigurationProperties } from './internal/properties';

/** Only holds its properties, which saving and loading read. */
registerBehavior('SaveState::SaveConfiguration', ConfiguredBehavior(saveConfigurationProperties));
