import type { GameData } from '@core/tables/savedFormat';
import { listenToPage } from '../input/listenToPage';
import type { RuntimeOptions } from '../options';
import { reportError } from '../reportError';
import { findFileUrl } from '../resources/fileUrls';
import { isLibraryMissing } from '../resources/libraries';
import { loadFile } from '../resources/loadFile';
import { makeLogo, showWatermark } from './branding';
import { FrameLimiter } from './FrameLimiter';
import { LoadingScreen } from './LoadingScreen';
import { type GameRenderer, RuntimeGame } from './RuntimeGame';
import { fitInside, type Size } from './resolution';
import { takeCaptures } from './screenshotCaptures';

export type RendererFactory = (game: RuntimeGame, canvas: HTMLCanvasElement) => Promise<GameRenderer>;

/** Set by the renderer script. */
let makeRenderer: RendererFactory | null = null;
export function setRendererFactory(factory: RendererFactory): void {
  makeRenderer = factory;
}

/** Plugins of a running game, such as the connection to the editor. They join it as it starts, or later. */
export type GameCompanion = (page: GamePage) => void;
const companions: GameCompanion[] = [];
let runningPage: GamePage | null = null;
/** A hot reload brings the scripts of what is used for the first time into a game that runs. */
export function addGameCompanion(companion: GameCompanion): void {
  companions.push(companion);
  if (runningPage) companion(runningPage);
}

/** Browsers let a page that was opened from disk read no files. Some programs that show games do. */
const needsServer = async (): Promise<boolean> =>
  location.protocol === 'file:' &&
  loadFile('data.js', 'text').then(
    () => false,
    () => true,
  );

const getWindowSize = (): Size => ({ width: window.innerWidth, height: window.innerHeight });

/** A game in its page: the canvas at the right size, the loading screen, and the frames. */
export class GamePage {
  readonly game: RuntimeGame;
  readonly element = document.createElement('div');
  readonly canvas = document.createElement('canvas');
  private lastTime = 0;
  private readonly limiter = new FrameLimiter();
  private endListening = (): void => {};
  /** Called when something failed that the game itself couldn't handle. */
  onCrash: (error: unknown) => void = () => {};
  /** Shows what the page was opened for: the game from its start, or what an editor edits. */
  open: () => Promise<void> = () => this.game.start();
  /** The game is hidden, so it isn't rendered. */
  isCovered = false;
  /** Draws over the game. */
  onDrawn: () => void = () => {};
  /** Overrides the frame scheduling, for tests. */
  requestFrame: (run: (time: number) => void) => void = (run) => requestAnimationFrame(run);

  constructor(data: GameData, options: RuntimeOptions = {}) {
    this.game = new RuntimeGame(data, options);
    this.element.style.cssText = 'position:absolute;overflow:hidden';
    this.canvas.style.cssText = 'display:block;width:100%;height:100%;touch-action:none;outline:none';
    if (data.properties?.scaleMode === 'nearest') this.canvas.style.imageRendering = 'pixelated';
    this.element.append(this.canvas);
    document.body.append(this.element);
  }

  async start(): Promise<void> {
    const { game, canvas } = this;
    game.onResolutionChanged = () => this.fit();
    game.onSceneChanged = (scene) => {
      const title = scene.data.title || game.data.properties?.name;
      if (title) document.title = game.options.isPreview ? `Preview of ${title}` : title;
    };
    game.onStopped = () => this.end();
    game.onCursorShown = (isShown) => {
      canvas.style.cursor = isShown ? '' : 'none';
    };
    for (const companion of companions) companion(this);
    runningPage = this;

    this.windowSize = getWindowSize();
    game.onWindowResized(this.windowSize, true);
    this.fit();
    window.addEventListener('resize', this.onWindowResized);
    this.sizeObserver.observe(document.documentElement);
    document.addEventListener('visibilitychange', this.onVisibilityChanged);
    this.onVisibilityChanged();
    document.addEventListener('fullscreenchange', this.onFullScreenChanged);
    this.endListening = listenToPage(game, canvas);
    if (!makeRenderer) reportError('Nothing draws the game: its renderer script is missing.');
    else
      try {
        game.renderer = await makeRenderer(game, canvas);
      } catch (error) {
        const message = 'The game needs WebGL 2, which this browser or its graphics driver refuses.';
        reportError(message, error);
        // Players don't look at the console.
        this.showMessage(message, 'top-left');
      }
    // The scene editor shows that its game is loading.
    if (game.options.isInGameEdition) await this.open();
    else await this.showLoading(this.open);
    // WebAssembly with SIMD is the newest that games need, and only some need it.
    if (isLibraryMissing())
      this.showMessage(
        'This browser is too old for a part of this game. iPhones and iPads need iOS 16.4 or newer.',
        'top-left',
      );
    if (await needsServer())
      this.showMessage(
        "This game needs a web server: opened from a folder, it can't load its pictures and sounds. Upload it to a web host to play it.",
        'top-left',
      );
    game.onLoading = (progress) => this.showSceneLoading(progress);
    if (!game.options.isPreview) showWatermark(this.element, game.data.properties?.watermark);
    const { tutorialMessage } = game.options;
    if (tutorialMessage?.text) this.showMessage(tutorialMessage.text, tutorialMessage.position);
    takeCaptures(game.options.captures ?? [], () => this.takePicture());
    // What was pressed on the loading screen wasn't meant for the game.
    game.input.onFrameEnded();
    this.requestFrame(this.onFrame);
  }

