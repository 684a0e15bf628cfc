import { SafeExtractor } from '@foundation/SafeExtractor';
import { Store } from '@foundation/Store';
import {
  type HotReloadRequest,
  mergeHotReloadRequests,
  needsHotReload,
  noHotReloadRequest,
} from '../HotReloadRequest';
import {
  embeddedGameFrameDebuggerId,
  type PreviewDebuggerMessage,
  type PreviewDebuggerServer,
} from '../PreviewDebuggerServer';
import type { EditorCameraState3D } from '../PreviewLauncher';

/** A scene, an external layout on its scene, or a variant of a custom object, with the editor that shows it. */
export interface InGameEditionTarget {
  editorId: string;
  sceneName: string | null;
  externalLayoutName: string | null;
  eventsBasedObjectType: string | null;
  eventsBasedObjectVariantName: string | null;
}

export type InGameEditionLaunch = InGameEditionTarget &
  HotReloadRequest & { editorCameraState3D: EditorCameraState3D | null };

export interface InGameEditionHost {
  server: PreviewDebuggerServer;
  isEnabled(): boolean;
  /** Turns the 3D editing mode on. */
  onEnable(): void;
  /** Exports the game, then gives its location or reloads it. Never rejects: returns whether that was done. */
  launch(request: InGameEditionLaunch): Promise<boolean>;
}

export type InGameEditorUpdateStatus = 'disabled' | 'updating' | 'up-to-date';

const watchdogMs = 15_000;
/** How long a game that seems to be stuck may still recover. */
const unloadMs = 60_000;
/** How long after a message the game is asked whether it still answers. */
const checkDelayMs = 1000;
const raycastTimeoutMs = 10_000;

function describeTarget(target: InGameEditionTarget): string {
  const { sceneName, externalLayoutName, eventsBasedObjectType, eventsBasedObjectVariantName } = target;
  if (eventsBasedObjectType) return `variant "${eventsBasedObjectVariantName}" of "${eventsBasedObjectType}"`;
  const scene = `scene "${sceneName}"`;
  return externalLayoutName ? `external layout "${externalLayoutName}" (${scene})` : scene;
}

/** The game in which scenes are edited: what it shows, and what it has to reload first. One launch runs at a time. */
export class InGameEdition {
  readonly store = new Store<{
    url: string;
    /** That of the game's page. */
    status: 'loading' | 'running' | 'failed';
    /** The game still shows what another editor edits. Users must not change that here: it would be lost. */
    isSwitching: boolean;
  }>({ url: '', status: 'loading', isSwitching: false });
  /** The iframe, while it is mounted. */
  element: HTMLIFrameElement | null = null;

  #location = '';
  #loadNumber = 0;
  #isLaunching = false;
  /** Runs while the game is loading, or has yet to answer. */
  #watchdog: ReturnType<typeof setTimeout> | null = null;
  #check: ReturnType<typeof setTimeout> | null = null;
  #pending = noHotReloadRequest;
  /** What failed launches should have reloaded. It would fail again, so it starts no launch, but comes with the next one. */
  #failed = noHotReloadRequest;
  #target: InGameEditionTarget | null = null;
  /** The editor whose scene the game shows. Null when it can't show any. */
  #shownEditorId: string | null = null;
  readonly #cameras = new Map<string, EditorCameraState3D>();

  constructor(private readonly host: InGameEditionHost) {}

