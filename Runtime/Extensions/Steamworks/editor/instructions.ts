import { choice, expression, type Parameter, type Parameters, text } from '@core/tables/parameters';
import type { Entry, Section } from '@core/tables/sections';

export const icon = 'JsPlatform/Extensions/steam.svg';
const documentation = 'https://partner.steamgames.com/doc/api';

/** A name that Steam knows, from the game's settings on its partner website. */
const steamName = (label: string, kind: string): Parameter => ({
  type: 'identifier',
  label,
  extraInfo: `Steam${kind}`,
});
const lobbyAttribute: Parameter = {
  type: 'identifier',
  label: 'The attribute to read',
  extraInfo: 'sceneSteamLobbyAttribute',
};
const resultIn = (label: string, longDescription: string, isOptional = false): Parameter => ({
  type: 'scenevar',
  label,
  longDescription,
  isOptional,
});

const achievement = { achievement: steamName('Achievement ID', 'Achievement') };
const application = { application: steamName('The Steam App ID of the application', 'AppID') };
const lobby = { lobby: text('The ID of the lobby') };
const resultVariable = 'Variable where to store the result';
const lobbyResult = 'The variable will be set to the ID of the lobby if successful, otherwise to "failure".';

const entry = (name: string, help: string, call: string, parameters?: Parameters): Entry => ({
  name,
  help,
  parameters,
  call: `vnrt.steamworks.${call}`,
});

/** What Steam knows doesn't depend on the scene. */
const section = (group: string, content: Partial<Section>): Section => ({
  group,
  icon,
  smallIcon: icon,
  context: 'none',
  ...content,
});

