/*
 * Holds plain data about one behavior: the type name by which it is found, and the rows of its
 * editable properties.
 */
import type { PropertyRow } from '@core/tables/propertyTable';
import { parseInteger } from '@core/tables/propertyValues';

export const behaviorType = 'Multiplayer::MultiplayerObjectBehavior';

export const objectProperties = [
  {
    name: 'playerNumber',
    type: 'choice',
    // The host.
    value: 0,
    label: 'Player owning the object',
    description:
      'Who is synchronizing the object to the players. If this is an object controlled by a player, then assign the player number. Otherwise just leave "Host" and the host of the game will synchronize the object to the players. (Note: you can change the ownership of the object during the game with corresponding actions).',
    extraInfo: ['Host', '1', '2', '3', '4', '5', '6', '7', '8'],
    // 0 means the host, as in the default value, so 'Host' gives 0 and the other choices go
    // through parseInteger: '3' gives 3. A new choice that isn't a number needs its own case here.
    parse: (text: string) => (text === 'Host' ? 0 : parseInteger(text)),
  },
  {
    name: 'actionOnPlayerDisconnect',
    type: 'choice',
    value: 'DestroyObject',
    label: 'Action when player disconnects',
    extraInfo: ['DestroyObject', 'GiveOwnershipToHost', 'DoNothing'],
    advanced: true,
  },
] as const satisfies PropertyRow[];