  get #isRunning(): boolean {
    return this.store.getState().status === 'running';
  }

  hasFocus(): boolean {
    return this.element !== null && this.element === document.activeElement;
  }

  /** Follows the game's connection. Returns the function that ends this. */
  connect(): () => void {
    const { server } = this.host;
    const unregister = server.registerCallbacks({
      onHandleParsedMessage: ({ id, parsedMessage }) => {
        const { command, messageId, payload } = parsedMessage;
        if (id !== embeddedGameFrameDebuggerId) return;
        if (command === 'notifyGraphicsContextLost') this.#restart();
        if (command !== 'status') return;
        if (SafeExtractor.extractStringProperty(payload, 'gameFrameLoadId') !== String(this.#loadNumber))
          return;
        this.#shownEditorId = SafeExtractor.extractStringProperty(parsedMessage, 'editorId');
        this.#followSwitch();
        this.#onAnswer();
        // It lacks what was edited while it was starting.
        if (messageId === undefined) this.#reloadPending();
      },
      onConnectionClosed: ({ id }) => {
        if (id !== embeddedGameFrameDebuggerId) return;
        // Closing all previews drops this connection too, although the game runs on, or is still loading. A page that
        // was told to reload is still registered, and reports when it has started.
        const wasDropped = this.#register();
        if (!this.#isRunning) return;
        if (!wasDropped) return this.#waitForStart();
        // A launch may be going on, and has to reach it. The other listeners first hear that it was closed.
        queueMicrotask(() => server.setEmbeddedGameFrameReady(true));
      },
    });
    return () => {
      unregister();
      this.#stopTimers();
      this.#target = null;
      if (this.#location && this.element?.contentWindow)
        server.unregisterEmbeddedGameFrame(this.element.contentWindow);
      this.element = null;
    };
  }

  /** Messages to a game that isn't running yet are dropped. */
  send<Message extends PreviewDebuggerMessage>(message: Message): void {
    if (!this.#isRunning) return;
    this.host.server.sendMessage(embeddedGameFrameDebuggerId, message);
    this.#checkLater();
  }

  /** Code of the project can loop forever when an instance is created. */
  #checkLater(): void {
    if (this.#check !== null || this.#watchdog !== null) return;
    this.#check = setTimeout(() => {
      this.#check = null;
      const { server } = this.host;
      server.sendMessage(embeddedGameFrameDebuggerId, { command: 'getStatus', messageId: 'check' });
      this.#watchdog = setTimeout(() => {
        this.#onFailed();
        // Messages are dropped until it answers: without an id, that asks for everything anew.
        server.sendMessage(embeddedGameFrameDebuggerId, { command: 'getStatus' });
        // It may only be slow. The process of a stuck page ends with its page.
        this.#watchdog = setTimeout(() => this.store.update({ url: 'about:blank' }), unloadMs);
      }, watchdogMs);
    }, checkDelayMs);
  }

  setPreviewLocation(location: string): void {
    if (this.#isRunning && location === this.#location) return;
    this.#location = location;
    this.#loadNumber++;
    this.#register();
    this.#waitForStart();
    this.host.server.setEmbeddedGameFrameReady(false);
    this.store.update({ url: `${location}?gameFrameLoadId=${this.#loadNumber}` });
  }

  setCameraState(editorId: string, camera: EditorCameraState3D): void {
    this.#cameras.set(editorId, camera);
  }

  /** Nothing is reloaded before the next switch. */
  notifyChanges(request: Partial<HotReloadRequest>): void {
    this.#pending = mergeHotReloadRequests(this.#pending, { ...noHotReloadRequest, ...request });
  }

  /** Shows the target, after reloading whatever is pending or requested. */
  switchTo(target: InGameEditionTarget, changes: Partial<HotReloadRequest> = {}): void {
    if (!this.host.isEnabled()) return;
    const isOtherTarget = JSON.stringify(target) !== JSON.stringify(this.#target);
    this.#target = target;
    this.#followSwitch();
    const request = { ...noHotReloadRequest, ...changes };
    if (this.#isLaunching) {
      // The game that is on its way opens the earlier target.
      this.notifyChanges(isOtherTarget ? { ...request, shouldReload: true } : request);
      return;
    }
    const combined = [this.#pending, request].reduce(mergeHotReloadRequests, this.#failed);
    const camera = this.#cameras.get(target.editorId) ?? null;
    const details = `${describeTarget(target)}. Reason(s): ${combined.reasons.join(', ')}`;
    if (this.#isRunning && !needsHotReload(combined)) {
      console.info(`Switching in-game edition previews to ${details}`);
      this.send({ command: 'switchForInGameEdition', ...target, editorCamera3D: camera });
      return;
    }
    console.info(`Launching in-game edition preview for ${details}`);
    this.#pending = noHotReloadRequest;
    this.#failed = noHotReloadRequest;
    this.#isLaunching = true;
    // A page that did not start may be stuck. Its process ends during the export.
    if (!this.#isRunning) {
      this.#stopTimers();
      this.store.update({ status: 'loading', url: this.#location && 'about:blank' });
    }
    void this.host.launch({ ...target, ...combined, editorCameraState3D: camera }).then((isLaunched) => {
      if (!isLaunched) this.#failed = mergeHotReloadRequests(this.#failed, combined);
      // A page that is loading ends the launch when it starts, or fails to.
      if (!this.#isRunning && this.#watchdog !== null) return;
      const isTargetMissing = !isLaunched && this.store.getState().isSwitching;
      if (!this.#isRunning || isTargetMissing) return this.#onFailed();
      this.#checkLater();
      this.#endLaunch();
    });
  }

  enable(): void {
    this.host.onEnable();
  }

  /** Starts the reload that is pending. */
  update(): InGameEditorUpdateStatus {
    if (!this.host.isEnabled()) return 'disabled';
    if (this.#isLaunching) return 'updating';
    if (!needsHotReload(this.#pending)) return 'up-to-date';
    if (this.#target) this.switchTo(this.#target, { reasons: ['in-game-editor-update-requested'] });
    return 'updating';
  }

  /** Also while other editors are shown: the next 3D one would show nothing. */
  #restart(): void {
    console.info('Embedded game frame notified the graphics context was lost, restarting the editor...');
    this.notifyChanges({
      shouldHardReload: true,
      reasons: ['relaunched-because-graphics-context-lost'],
    });
    this.update();
  }

  async raycast(payload: object): Promise<unknown> {
    const { host } = this;
    if (!host.isEnabled() || !this.#isRunning) throw new Error('The in-game editor is not used.');
    const answer = await host.server.sendMessageWithResponse(
      { command: 'raycast', payload },
      { timeoutMs: raycastTimeoutMs },
    );
    return answer.payload;
  }

  /** After the game did not start. */
  reload(): void {
    if (!this.#target) return;
    this.switchTo(this.#target, {
      shouldReload: true,
      shouldReloadResources: true,
      shouldHardReload: true,
      reasons: ['reloaded-after-game-frame-did-not-start'],
    });
  }

  /** Returns whether the game's window wasn't registered. */
  #register(): boolean {
    const { server } = this.host;
    return !!this.element?.contentWindow && server.registerEmbeddedGameFrame(this.element.contentWindow);
  }

  #waitForStart(): void {
    this.#stopTimers();
    this.store.update({ status: 'loading' });
    this.#watchdog = setTimeout(() => this.#onFailed(), watchdogMs);
  }

  #stopTimers(): void {
    for (const timer of [this.#watchdog, this.#check]) if (timer !== null) clearTimeout(timer);
    this.#watchdog = null;
    this.#check = null;
  }

  /** Called when the target or the shown editor changes. */
  #followSwitch(): void {
    const isSwitching = this.#shownEditorId !== null && this.#shownEditorId !== this.#target?.editorId;
    this.store.update({ isSwitching });
  }

  #onFailed(): void {
    this.#stopTimers();
    this.store.update({ status: 'failed' });
    this.host.server.setEmbeddedGameFrameReady(false);
    this.#endLaunch();
  }

  #onAnswer(): void {
    this.#stopTimers();
    // It answers while files load. Then it may get stuck.
    if (this.store.getState().isSwitching) this.#checkLater();
    if (this.#isRunning) return;
    this.store.update({ status: 'running' });
    this.host.server.setEmbeddedGameFrameReady(true);
    this.#endLaunch();
  }

  #endLaunch(): void {
    if (!this.#isLaunching) return;
    this.#isLaunching = false;
    this.#reloadPending();
  }

  #reloadPending(): void {
    if (this.#target && needsHotReload(this.#pending))
      this.switchTo(this.#target, { reasons: ['post-launch-preview'] });
  }
}
