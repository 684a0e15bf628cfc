/*
 * Connects the names that scenes use for the Juice behaviors to the classes that run them.
 * Importing it is enough, as the registration happens on load.
 */
import { registerBehavior } from '@runtime/engine';
import { FlashBehavior } from './internal/FlashBehavior';
import { CameraZoneBehavior, SmoothCameraBehavior } from './internal/SmoothCameraBehavior';
import { SquashStretchBehavior } from './internal/SquashStretchBehavior';
import { TrailBehavior } from './internal/TrailBehavior';

// The part after the colons has to match the name that the extension declares, or scenes won't
// find the class.
registerBehavior('Juice::Flash', FlashBehavior);
registerBehavior('Juice::SquashStretch', SquashStretchBehavior);
registerBehavior('Juice::Trail', TrailBehavior);
registerBehavior('Juice::SmoothCamera', SmoothCameraBehavior);
registerBehavior('Juice::CameraZone', CameraZoneBehavior);