export const sections: Section[] = [
  section('Achievements', {
    actions: {
      ClaimAchievement: {
        ...entry(
          'Claim achievement',
          "Marks a Steam achievement as obtained. Steam will pop-up a notification with the achievement's data defined on the Steamworks partner website.",
          'claimAchievement',
          achievement,
        ),
        sentence: 'Claim steam achievement {achievement}',
      },
      UnclaimAchievement: {
        ...entry(
          'Unclaim achievement',
          "Removes a player's Steam achievement.",
          'unclaimAchievement',
          achievement,
        ),
        sentence: 'Unclaim Steam achievement {achievement}',
      },
    },
    conditions: {
      HasAchievement: {
        ...entry(
          'Has achievement',
          "Checks if a player owns one of this game's Steam achievement.",
          'hasAchievement',
          achievement,
        ),
        sentence: 'Player has previously claimed the Steam achievement {achievement}',
      },
    },
  }),
  section('Player', {
    texts: {
      SteamID: entry(
        'Steam ID',
        'The player\'s unique Steam ID number. Note that it is too big a number to load correctly as a traditional number ("floating point number"), and must be used as a string.',
        'getSteamId',
      ),
      Name: entry('Name', "The player's registered name on Steam.", 'getName'),
      CountryCode: entry(
        'Country code',
        "The player's country represented as its two-letter code.",
        'getCountry',
      ),
    },
    numbers: { Level: entry('Steam Level', "Obtains the player's Steam level", 'getLevel') },
    conditions: {
      IsPlayerVACBanned: {
        ...entry(
          'Player has a VAC ban',
          'Checks if the current user has a VAC ban on their account.',
          'isVacBanned',
        ),
        sentence: 'Player has a VAC ban',
      },
      IsPlayerLowViolence: {
        ...entry(
          'Player cannot be exposed to violence',
          'Checks if the current user may only be exposed to low violence, due to e.g. their age and content restrictions in their country.',
          'isLowViolence',
        ),
        sentence: 'Player cannot be exposed to violence',
      },
    },
  }),
  section('Rich presence', {
    actions: {
      SetRichPresence: {
        ...entry(
          'Steam rich presence',
          "Changes an attribute of Steam's rich presence. Allows other player to see exactly what the player's currently doing in the game.",
          'setRichPresence',
          {
            attribute: {
              ...choice('The attribute to change', [
                'status',
                'connect',
                'steam_display',
                'steam_player_group',
                'steam_player_group_size',
              ]),
              longDescription: `[Click here](${documentation}/ISteamFriends#SetRichPresence) to find out more about the different default rich-presence attributes.`,
            },
            value: text('The new value for that attribute'),
          },
        ),
        sentence: 'Set steam rich presence attribute {attribute} to {value}',
      },
    },
  }),
  section('Utilities', {
    conditions: {
      IsSteamworksLoaded: {
        ...entry(
          'Is Steamworks Loaded',
          'Checks whether the Steamworks SDK could be properly loaded. If steam is not installed, the game is not running on PC, or for any other reason Steamworks features will not be able to function, this function will trigger allowing you to disable functionality that relies on Steamworks.',
          'isSteamworksProperlyLoaded',
        ),
        sentence: 'Steamworks is properly loaded',
      },
      IsOnSteamDeck: {
        ...entry(
          'Is on Steam Deck',
          'Checks whether the game is currently running on a Steam Deck or not.',
          'isOnSteamDeck',
        ),
        sentence: 'Game is running on a Steam Deck',
      },
    },
    numbers: {
      AppID: entry(
        'Steam AppID',
        "Obtains the game's Steam app ID, as declared in the games properties.",
        'getAppID',
      ),
      ServerTime: entry(
        'Current time (from the Steam servers)',
        'Obtains the real current time from the Steam servers, which cannot be faked by changing the system time.',
        'getServerRealTime',
      ),
    },
  }),
  section('Matchmaking', {
    actions: {
      CreateLobby: {
        ...entry(
          'Create a lobby',
          'Creates a new steam lobby owned by the player, for other players to join.',
          'createLobby',
          {
            visibility: {
              ...choice('Visibility', ['Private', 'FriendsOnly', 'Public', 'Invisible']),
              longDescription: `[Click here](${documentation}/ISteamMatchmaking#ELobbyType) to learn more about the different lobby visibilities.`,
            },
            players: expression('Maximal player count'),
            result: resultIn('Store results in', lobbyResult, true),
          },
        ),
        sentence:
          'Create a lobby visible to {visibility} with max. {players} players (store results in {result})',
        waits: 'always',
      },
      GetLobbies: {
        ...entry(
          'Get a list of lobbies',
          'Fills an array variable with a list of lobbies for the player to join.',
          'getLobbiesList',
          {
            lobbies: resultIn(
              'Array to fill with lobbies',
              'The variable will be set to an array of the IDs of the lobbies if they could be successfully obtained. If they could not be obtained, it is set to the string "failure".',
            ),
          },
        ),
        sentence: 'Fill {lobbies} with a list of lobbies',
        waits: 'always',
      },
      JoinLobby: {
        ...entry('Join a lobby (by ID)', 'Join a Steam lobby, using its lobby ID.', 'joinLobby', {
          lobby: text('Lobby ID'),
          result: resultIn('Store results in', lobbyResult, true),
        }),
        sentence: 'Join lobby {lobby} (store result in {result})',
        waits: 'always',
      },
      GetLobbyMembers: {
        ...entry(
          "Get a lobby's members",
          'Gets the Steam ID of all players in a lobby.',
          'getLobbyMembersList',
          {
            lobby: text('The lobby ID'),
            players: { type: 'scenevar', label: 'Variable where to store the player list' },
          },
        ),
        sentence: 'Store the array of all players of lobby {lobby} in {players}',
      },
    },
    texts: {
      LobbyAttribute: entry(
        'Attribute of a lobby',
        "Obtains the value of one of a lobby's attributes.",
        'getLobbyAttribute',
        { ...lobby, attribute: lobbyAttribute },
      ),
      LobbyOwner: entry(
        'Owner of a lobby',
        'Obtains the Steam ID of the user that owns a lobby.',
        'getLobbyOwner',
        lobby,
      ),
    },
    numbers: {
      LobbyMemberCount: entry(
        'Member count of a lobby',
        "Obtains a lobby's member count.",
        'getLobbyMemberCount',
        lobby,
      ),
      LobbyMemberLimit: entry(
        'Member limit of a lobby',
        "Obtains a lobby's maximum member limit.",
        'getLobbyMemberLimit',
        lobby,
      ),
    },
  }),
  section('Matchmaking ❯ Current lobby', {
    actions: {
      LeaveLobby: {
        ...entry(
          'Leave current lobby',
          'Marks the player as having left the current lobby.',
          'leaveCurrentLobby',
        ),
        sentence: 'Leave the current lobby',
      },
      OpenInviteDialogue: {
        ...entry(
          'Open invite dialogue',
          'Opens the steam invitation dialogue to let the player invite their Steam friends to the current lobby. Only works if the player is currently in a lobby.',
          'openDialogForInvitingUsersToTheCurrentLobby',
        ),
        sentence: 'Open lobby invitation dialogue',
      },
      SetCurrentLobbyAttribute: {
        ...entry(
          'Set a lobby attribute',
          'Sets an attribute of the current lobby. Attributes are readable to anyone that can see the lobby. They can contain public information about the lobby like a description, or for example a P2P ID for knowing where to connect to join this lobby.',
          'setCurrentLobbyAttribute',
          {
            attribute: steamName('The attribute to set', 'LobbyAttribute'),
            value: text('Value to set the attribute to'),
            result: resultIn(
              resultVariable,
              'The variable will be set to true if the attribute was successfully set and to false if it could not be set.',
              true,
            ),
          },
        ),
        sentence: 'Set current lobby attribute {attribute} to {value} (store result in {result})',
      },
      SetCurrentLobbyJoinability: {
        ...entry(
          'Set the lobby joinability',
          'Sets whether other users can join the current lobby or not.',
          'setCurrentLobbyJoinability',
          {
            isJoinable: { type: 'yesorno', label: 'Should the lobby be joinable?' },
            result: resultIn(
              resultVariable,
              'The variable will be set to true if the joinability was successfully set and to false if it could not be changed.',
              true,
            ),
          },
        ),
        sentence: 'Make current lobby joinable: {isJoinable} (store result in {result})',
      },
      GetCurrentLobbyMembers: {
        ...entry(
          "Get the lobby's members",
          'Gets the Steam ID of all players in the current lobby.',
          'getCurrentLobbyMembersList',
          { players: { type: 'scenevar', label: 'Variable where to store the player list' } },
        ),
        sentence: 'Store the array of all players in {players}',
      },
    },
    texts: {
      CurrentLobbyID: entry(
        "Current lobby's ID",
        'The ID of the current lobby, useful for letting other players join it.',
        'getCurrentLobbyId',
      ),
      CurrentLobbyAttribute: entry(
        'Attribute of the lobby',
        "Obtains the value of one of the current lobby's attributes.",
        'getCurrentLobbyAttribute',
        { attribute: lobbyAttribute },
      ),
      CurrentLobbyOwner: entry(
        'Owner of the lobby',
        'Obtains the Steam ID of the user that owns the current lobby.',
        'getCurrentLobbyOwner',
      ),
    },
    numbers: {
      CurrentLobbyMemberCount: entry(
        'Member count of the lobby',
        "Obtains the current lobby's member count.",
        'getCurrentLobbyMemberCount',
      ),
      CurrentLobbyMemberLimit: entry(
        'Member limit of the lobby',
        "Obtains the current lobby's maximum member limit.",
        'getCurrentLobbyMemberLimit',
      ),
    },
  }),
  section('Steam Apps', {
    conditions: {
      HasPlayerInstalledApp: {
        ...entry(
          'Player installed an application',
          'Checks if the current user has a Steam application currently installed.',
          'isAppInstalled',
          application,
        ),
        sentence: 'App {application} installed from Steam',
      },
    },
    texts: {
      InstalledApplicationPath: entry(
        'Get installed app path',
        'Gets the path to an installed Steam application.',
        'getAppInstallDirectory',
        application,
      ),
    },
  }),
  section('Game properties', {
    texts: {
      GameLanguage: entry(
        'Game language',
        'Gets the language the user set in the Steam game properties.',
        'currentGameLanguage',
      ),
      BetaName: entry(
        'Current beta name',
        'Gets the name of the beta the player enrolled to in the Steam game properties.',
        'currentBetaName',
      ),
    },
    numbers: {
      AppBuildID: entry('Current app build ID', 'Gets the ID of the current app build.', 'getBuildId'),
    },
  }),
  section('Cloud Save', {
    conditions: {
      IsSteamCloudEnabled: {
        ...entry(
          'Is Steam Cloud enabled?',
          'Checks whether steam cloud has been enabled or not for this application.',
          'isCloudEnabled',
        ),
        sentence: 'Steam Cloud is enabled',
      },
      IsCloudFileExisting: {
        ...entry('File exists', 'Checks if a file exists on Steam Cloud.', 'fileExists', {
          file: steamName('File name', 'FileName'),
        }),
        sentence: 'File {file} exists on Steam Cloud',
      },
    },
    actions: {
      WriteCloudFile: {
        ...entry('Write a file', 'Writes a file onto the Steam Cloud.', 'writeFile', {
          file: steamName('Name of file to write', 'FileName'),
          contents: text('File contents'),
          result: resultIn(
            resultVariable,
            'The variable will be set to true if the file was successfully written and to false if it could not be.',
            true,
          ),
        }),
        sentence: 'Write {contents} into the file {file} on Steam Cloud (store result in {result})',
      },
      DeleteCloudFile: {
        ...entry('Delete a file', 'Deletes a file from the Steam Cloud.', 'deleteFile', {
          file: steamName('Name of file to delete', 'FileName'),
          result: resultIn(
            resultVariable,
            'The variable will be set to true if the file was successfully deleted and to false if it could not be.',
            true,
          ),
        }),
        sentence: 'Delete file {file} from Steam Cloud (store result in {result})',
      },
    },
  }),
];

