/*
 * Declares the multiplayer instructions, the behavior of synchronized objects and a helper for
 * gameplay tests, each with the scripts that it needs. The instructions come in two groups: one
 * gets all the scripts, the other goes without the lobbies window, as does the behavior.
 * `createExtension` passes one extension object through these declarations and returns it.
 */
import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { behaviorSections } from './editor/behaviorInstructions';
import { icon, sections, sectionsWithoutWindow } from './editor/instructions';
import { makeObjectImplementation } from './editor/objectImplementation';

const folder = 'Extensions/Multiplayer';
const authentication = 'Extensions/PlayerAuthentication';
/**
 * It has a name because it is both listed and filtered out below, by comparing the whole path.
 */
const lobbiesWindow = `${folder}/multiplayercomponents`;
const includeFiles = [
  `${folder}/peer`,
  `${folder}/peerJsHelper`,
  `${authentication}/playerauthenticationcomponents`,
  `${authentication}/playerauthenticationtools`,
  lobbiesWindow,
  `${folder}/messageManager`,
  `${folder}/multiplayerVariablesManager`,
  `${folder}/multiplayertools`,
];
/**
 * Seven of the eight paths, in the same order. As it is derived, a script that is added to the
 * full list reaches both groups.
 */
const withoutWindow = includeFiles.filter((file) => file !== lobbiesWindow);

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Multiplayer',
    fullName: 'Multiplayer',
    description:
      'This allows players to join online lobbies and synchronize gameplay across devices without needing to manage servers or networking.\n\nUse the "Open game lobbies" action to let players join a game, and use conditions like "Lobby game has just started" to begin gameplay. Add the "Multiplayer object" behavior to game objects that should be synchronized, and assign or change their ownership using player numbers. Variables and game state (like scenes, scores, or timers) are automatically synced by the host, with options to change ownership or disable sync when needed. Common multiplayer logic —like handling joins/leaves, collisions, and host migration— is supported out-of-the-box for up to 8 players per game.',
    shortDescription:
      'Online multiplayer lobbies, object sync, variable sync, player ownership. Up to 8 players.',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Players',
    helpPath: '/all-features/multiplayer',
    groupIcon: icon,
  });
  // The text tells writers of gameplay tests what the script adds to `harness`, so it has to
  // change together with the signatures there.
  extension.addGameplayTestIncludeFile(
    `${folder}/multiplayer-gameplay-tests`,
    '- `harness.startLobbyGame(playerNumber = 1, playersCount = 2)`: plays as that player of a lobby game whose other players do nothing. Player 1 is the host.\n- `harness.receiveLobbyMessage(name, content, playerNumber)`: a custom message from another player.',
  );
  // An instruction belongs in the first group if it needs the window, else in the second: in the
  // wrong one it would lack the script, or bring it along for nothing.
  declareSections(extension, vn, translate, sections, { includeFiles });
  declareSections(extension, vn, translate, sectionsWithoutWindow, { includeFiles: withoutWindow });
  // The name is part of saved games: with that of the extension it makes the type
  // `Multiplayer::MultiplayerObjectBehavior`. The behavior brings the common scripts itself, as a
  // game may use it without any of the instructions above.
  declareBehavior(extension, vn, translate, {
    name: 'MultiplayerObjectBehavior',
    fullName: 'Multiplayer object',
    defaultName: 'MultiplayerObject',
    description: 'Allow the object to be synchronized with other players in the lobby.',
    icon,
    includeFiles: [...withoutWindow, `${folder}/multiplayerobjectruntimebehavior`],
    implementation: makeObjectImplementation(vn, translate),
    sections: behaviorSections,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
