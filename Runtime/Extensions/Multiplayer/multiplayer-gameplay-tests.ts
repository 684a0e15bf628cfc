/** Only exported for gameplay tests: they play in a lobby whose other players do nothing by themselves. */
import { registerExtensionCallbacks } from '@runtime/engine';
import { gameplayTests } from '@runtime/gameplayTests';
import { multiplayer } from './multiplayertools';

registerExtensionCallbacks('MultiplayerTests', { onFirstSceneLoaded: multiplayer.forgetLobby });

gameplayTests.addHarnessHelpers({
  startLobbyGame(playerNumber = 1, playersCount = 2): void {
    const players = Array.from({ length: playersCount }, (_, i) => ({
      number: i + 1,
      name: `Player ${i + 1}`,
      isConnected: true,
    }));
    multiplayer.playInLobby({
      id: 'test',
      own: playerNumber,
      host: 1,
      players,
      isRunning: true,
      minPlayers: 1,
      maxPlayers: 8,
    });
  },
  receiveLobbyMessage(name: string, content: string, playerNumber: number): void {
    multiplayer.receiveMessage(name, content, playerNumber);
  },
});
