/** Steam, for games with its extension. Ids are longer than the numbers of a game can be, so they travel as texts. */
const { ipcMain } = require('electron');

let library = null;
let steam = null;
try {
  library = require('steamworks.js');
  // Steam draws its dialogs over the game. This has to be said before the program is ready.
  library.electronEnableSteamOverlay();
} catch (error) {
  console.error('Steam is not available on this computer.', error);
}

const idOf = ({ steamId64 }) => String(steamId64);

/** Those that were found, created or joined: Steam tells nothing about others. */
const lobbies = new Map();
let currentLobby = null;
function keep(lobby) {
  lobbies.set(String(lobby.id), lobby);
  return String(lobby.id);
}
function enter(lobby) {
  leave();
  currentLobby = lobby;
  return keep(lobby);
}
function leave() {
  currentLobby?.leave();
  currentLobby = null;
}

let hasInput = false;
function getControllers() {
  if (!hasInput) steam.input.init();
  hasInput = true;
  return steam.input.getControllers();
}
const getVector = (controller, action) =>
  getControllers()[controller].getAnalogActionVector(steam.input.getAnalogAction(action));

const visibilities = ['Private', 'FriendsOnly', 'Public', 'Invisible'];

const functions = {
  start(appId) {
    steam ??= library.init(appId);
    return true;
  },

  claimAchievement: (id) => steam.achievement.activate(id),
  unclaimAchievement: (id) => steam.achievement.clear(id),
  hasAchievement: (id) => steam.achievement.isActivated(id),

  getSteamId: () => idOf(steam.localplayer.getSteamId()),
  getName: () => steam.localplayer.getName(),
  getCountry: () => steam.localplayer.getIpCountry(),
  getLevel: () => steam.localplayer.getLevel(),
  isVacBanned: () => steam.apps.isVacBanned(),
  isLowViolence: () => steam.apps.isLowViolence(),
  setRichPresence: (attribute, value) => steam.localplayer.setRichPresence(attribute, value),
  getServerRealTime: () => steam.utils.getServerRealTime(),
  isOnSteamDeck: () => steam.utils.isSteamRunningOnSteamDeck(),

  createLobby: async (visibility, players) =>
    enter(await steam.matchmaking.createLobby(Math.max(0, visibilities.indexOf(visibility)), players)),
  getLobbiesList: async () => (await steam.matchmaking.getLobbies()).map(keep),
  joinLobby: async (id) => enter(await steam.matchmaking.joinLobby(BigInt(id))),
  getLobbyMembersList: (id) => lobbies.get(id)?.getMembers().map(idOf),
  getLobbyAttribute: (id, attribute) => lobbies.get(id)?.getData(attribute),
  getLobbyMemberCount: (id) => Number(lobbies.get(id)?.getMemberCount() ?? 0),
  getLobbyMemberLimit: (id) => Number(lobbies.get(id)?.getMemberLimit() ?? 0),
  getLobbyOwner: (id) => lobbies.has(id) && idOf(lobbies.get(id).getOwner()),
  leaveCurrentLobby: leave,
  openInviteDialog: () => currentLobby?.openInviteDialog(),
  setCurrentLobbyAttribute: (attribute, value) => currentLobby?.setData(attribute, value),
  setCurrentLobbyJoinability: (isJoinable) => currentLobby?.setJoinable(isJoinable),
  getCurrentLobbyId: () => currentLobby && String(currentLobby.id),

  isAppInstalled: (id) => steam.apps.isAppInstalled(Number(id)),
  getAppInstallDirectory: (id) => steam.apps.appInstallDir(Number(id)),
  currentGameLanguage: () => steam.apps.currentGameLanguage(),
  currentBetaName: () => steam.apps.currentBetaName(),
  getBuildId: () => steam.apps.appBuildId(),

  isCloudEnabled: () => steam.cloud.isEnabledForAccount() && steam.cloud.isEnabledForApp(),
  fileExists: (name) => steam.cloud.fileExists(name),
  writeFile: (name, content) => steam.cloud.writeFile(name, content),
  deleteFile: (name) => steam.cloud.deleteFile(name),

  getControllerCount: () => getControllers().length,
  isDigitalActionPressed: (controller, action) =>
    getControllers()[controller].isDigitalActionPressed(steam.input.getDigitalAction(action)),
  activateActionSet: (controller, set) =>
    getControllers()[controller].activateActionSet(steam.input.getActionSet(set)),
  getAnalogActionVectorX: (controller, action) => getVector(controller, action).x,
  getAnalogActionVectorY: (controller, action) => getVector(controller, action).y,
};

/** Only the game itself is answered, not a page that it shows or leads to. */
const isFromGame = ({ senderFrame }) => senderFrame?.url.startsWith('game://game/');

ipcMain.on('steam-call', (event, name, values) => {
  try {
    event.returnValue = isFromGame(event) ? functions[name](...values) : undefined;
  } catch {
    // Steam isn't running, or refuses: the game's events see that nothing came.
    event.returnValue = undefined;
  }
});
ipcMain.handle('steam-request', (event, name, values) =>
  isFromGame(event) ? functions[name](...values).catch(() => undefined) : undefined,
);
