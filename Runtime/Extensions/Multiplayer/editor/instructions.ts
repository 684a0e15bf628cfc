/*
 * Builds the editor tables that describe lobby, messaging and variable ownership features as plain
 * data. Small shared parameter objects and help fragments come first, then two exported arrays of
 * sections assemble them into entries. Each entry joins wording for the user to a runtime function
 * named by a string under `vnrt.multiplayer`, its message manager or its variables manager, so
 * renaming such a function means changing the string here too. The arrays are evaluated once, when
 * the module loads, and therefore the shared constants must stay above them.
 */
import { number, type Parameter, text, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

/**
 * Serves as both `icon` and `smallIcon` in each section of this module, and is exported so that
 * the behavior table shows the same picture. That table reads the value while its own module is
 * loading, so this module has to finish first. Importing the behavior table from here would create
 * a cycle in which `icon` could be read before it is initialized.
 */
export const icon = 'JsPlatform/Extensions/multiplayer.svg';
/**
 * Inserted with the shorthand `helpPath,`, so the constant's name is also the property key:
 * renaming it alone would stop the entries from type-checking or change their key. It is set entry
 * by entry and not on the section. Every action in both arrays carries it, but only three
 * conditions do, and the expressions and values go without, so a new action should include it to
 * match.
 */
const helpPath = '/all-features/multiplayer';

/**
 * Used where the label should explain that positions count from 1, so 2 means the second player in
 * the lobby. The username and ping expressions take it, and so does the `IsPlayerConnected`
 * condition. The key `player` matters as much as the label, since that condition's sentence
 * contains `{player}`. The same object is shared by reference among these entries, so it must not
 * be mutated for the sake of one of them.
 */
const player = { player: number('The position of the player in the lobby (1, 2, ...)') };
/**
 * Has the same key as the object above but a shorter label, for the conditions that test whether a
 * given player has left or joined. Their sentences, such as 'Player {player} has left', look the
 * parameter up by that key, so with the value 3 the text reads as player 3 having left. Changing
 * the key here requires changing both sentences.
 */
const numberOfPlayer = { player: number('Player number') };
/**
 * Gives all the custom message entries one shared way to identify a message. Here `name` is a
 * parameter key, unrelated to the `name` property that titles each entry. The sending and saving
 * actions spread it and add a second parameter, which leaves this object unchanged and keeps
 * `name` first in key order. The receiving condition and the two expressions use it as is. A
 * message sent under the name 'hit' is thus looked up by passing 'hit' again.
 */
const message = { name: text('Message name') };
/**
 * The explicit `Parameter` type keeps 'variable' checked as a literal; without the annotation
 * TypeScript would widen `type` to `string`, and the entries using it could be rejected. This form
 * carries no note about root variables, and it is used for message contents and for disabling
 * synchronization, where the user is not choosing an owner.
 */
const anyVariable: Parameter = { type: 'variable', label: 'Variable' };
/**
 * Copies the type and label from `anyVariable` and adds only the explanation, so a change to the
 * label above reaches this one too. Entries that read, set, take or remove ownership use it. For
 * example, for a structure `Player` with a child `Score`, ownership is chosen on `Player`, and
 * `Score` follows it. The `type` is still 'variable', so the rule reaches the user through the
 * description.
 */
const rootVariable: Parameter = {
  ...anyVariable,
  longDescription:
    'Only root variables can change ownership. Arrays and structures children are synchronized with their parent.',
};
/**
 * Appended to the help of the action that stores message data in a variable. The condition it
 * quotes is `HasMessageBeenReceived`, cited by the wording of its sentence without the `{name}`
 * placeholder, and not by its longer title. Keep the quotation in step with that sentence, or
 * users will search for a condition they cannot find.
 */
const onReceived =
  "Use with the condition 'Message has been received' to know when the message has been properly processed by the host.";

/**
 * Appended to the help of both sending actions, whether the content is text or a variable, so that
 * the two describe delivery identically. It matters for game logic: if player 1 sends a message,
 * events that depend on the condition run for the others, and player 1 has to apply the same
 * effect separately. The quoted wording must follow the condition's sentence, as above.
 */
const onSent =
  "The condition 'Message has been received' then tells the other players of it, but not the one who has sent it.";

/** What players do and see in lobbies. */
export const sections: Section[] = [
  {
    group: 'Lobbies',
    icon,
    smallIcon: icon,
    texts: {
      CurrentLobbyID: {
        name: 'Current lobby ID',
        help: 'Returns current lobby ID.',
        call: 'vnrt.multiplayer.getLobbyID',
        context: 'none',
      },
      QuickJoinFailureReason: {
        name: 'Quick join action failure reason',
        help: "Returns the reason why the Quick join action failed. It can either be 'FULL' if all lobbies were occupied, 'NOT_ENOUGH_PLAYERS' if the lobby's configuration requires more than 1 player to start the game and no other players were available. It can also take the value 'UNKNOWN'.",
        call: 'vnrt.multiplayer.getQuickJoinFailureReason',
        context: 'none',
      },
      PlayerUsername: {
        name: 'Player username in lobby',
        help: 'Get the username of the player in the lobby.',
        parameters: player,
        call: 'vnrt.multiplayer.getPlayerUsername',
        context: 'none',
      },
      CurrentPlayerUsername: {
        name: 'Current player username in lobby',
        help: 'Get the username of the current player in the lobby.',
        call: 'vnrt.multiplayer.getCurrentPlayerUsername',
        context: 'none',
      },
    },
    actions: {
      QuickJoinWithLobbyID: {
        name: 'Join a specific lobby by its ID',
        help: 'Join a specific lobby. The player will join the game instantly if this is possible.',
        sentence: 'Join a specific lobby by its ID {lobby}',
        parameters: {
          lobby: text('Lobby ID'),
          showsLoader: yesNo('Display loader while joining a lobby.', 'yes'),
          showsLobbies: yesNo('Display game lobbies if unable to join a specific one.', 'yes'),
        },
        call: 'vnrt.multiplayer.authenticateAndQuickJoinWithLobbyID',
        helpPath,
      },
      QuickJoinLobby: {
        name: 'Join the next available lobby',
        help: 'Join the next available lobby. The player will join the game instantly if this is possible.',
        sentence: 'Join the next available lobby',
        parameters: {
          showsLoader: yesNo('Display loader while searching for a lobby.', 'yes'),
          showsLobbies: yesNo('Display game lobbies if no lobby can be joined directly.', 'yes'),
        },
        call: 'vnrt.multiplayer.authenticateAndQuickJoinLobby',
        helpPath,
      },
      OpenGameLobbies: {
        name: 'Open Game Lobbies',
        help: 'Open the game lobbies window, where players can join lobbies or see the one they are in.',
        sentence: 'Open the game lobbies',
        call: 'vnrt.multiplayer.openLobbiesWindow',
        helpPath,
      },
      CloseGameLobbies: {
        name: 'Close Game Lobbies',
        help: 'Close the game lobbies window. Using this action is usually not required because the window is automatically closed when the game of a lobby starts or if the user cancels.',
        sentence: 'Close the game lobbies',
        call: 'vnrt.multiplayer.closeLobbiesWindow',
        helpPath,
      },
      ShowLobbiesWindowCloseAction: {
        name: 'Allow players to close the lobbies window',
        help: 'Allow players to close the lobbies window. Allowed by default.',
        sentence: 'Allow players to close the lobbies window: {isShown}',
        parameters: { isShown: yesNo('Show close button') },
        call: 'vnrt.multiplayer.showLobbiesCloseButton',
        helpPath,
      },
      EndLobbyGame: {
        name: 'End Lobby Game',
        help: 'End the lobby game. This will trigger the "Lobby game has just ended" condition.',
        sentence: 'End the lobby game',
        call: 'vnrt.multiplayer.endLobbyGame',
        context: 'none',
        helpPath,
      },
      LeaveGameLobby: {
        name: 'Leave Game Lobby',
        help: 'Leave the current game lobby. This will trigger the "Player has left" condition on the other players, and the "Lobby game has ended" condition on the player leaving.',
        sentence: 'Leave the game lobby',
        call: 'vnrt.multiplayer.leaveGameLobby',
        context: 'none',
        helpPath,
      },
    },
    conditions: {
      IsSearchingForLobbyToJoin: {
        name: 'Is searching for a lobby to join',
        help: 'Is searching for a lobby to join.',
        sentence: 'Is searching for a lobby to join',
        call: 'vnrt.multiplayer.isSearchingForLobbyToJoin',
        helpPath,
      },
      QuickJoinJustFailed: {
        name: 'Quick join failed to join a lobby',
        help: 'Quick join failed to join a lobby.',
        sentence: 'Quick join failed to join a lobby',
        call: 'vnrt.multiplayer.hasQuickJoinJustFailed',
        helpPath,
      },
      IsLobbiesWindowOpen: {
        name: 'Lobbies window is open',
        help: 'Check if the lobbies window is open.',
        sentence: 'Lobbies window is open',
        call: 'vnrt.multiplayer.isLobbiesWindowOpen',
      },
      HasLobbyGameJustStarted: {
        name: 'Lobby game has just started',
        help: 'Check if the lobby game has just started.',
        sentence: 'Lobby game has started',
        call: 'vnrt.multiplayer.hasLobbyGameJustStarted',
        context: 'none',
      },
      IsLobbyGameRunning: {
        name: 'Lobby game is running',
        help: 'Check if the lobby game is running.',
        sentence: 'Lobby game is running',
        call: 'vnrt.multiplayer.isLobbyGameRunning',
        context: 'none',
      },
      HasLobbyGameJustEnded: {
        name: 'Lobby game has just ended',
        help: 'Check if the lobby game has just ended.',
        sentence: 'Lobby game has ended',
        call: 'vnrt.multiplayer.hasLobbyGameJustEnded',
        context: 'none',
      },
      IsPlayerHost: {
        name: 'Player is host',
        help: 'Check if the player is the host. (Player 1 is the host)',
        sentence: 'Player is host',
        call: 'vnrt.multiplayer.isCurrentPlayerHost',
        context: 'none',
      },
      HasAnyPlayerLeft: {
        name: 'Any player has left',
        help: 'Check if any player has left the lobby game.',
        sentence: 'Any player has left',
        call: 'vnrt.multiplayerMessageManager.hasAnyPlayerJustLeft',
        context: 'none',
      },
      HasPlayerLeft: {
        name: 'Player has left',
        help: 'Check if the player has left the lobby game.',
        sentence: 'Player {player} has left',
        parameters: numberOfPlayer,
        call: 'vnrt.multiplayerMessageManager.hasPlayerJustLeft',
        context: 'none',
      },
      HasAnyPlayerJoined: {
        name: 'Any player has joined',
        help: 'Check if any player has joined the lobby.',
        sentence: 'Any player has joined',
        call: 'vnrt.multiplayerMessageManager.hasAnyPlayerJustJoined',
        context: 'none',
      },
      HasPlayerJoined: {
        name: 'Player has joined',
        help: 'Check if the player has joined the lobby.',
        sentence: 'Player {player} has joined',
        parameters: numberOfPlayer,
        call: 'vnrt.multiplayerMessageManager.hasPlayerJustJoined',
        context: 'none',
      },
      IsMigratingHost: {
        name: 'Host is migrating',
        help: 'Check if the host is migrating, in order to adapt the game state (like pausing the game).',
        sentence: 'Host is migrating',
        call: 'vnrt.multiplayer.isMigratingHost',
        context: 'none',
      },
    },
    numbers: {
      LastLeftPlayerNumber: {
        name: 'Player number that just left',
        help: 'Returns the player number of the player that has just left the lobby.',
        call: 'vnrt.multiplayerMessageManager.getLatestPlayerWhoJustLeft',
        context: 'none',
      },
      LastJoinedPlayerNumber: {
        name: 'Player number that just joined',
        help: 'Returns the player number of the player that has just joined the lobby.',
        call: 'vnrt.multiplayerMessageManager.getLatestPlayerWhoJustJoined',
        context: 'none',
      },
      PlayerPing: {
        name: 'Player ping in lobby',
        help: 'Get the ping of the player in the lobby.',
        parameters: player,
        call: 'vnrt.multiplayerMessageManager.getPlayerPing',
        context: 'none',
      },
      CurrentPlayerPing: {
        name: 'Current player ping in lobby',
        help: 'Get the ping of the current player in the lobby.',
        call: 'vnrt.multiplayerMessageManager.getCurrentPlayerPing',
        context: 'none',
      },
    },
    values: {
      PlayersInLobbyCount: {
        name: 'Number of players in lobby',
        subject: 'the number of players in the lobby',
        get: 'vnrt.multiplayer.getPlayersInLobbyCount',
        context: 'none',
      },
      CurrentPlayerNumber: {
        name: 'Current player number in lobby',
        subject: 'the current player number in the lobby (1, 2, ...)',
        sentence: 'the current player number in the lobby',
        get: 'vnrt.multiplayer.getCurrentPlayerNumber',
        context: 'none',
      },
    },
  },
  {
    group: 'Advanced',
    icon,
    smallIcon: icon,
    context: 'none',
    actions: {
      SendMessage: {
        name: 'Send custom message to other players',
        help: `Send a custom message to other players in the lobby, with an automatic retry system if it hasn't been received. ${onSent}`,
        sentence: 'Send message {name} to other players with content {content}',
        parameters: { ...message, content: text('Message content') },
        call: 'vnrt.multiplayerMessageManager.sendCustomMessage',
        helpPath,
      },
      SendVariableMessage: {
        name: 'Send custom message to other players with a variable',
        help: `Send a custom message to other players in the lobby containing a variable, with an automatic retry system if it hasn't been received. ${onSent}`,
        sentence: 'Send message {name} to other players with variable {variable}',
        parameters: { ...message, variable: anyVariable },
        call: 'vnrt.multiplayerMessageManager.sendVariableCustomMessage',
        helpPath,
      },
      GetMessageVariable: {
        name: 'Get message variable',
        help: `Store the data of the specified message in a variable. ${onReceived}`,
        sentence: 'Save message {name} data in {variable}',
        parameters: { ...message, variable: anyVariable },
        call: 'vnrt.multiplayerMessageManager.getVariableCustomMessageData',
        helpPath,
      },
    },
    conditions: {
      HasMessageBeenReceived: {
        name: 'Custom message has been received from another player',
        help: 'Check if a custom message has been received from another player. Will be true only for one frame.',
        sentence: 'Message {name} has been received',
        parameters: message,
        call: 'vnrt.multiplayerMessageManager.hasCustomMessageBeenReceived',
      },
    },
    texts: {
      MessageData: {
        name: 'Message data',
        help: 'Returns the data received when the specified message was received from another player.',
        parameters: message,
        call: 'vnrt.multiplayerMessageManager.getCustomMessageData',
      },
    },
    numbers: {
      MessageSender: {
        name: 'Message sender',
        help: 'Returns the player number of the sender of the specified message.',
        parameters: message,
        call: 'vnrt.multiplayerMessageManager.getCustomMessageSender',
      },
    },
  },
];

/**
 * Kept apart from `sections` although two group names, 'Lobbies' and 'Advanced', appear in both
 * arrays; the entry keys do not overlap. Here `context` is set on the first two sections as a
 * whole, while the variable section sets none. The synchronization rate states its range of 1 to
 * 60 only in the `subject` text, as the `value` is declared simply as a number; at the default of
 * 30, updates are about 33 ms apart. Ending the lobby when the host leaves is reported through the
 * `HasLobbyGameJustEnded` condition of the other array.
 */
export const sectionsWithoutWindow: Section[] = [
  {
    group: 'Lobbies',
    icon,
    smallIcon: icon,
    context: 'none',
    conditions: {
      IsPlayerConnected: {
        name: 'Player is connected',
        help: 'Check if the specified player is connected to the lobby.',
        sentence: 'Player {player} is connected',
        parameters: player,
        call: 'vnrt.multiplayer.isPlayerConnected',
        helpPath,
      },
    },
  },
  {
    group: 'Advanced',
    icon,
    smallIcon: icon,
    context: 'none',
    values: {
      ObjectsSynchronizationRate: {
        name: 'Objects synchronization rate',
        subject: 'objects synchronization rate (between 1 and 60, default is 30 times per second)',
        sentence: 'objects synchronization rate',
        value: { type: 'number', label: 'Sync rate' },
        get: 'vnrt.multiplayer.getObjectsSynchronizationRate',
        set: 'vnrt.multiplayer.setObjectsSynchronizationRate',
      },
    },
    actions: {
      EndLobbyWhenHostLeaves: {
        name: 'Configure lobby game to end when host leaves',
        help: 'Configure the lobby game to end when the host leaves. This will trigger the "Lobby game has just ended" condition. (Default behavior is to migrate the host)',
        sentence: 'Configure lobby game to end when host leaves',
        parameters: { ends: yesNo('End lobby game when host leaves') },
        call: 'vnrt.multiplayer.endLobbyWhenHostLeaves',
        helpPath,
      },
    },
  },
  {
    group: 'Variables',
    icon,
    smallIcon: icon,
    values: {
      PlayerVariableOwnership: {
        name: 'Player variable ownership',
        subject: 'the player owning the variable',
        sentence: 'the player owning the variable {variable}',
        parameters: { variable: rootVariable },
        value: { type: 'number', label: 'Player number' },
        get: 'vnrt.multiplayerVariablesManager.getPlayerVariableOwnership',
        set: 'vnrt.multiplayerVariablesManager.setPlayerVariableOwnership',
      },
    },
    actions: {
      TakeVariableOwnership: {
        name: 'Take ownership of variable',
        help: 'Take the ownership of the variable. It will then be synchronized to other players, with the current player as the owner.',
        sentence: 'Take ownership of {variable}',
        parameters: { variable: rootVariable },
        call: 'vnrt.multiplayerVariablesManager.takeVariableOwnership',
        helpPath,
      },
      RemoveVariableOwnership: {
        name: 'Remove ownership of variable',
        help: 'Remove the ownership of the variable. It will still be synchronized to other players, but the host owns it.',
        sentence: 'Remove ownership of {variable}',
        parameters: { variable: rootVariable },
        call: 'vnrt.multiplayerVariablesManager.removeVariableOwnership',
        helpPath,
      },
      DisableVariableSynchronization: {
        name: 'Disable variable synchronization',
        help: 'Disable synchronization of the variable over the network. It will not be sent to other players anymore.',
        sentence: 'Disable synchronization of {variable}',
        parameters: { variable: anyVariable },
        call: 'vnrt.multiplayerVariablesManager.disableVariableSynchronization',
        helpPath,
      },
    },
  },
];
