/*
 * Declares the editor table for multiplayer ownership and synchronization of a single object. Each
 * entry pairs the text shown to the user with the bare name of a function in `call`, `get` or
 * `set`, while the tables in `instructions.ts` use dotted `vnrt.` paths. Nothing runs here beyond
 * building the array, which borrows its icon from that other table.
 */
import { yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { icon } from './instructions';

/**
 * Placeholders in a `sentence` are filled by key: `{synchronized}` and `{isEnabled}` match the two
 * `parameters` of `EnableBehaviorSynchronization`, so rename both sides together. `{object}` has
 * no entry under `parameters`, because the object is implied by the behavior. Ownership has a
 * `get` and a `set`, so one entry covers both reading and changing the player number.
 */
export const behaviorSections: Section[] = [
  {
    group: 'Multiplayer',
    icon,
    smallIcon: icon,
    values: {
      PlayerObjectOwnership: {
        name: 'Player object ownership',
        subject: 'the player owning the object',
        sentence: 'the player owning the instance',
        value: { type: 'number', label: 'Player number' },
        get: 'getPlayerObjectOwnership',
        set: 'setPlayerObjectOwnership',
        isAdvanced: true,
      },
    },
    conditions: {
      IsObjectOwnedByCurrentPlayer: {
        name: 'Is object owned by current player',
        help: 'Check if the object is owned by the current player, as a player or the host.',
        sentence: 'Object {object} is owned by current player',
        call: 'isObjectOwnedByCurrentPlayer',
        isAdvanced: true,
      },
    },
    actions: {
      TakeObjectOwnership: {
        name: 'Take ownership of object',
        help: 'Take the ownership of the object. It will then be synchronized to other players, with the current player as the owner.',
        sentence: 'Take ownership of {object}',
        call: 'takeObjectOwnership',
        isAdvanced: true,
      },
      RemoveObjectOwnership: {
        name: 'Remove object ownership',
        help: 'Remove the ownership of the object from the player. It will still be synchronized to other players, but the host owns it.',
        sentence: 'Remove ownership of {object}',
        call: 'removeObjectOwnership',
        isAdvanced: true,
      },
      EnableBehaviorSynchronization: {
        name: 'Enable (or disable) the synchronization of a behavior',
        help: "Enable or disable the synchronization of a behavior over the network. If disabled, the behavior's current state will not be sent to other players anymore.",
        sentence: 'Enable synchronization of {synchronized} for {object}: {isEnabled}',
        parameters: {
          synchronized: { type: 'behavior', label: 'Object behavior' },
          isEnabled: yesNo('Enable synchronization'),
        },
        call: 'enableBehaviorSynchronization',
        isAdvanced: true,
      },
    },
  },
];
