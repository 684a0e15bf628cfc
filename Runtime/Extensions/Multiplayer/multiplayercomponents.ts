import { makeElement, makeOverlay } from '../internal/overlays';
import type { ListedLobby, Lobby, LobbyRequest } from './editor/lobbyProtocol';

interface LobbiesState {
  lobby: Lobby | null;
  /** Null while they load. */
  lobbies: readonly ListedLobby[] | null;
  canClose: boolean;
}

const makeButton = (label: string, onclick: () => void, isMain = false, disabled = false) =>
  makeElement('button', {
    type: 'button',
    textContent: label,
    className: isMain ? 'vnrt-main' : '',
    disabled,
    onclick,
  });
const makeText = (textContent: string) => makeElement('p', { textContent });
const makeRow = (text: string, ...buttons: HTMLElement[]) => {
  const row = makeElement('li');
  row.append(makeElement('span', { textContent: text }), ...buttons);
  return row;
};

/** Where players find a lobby, or see the one that they are in. */
export class LobbiesWindow {
  private readonly overlay: ReturnType<typeof makeOverlay>;
  private readonly body = makeElement('div');

  constructor(
    parent: HTMLElement,
    private readonly ask: (request: LobbyRequest) => void,
    private readonly onClose: () => void,
  ) {
    this.overlay = makeOverlay(parent, 'Game lobbies');
    this.overlay.content.append(this.body);
  }

  show({ lobby, lobbies, canClose }: LobbiesState): void {
    const buttons = makeElement('footer');
    const { ask } = this;
    if (lobby) {
      const isHost = lobby.own === lobby.host;
      const isMissingPlayers = lobby.players.length < lobby.minPlayers;
      this.body.replaceChildren(
        this.list(
          lobby.players.map(({ number, name }) =>
            makeRow(`${number}. ${name}${number === lobby.host ? ' (host)' : ''}`),
          ),
        ),
        makeText(
          isMissingPlayers
            ? `The game needs ${lobby.minPlayers} players.`
            : isHost
              ? `Up to ${lobby.maxPlayers} can play.`
              : 'The host starts the game.',
        ),
      );
      if (isHost) buttons.append(makeButton('Start', () => ask({ do: 'start' }), true, isMissingPlayers));
      buttons.append(makeButton('Leave', () => ask({ do: 'leave' })));
    } else {
      this.body.replaceChildren(
        lobbies?.length
          ? this.list(lobbies.map((listed) => this.makeLobbyRow(listed)))
          : makeText(lobbies ? 'There is no lobby yet.' : 'Looking for lobbies...'),
      );
      if (lobbies) buttons.append(makeButton('New lobby', () => ask({ do: 'create' }), true));
    }
    if (canClose) buttons.append(makeButton('Close', this.onClose));
    this.body.append(buttons);
  }
  private makeLobbyRow({ id, players, maxPlayers, isRunning }: ListedLobby): HTMLElement {
    const isFull = players.length >= maxPlayers;
    const state = `${players.length}/${maxPlayers}${isRunning ? ', playing' : ''}`;
    return makeRow(
      `${players.join(', ')} (${state})`,
      makeButton('Join', () => this.ask({ do: 'join', lobby: id }), false, isFull),
    );
  }
  private list(rows: HTMLElement[]): HTMLElement {
    const list = makeElement('ul');
    list.append(...rows);
    return list;
  }

  showProblem(message: string): void {
    const buttons = makeElement('footer');
    buttons.append(makeButton('Close', this.onClose));
    this.body.replaceChildren(makeText(message), buttons);
  }
  close(): void {
    this.overlay.element.remove();
  }
}

/** Returns the function that removes it. */
export function showLobbyLoader(parent: HTMLElement, onCancel: () => void): () => void {
  const { element, content } = makeOverlay(parent, 'Joining a game...');
  const buttons = makeElement('footer');
  buttons.append(makeButton('Cancel', onCancel));
  content.append(buttons);
  return () => element.remove();
}
