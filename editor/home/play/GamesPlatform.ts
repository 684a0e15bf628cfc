import { keepWithUser } from '@editor/account/UserStore';
import { getEmbeddedPageUrl } from '@editor/services/gamesWebsite';
import { Store } from '@foundation/Store';

/** In pixels, in the window. */
export interface GamesPlatformFramePosition {
  top: number;
  left: number;
  width: number;
  height: number;
}

interface GamesPlatformState {
  /** The page in the frame. Null while there is none. */
  url: string | null;
  isVisible: boolean;
  /** The page has said that it is ready. */
  isLoaded: boolean;
  /** How often it did: it may load itself again. */
  loadsCount: number;
  hasFailed: boolean;
  /** Where the Play section wants the frame. */
  box: GamesPlatformFramePosition | null;
}

const longestLoad = 12_000;
/** A game survives a look at something else. */
const unloadDelay = 2000;

/** The page of the games website that the Play section shows. */
class GamesPlatform extends Store<GamesPlatformState> {
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** The game that the next page shows. */
  private gameId: string | null = null;

  constructor() {
    super({ url: null, isVisible: false, isLoaded: false, loadsCount: 0, hasFailed: false, box: null });
  }

  private wait(delay: number, then: () => void): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(then, delay);
  }

  /** A page that is there stays as it is, so the game is for the next one. */
  show = ({ theme, language, gameId }: { theme: string; language: string; gameId?: string }): void => {
    const { url, isLoaded } = this.getState();
    if (gameId) this.gameId = gameId;
    const getUrl = () =>
      this.gameId
        ? getEmbeddedPageUrl(['games', this.gameId], { theme, language })
        : getEmbeddedPageUrl([theme], { language });
    const isUseful = url && (isLoaded || !gameId);
    this.update({ url: isUseful ? url : getUrl(), isVisible: true, hasFailed: false });
    clearTimeout(this.timer);
    if (!isLoaded)
      this.wait(longestLoad, () => this.update({ url: null, isVisible: false, hasFailed: true }));
  };

  hide = (): void => {
    if (!this.getState().url) return;
    this.update({ isVisible: false });
    this.wait(unloadDelay, () => this.update({ url: null, isLoaded: false }));
  };

  /** Called when the page is ready, with the game that it shows. */
  onPageLoaded = (gameId: string | null): void => {
    if (this.getState().isVisible) clearTimeout(this.timer);
    this.gameId = gameId;
    this.update(({ loadsCount }) => ({ isLoaded: true, loadsCount: loadsCount + 1 }));
  };
}

/** One for the window: the frame outlives the section. */
export const useGamesPlatform = keepWithUser(() => new GamesPlatform());
