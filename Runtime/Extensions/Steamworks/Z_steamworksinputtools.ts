import { ask, steamworks } from './steamworkstools';

/** Controllers are counted from 0. */
Object.assign(steamworks, {
  getControllerCount: ask('number', 'getControllerCount'),
  isDigitalActionPressed: ask('boolean', 'isDigitalActionPressed'),
  activateActionSet: ask('boolean', 'activateActionSet'),
  getAnalogActionVectorX: ask('number', 'getAnalogActionVectorX'),
  getAnalogActionVectorY: ask('number', 'getAnalogActionVectorY'),
});