const controllerAnd = (kind: string): Parameters => ({
  controller: expression('Controller number'),
  action: steamName('ActionName', kind),
});

export const inputSections: Section[] = [
  section('Input', {
    conditions: {
      IsDigitalActionPressed: {
        ...entry(
          'Digital action activated',
          'Triggers when a digital action (a button that is either pressed or not) of a Steam Input controller has been triggered.',
          'isDigitalActionPressed',
          controllerAnd('InputAction'),
        ),
        sentence: 'Digital action {action} of controller {controller} has been activated',
      },
    },
    actions: {
      ActivateActionSet: {
        ...entry(
          'Activate an action set',
          'Activates a Steam Input action set of a Steam Input controller.',
          'activateActionSet',
          controllerAnd('InputActionSet'),
        ),
        sentence: 'Activate action set {action} of controller {controller}',
      },
    },
    numbers: {
      ControllerCount: entry(
        'Controller count',
        'The amount of connected Steam Input controllers.',
        'getControllerCount',
      ),
      ActionVectorX: entry(
        'Analog X-Action vector',
        'The action vector of a Steam Input analog joystick on the X-axis, from 1 (all right) to -1 (all left).',
        'getAnalogActionVectorX',
        controllerAnd('InputAction'),
      ),
      ActionVectorY: entry(
        'Analog Y-Action vector',
        'The action vector of a Steam Input analog joystick on the Y-axis, from 1 (all up) to -1 (all down).',
        'getAnalogActionVectorY',
        controllerAnd('InputAction'),
      ),
    },
  }),
];
