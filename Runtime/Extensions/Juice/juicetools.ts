/*
 * Offers the shake, hit stop and floating text functions to events under one name, and steps all
 * three before the events of each frame. They run on real time, so a time scale of 0 can't stall
 * them.
 */
import { evtTools, registerExtensionCallbacks } from '@runtime/engine';
import * as floatingTexts from './internal/floatingTexts';
import * as hitStop from './internal/hitStop';
import * as screenShake from './internal/screenShake';

evtTools['juice'] = { ...screenShake, ...hitStop, ...floatingTexts };

registerExtensionCallbacks('Juice', {
  onScenePreEvents(scene) {
    // These go on during a hit stop.
    const milliseconds = scene.getTimeManager().getRealElapsedTime();
    // Takes milliseconds, while the two steps below take seconds.
    hitStop.stepHitStop(scene, milliseconds);
    screenShake.stepShakes(scene, milliseconds / 1000);
    floatingTexts.stepFloatingTexts(scene, milliseconds / 1000);
  },
});