  private async showLoading(load: () => Promise<void>): Promise<void> {
    const { resources, data, options } = this.game;
    const loadingScreen = data.properties?.loadingScreen ?? {};
    const background = resources.find(loadingScreen.backgroundImageResourceName ?? '');
    // A missing file is reported when the game loads it.
    const backgroundImageUrl = background
      ? await findFileUrl(resources.getUrl(background)).catch(() => null)
      : null;
    const screen = new LoadingScreen(this.element, loadingScreen, {
      isShort: (options.isPreview ?? false) && !options.fullLoadingScreen,
      backgroundImageUrl,
      logo: makeLogo(loadingScreen),
    });
    this.game.onLoading = (progress) => screen.setProgress(progress ?? 1);
    await load();
    await screen.close();
  }

  private sceneLoadingScreen: LoadingScreen | null = null;
  /** Between scenes only the progress is shown, without fades or minimum durations. */
  private showSceneLoading(progress: number | null): void {
    if (progress !== null) {
      this.sceneLoadingScreen ??= new LoadingScreen(
        this.element,
        this.game.data.properties?.loadingScreen ?? {},
        {
          isShort: true,
          backgroundImageUrl: null,
          logo: null,
        },
      );
      this.sceneLoadingScreen.setProgress(progress);
    } else {
      void this.sceneLoadingScreen?.close();
      this.sceneLoadingScreen = null;
    }
  }

  private showMessage(text: string, position: string): void {
    const message = document.createElement('div');
    message.textContent = text;
    const [vertical, horizontal] = position.split('-');
    message.style.cssText =
      'position:absolute;margin:12px;padding:12px 16px;max-width:40%;border-radius:8px;background:#1d1d26e6;color:#fff;font:15px/1.4 system-ui,sans-serif;white-space:pre-line;pointer-events:none';
    message.style.setProperty(vertical === 'top' ? 'top' : 'bottom', '0');
    message.style.setProperty(horizontal === 'right' ? 'right' : 'left', '0');
    this.element.append(message);
  }

  private windowSize = getWindowSize();
  private readonly onWindowResized = (): void => {
    const { width, height } = this.windowSize;
    this.windowSize = getWindowSize();
    if (width === this.windowSize.width && height === this.windowSize.height) return;
    this.game.onWindowResized(this.windowSize);
    this.fit();
  };
  /** Phones that were turned tell so before they have the new size: it is there once the page's root has its own. */
  private readonly sizeObserver = new ResizeObserver(this.onWindowResized);
  private readonly onVisibilityChanged = (): void => this.game.onVisibilityChanged(document.hidden);
  /** Players also leave the full screen with Esc, without an event of the game. */
  private readonly onFullScreenChanged = (): void => {
    if (!document.fullscreenElement) this.game.setKeepsRatio(true);
  };

  /** Puts the canvas in the middle of the window, as large as its aspect ratio allows. */
  private fit(): void {
    const { game, element, windowSize: window_ } = this;
    const resolution = { width: game.getResolutionWidth(), height: game.getResolutionHeight() };
    const size = game.keepsRatio() ? fitInside(resolution, window_) : window_;
    Object.assign(element.style, {
      left: `${(window_.width - size.width) / 2}px`,
      top: `${(window_.height - size.height) / 2}px`,
      width: `${size.width}px`,
      height: `${size.height}px`,
    });
  }

  private readonly onFrame = (time: number): void => {
    if (this.game.wasStopped()) return;
    this.requestFrame(this.onFrame);
    const { maxFPS = 60 } = this.game.data.properties ?? {};
    if (!this.limiter.isDue(time, maxFPS)) return;
    const elapsedTime = time - this.lastTime;
    const isFirst = this.lastTime === 0;
    this.lastTime = time;
    this.runFrame(isFirst ? 1000 / 60 : elapsedTime);
  };

  /** One frame: steps the game by the given time, in milliseconds, and renders it unless that can be skipped. */
  runFrame(elapsedTime: number, isDrawn = !this.isCovered): void {
    const { game } = this;
    const scenes = game.getSceneStack();
    try {
      const scene = scenes.getCurrentScene();
      game.step(elapsedTime);
      game.profiler?.begin('Render');
      // After a change of scene, the last picture stays until the events of the new one have run.
      if (scenes.getCurrentScene() === scene) {
        if (isDrawn) this.draw();
        else scene?.updateCameras();
      }
      game.profiler?.end();
      game.profiler?.endFrame();
    } catch (error) {
      reportError(`The game failed: ${error instanceof Error ? error.message : error}`, error);
      this.onCrash(error);
    }
  }

  draw(): void {
    this.game.render();
    this.onDrawn();
    for (const { resolve, type } of this.waitingForPicture.splice(0)) this.canvas.toBlob(resolve, type);
  }

  private readonly waitingForPicture: { type: string; resolve(picture: Blob | null): void }[] = [];
  /** Captures the next frame: the browser clears the drawing buffer once it is on the screen. */
  takePicture(type = 'image/png'): Promise<Blob | null> {
    return new Promise((resolve) => this.waitingForPicture.push({ type, resolve }));
  }

  /** The game stopped itself: its window closes where it may, and else shows nothing more. */
  private end(): void {
    this.dispose();
    window.close();
  }
  dispose(): void {
    if (runningPage === this) runningPage = null;
    window.removeEventListener('resize', this.onWindowResized);
    this.sizeObserver.disconnect();
    document.removeEventListener('visibilitychange', this.onVisibilityChanged);
    document.removeEventListener('fullscreenchange', this.onFullScreenChanged);
    this.endListening();
    this.game.dispose();
    this.element.remove();
  }
}

/** Starts the game of a page. */
export async function startGame(data: GameData, options?: RuntimeOptions): Promise<GamePage> {
  const page = new GamePage(data, options);
  await page.start();
  return page;
}
