import { join } from 'node:path';
import type { Rectangle, ShellView, ShellWindow } from '@shell/api';
import type { TextGuard } from '../aiProviders/guardTexts';
import { ProviderError } from '../aiProviders/ProviderError';
import type { ProviderConnection, Providers } from '../aiProviders/Providers';
import type { OpenedByPanel, PanelTheme } from '../channels';
import { toPagePath } from '../files/toPagePath';
import { sendEvent } from '../mainChannels';
import type { MainProcess } from '../mainProcess';
import type {
  Conversation,
  ConversationTurn,
  DesignPlan,
  EditChange,
  EditProposal,
  Games,
  SpriteAsset,
  StoredProject,
} from './games/Games';
import { InlinePreview } from './InlinePreview';
import type { PanelActions, PanelInfo, PanelProgress } from './PanelPage';
import type { ProjectVersions } from './ProjectVersions';

/** What designs games and who answers: one set for all panels. */
export interface PanelServices {
  providers: Providers;
  games: Games;
  guard: TextGuard;
  /** The folder of the starter templates. */
  templates: string;
}

export interface Snapshot {
  id: string;
  project: StoredProject | null;
  /** The project hasn't changed since the snapshot that was known, and isn't sent again. */
  isKnown: boolean;
  source: string | null;
  hasUnsavedChanges: boolean;
}

/** What outlives a panel: the user has paid for the answers. */
export type RememberedConversation = Pick<Conversation, 'source' | 'history' | 'plan' | 'edit'> & {
  hasProject: boolean;
  /** Sending a large project takes seconds, and most haven't changed when a panel opens again. */
  snapshot: KnownSnapshot | null;
};

export type KnownSnapshot = Pick<Snapshot, 'id' | 'project'>;

const longestMessage = 200;
const adjustments = ['move', 'lighting', 'rules', 'economy'];

const getMessage = (error: unknown): string =>
  (error instanceof Error ? error.message : '').slice(0, longestMessage) || 'Unable to create the game.';

/**
 * Where an unexpected error comes from. Those with words for the user are plain ones. The message is left out: it can
 * hold a part of a prompt or of an answer.
 */
function describeFault(error: unknown): string | null {
  if (!(error instanceof Error)) return typeof error;
  if (error instanceof ProviderError) return null;
  const { name, stack = '' } = error;
  const code = 'code' in error ? ` ${error.code}` : '';
  if (name === 'Error' && !code) return null;
  return [name + code, ...stack.split('\n').filter((line) => /^ {4}at .*:\d+:\d+\)?$/.test(line))].join('\n');
}

/** What the page asked for, as it arrives: only its name is known to be right. */
type RequestHandlers = {
  [Name in keyof PanelActions]?: (data: Parameters<PanelActions[Name]>[0], signal: AbortSignal) => unknown;
};

/** An open panel: its page's requests, and the conversation about the project that its editor window has open. */
export class Panel implements Conversation {
  readonly root: string;
  project: StoredProject | null = null;
  source: string | null = null;
  private hasUnsavedChanges = false;
  history: ConversationTurn[] = [];
  results: SpriteAsset[] = [];
  plan: DesignPlan | null = null;
  edit: EditProposal | null = null;
  /** The project that was written here last, until the editor shows another one. */
  file: string | null = null;
  view: ShellView | null = null;
  theme: PanelTheme | null = null;
  bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  readonly preview: InlinePreview;
  canUndo = false;
  /** How many conversations have ended here. */
  private ended = 0;
  /** Connected, but not chosen yet. */
  private candidate: ProviderConnection | null = null;
  private loginPage: string | null = null;
  /** The one that `project` is from. */
  private snapshotId: string | null = null;
  /** What the editor hasn't answered yet. */
  private snapshot: ReturnType<Panel['takeSnapshot']> | null = null;
  /** The running request: there is one at a time. */
  private running: AbortController | null = null;

  constructor(
    private readonly window: ShellWindow,
    private readonly main: Pick<MainProcess, 'shell' | 'log'>,
    private readonly services: PanelServices,
    private readonly versions: ProjectVersions,
    private readonly requestSnapshot: (knownId: string | null) => Promise<Snapshot>,
    private readonly close: () => void,
    known: KnownSnapshot | null = null,
  ) {
    this.project = known?.project ?? null;
    this.snapshotId = known?.id ?? null;
    this.root = services.templates;
    const onRunning = (running: boolean): void => this.progress({ running });
    this.preview = new InlinePreview(window, () => this.bounds, onRunning, main.log);
  }

  progress(progress: PanelProgress): void {
    this.view?.send('kelvaro-progress', progress);
  }

  setTheme(theme: PanelTheme): void {
    this.theme = theme;
    this.progress({ theme });
  }

  /** Asks the editor for its project. The conversation ends when that is another one. */
  async refresh(signal?: AbortSignal): Promise<void> {
    const aborted = new Promise<never>((_resolve, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason));
    });
    this.snapshot ??= this.takeSnapshot().finally(() => {
      this.snapshot = null;
    });
    const snapshot = await Promise.race([this.snapshot, aborted]);
    signal?.throwIfAborted();
    const { source, hasUnsavedChanges } = snapshot;
    const project = snapshot.isKnown ? this.project : snapshot.project;
    this.snapshotId = snapshot.id;
    // The conversation goes on in the project that was just written.
    if (source === null || source !== this.file) {
      if (source !== this.source) {
        this.ended++;
        this.history = [];
        this.plan = null;
        this.edit = null;
        // It shows the former project.
        this.preview.stop();
      }
      this.file = null;
    }
    this.project = project;
    this.source = source;
    this.canUndo = snapshot.hasFormerVersion;
    this.hasUnsavedChanges = hasUnsavedChanges;
    // Without a project the page has no place for its game, and no button that ends it.
    if (!project) this.preview.stop();
  }

  private async takeSnapshot(): Promise<Snapshot & { hasFormerVersion: boolean }> {
    const snapshot = await this.requestSnapshot(this.snapshotId);
    return { ...snapshot, hasFormerVersion: (await this.versions.getFormer(snapshot.source)) !== null };
  }

  /** Refreshes before something that was asked for in this conversation. */
  private async refreshSame(signal: AbortSignal): Promise<void> {
    const { ended } = this;
    await this.refresh(signal);
    if (ended !== this.ended) throw new Error('The active project changed. Request it again.');
  }

  remember(): RememberedConversation {
    const { project, file, source, history, plan, edit, snapshotId: id } = this;
    const snapshot = id === null ? null : { id, project };
    const hasProject = project !== null || file !== null;
    return { hasProject, source: file ?? source, history, plan, edit, snapshot };
  }

  /** Projects without a file can't be told apart. */
  resume({ hasProject, source, history, plan, edit }: RememberedConversation): void {
    const isSame = source === null ? !hasProject && !this.project : source === this.source;
    if (isSame) Object.assign(this, { history, plan, edit });
  }

  cancel(): void {
    this.running?.abort();
  }

  async answer(action: string, data: unknown): Promise<unknown> {
    const { shell } = this.main;
    if (action === 'close') return this.close();
    if (action === 'bounds') return this.preview.setBox(data);
    if (action === 'stop') return this.preview.stop();
    if (action === 'play') return this.preview.play();
    if (action === 'cancel') return this.cancel();
    if (action === 'sync' && !this.running) await this.refresh();
    if (action === 'sync' || action === 'info') return this.describe();
    const { services } = this.services.providers;
    const keyPage =
      action === 'keys' && Object.hasOwn(services, String(data)) && services[String(data)]?.keys;
    if (keyPage) return shell.system.openExternal(keyPage);
    const canReopen = action === 'reopen' && this.running?.signal.aborted === false;
    if (canReopen && this.loginPage) return shell.system.openExternal(this.loginPage);

    if (this.running) return { error: 'Finish the current request first.' };
    if (!Object.hasOwn(this.requests, action)) return undefined;
    const request = this.requests[action as keyof PanelActions] as (
      data: unknown,
      signal: AbortSignal,
    ) => unknown;
    const running = new AbortController();
    this.running = running;
    try {
      return await request(data, running.signal);
    } catch (error) {
      if (running.signal.aborted) return { cancelled: true };
      const fault = describeFault(error);
      if (fault) this.main.log.error(`The creator panel's request "${action}" has failed:`, fault);
      const message = getMessage(error);
      const reconnect = action === 'design' && /sign[ -]in|login|401|403/i.test(message);
      return { error: message, ...(reconnect && { reconnect }) };
    } finally {
      this.running = null;
    }
  }

  private async describe(): Promise<PanelInfo> {
    const { providers, games } = this.services;
    const editable = await games.canEdit(this);
    const hasNewerVersion = (await this.versions.getNewer(this.source)) !== null;
    const { project, file, source } = this;
    const objects = project ? [...project.objects, ...project.layouts.flatMap((scene) => scene.objects)] : [];
    return {
      layout: games.layout(project),
      currentVersion: file !== null && file === source,
      services: { ...providers.services },
      account: providers.describe(providers.getAccount()),
      isConnectionLost: providers.getState() === 'connection lost',
      canRemember: providers.canRemember,
      project: project?.properties.name,
      conversation: this.ended,
      history: this.history,
      hasDraft: this.plan !== null || this.edit !== null,
      canUndo: this.canUndo,
      // The newer version lacks the edit that waits for the user, which would be lost.
      canRedo: this.edit === null && hasNewerVersion,
      editable,
      targets: objects.filter(({ type }) => type === 'Sprite').map(({ name }) => name),
      theme: this.theme,
    };
  }

  private readonly requests: RequestHandlers = {
    connect: async (choice, signal) => {
      const { providers } = this.services;
      this.candidate = null;
      const connection = await providers.connect(choice, signal, {
        onStatus: (status) => this.progress({ status }),
        onPage: (url) => {
          this.loginPage = url;
          this.progress({ canReopen: url !== null });
        },
      });
      signal.throwIfAborted();
      this.candidate = connection;
      // The user comes back from a browser.
      this.window.focus();
      return providers.describe(connection);
    },
    activate: (choice) => {
      const { providers } = this.services;
      const account = providers.activate(this.candidate ?? providers.getAccount(), choice);
      this.candidate = null;
      return providers.describe(account);
    },
    back: () => {
      this.candidate = null;
      return {};
    },
    forget: () => {
      this.services.providers.forget();
      this.candidate = null;
      return {};
    },
    design: (request, signal) => this.design(request, signal),
    adjust: async (change, signal) => {
      if (!adjustments.includes(change?.op)) return undefined;
      await this.refresh(signal);
      const reply = await this.proposeAlso(change);
      this.showDraft();
      return reply;
    },
    discard: () => {
      this.plan = null;
      this.edit = null;
      return {};
    },
    search: async ({ query, online }, signal) => {
      const { games } = this.services;
      this.results = await games.search(this, query, '', online, signal);
      const answer = this.results.length > 0 ? '' : games.describeNoResults(this.root, query);
      return { answer, results: this.results.map(games.preview) };
    },
    pick: (choice, signal) => this.pick(choice, signal),
    create: (_data, signal) => (this.plan || this.edit ? this.create(signal) : undefined),
    review: async () => {
      const { games } = this.services;
      const { plan, edit } = this;
      const propose = async ({ changes }: EditProposal) => {
        try {
          return await games.propose(this, changes);
        } catch (error) {
          // It no longer fits the project.
          this.edit = null;
          throw error;
        }
      };
      const draft = plan ? games.summarize(plan) : edit && (await propose(edit));
      this.showDraft();
      return draft;
    },
    undo: async (_data, signal) => {
      const reply = await this.undo(signal);
      // The model has to know.
      this.history = [...this.history, { user: 'Undo', reply: reply.answer }];
      return reply;
    },
    redo: async (_data, signal) => {
      await this.refreshSame(signal);
      this.openVersion(await this.versions.getNewer(this.source), 'newer version');
      const answer =
        'Opening the newer version. The former one stays among your games, with what you have changed there.';
      this.history = [...this.history, { user: 'Redo', reply: answer }];
      return { answer, opened: true };
    },
  };

  private async design(
    { idea, online }: { idea: string; online: boolean },
    signal: AbortSignal,
  ): Promise<unknown> {
    const { providers, games } = this.services;
    await this.refresh(signal);
    this.preview.stop();
    this.progress({ layout: games.layout(this.project), message: 'Reading the scene…' });
    const account = providers.getAccount();
    if (!account || !(await providers.signedIn(account.provider, signal)))
      return { error: 'Choose a provider to sign in again.', reconnect: true };
    this.services.guard(this.window, account.provider);
    const ask = (prompt: string, stop: AbortSignal): Promise<string> =>
      providers.ask(account, prompt, stop, (progress) => this.progress(progress));
    const fits = (prompt: string): boolean => providers.fits(account, prompt);
    const options = { idea, online: !!online, provider: account.provider, fits, ask };
    const reply = await games.respond(this, options, signal);
    if (reply.isForAssistant) sendEvent(this.window.webContents, 'kelvaro-chat-wish', idea);
    if (reply.undo) {
      const undone = await this.undo(signal);
      // The model doesn't know what else was changed since.
      const answers = undone.opened ? [reply.answer, undone.answer] : [reply.answer || undone.answer];
      return { ...undone, answer: answers.filter(Boolean).join('\n') };
    }
    this.showDraft();
    return reply;
  }

  private proposeAlso(change: EditChange) {
    return this.services.games.propose(this, [...(this.edit?.changes ?? []), change]);
  }

  private showDraft(): void {
    const { games } = this.services;
    const { project, plan, edit } = this;
    if (project && edit) this.progress({ layout: games.layout(games.apply(project, edit.changes).output) });
    else if (plan?.world) {
      // The scene can't be changed or played before it is written.
      const layout = games.layout(plan.world);
      this.progress({ layout: layout && { ...layout, scene: undefined } });
    }
  }

  private async pick(
    { index, target }: { index: number; target: string },
    signal: AbortSignal,
  ): Promise<unknown> {
    const { games } = this.services;
    await this.refresh(signal);
    const asset = Number.isInteger(index) ? this.results[index] : undefined;
    if (!asset) throw new Error('Choose an asset.');
    if (this.project) {
      const scene = this.project.layouts.find(({ objects }) => objects.some(({ name }) => name === target));
      return this.proposeAlso({ op: 'sprite', object: target, scene: scene?.name, asset });
    }
    const { plan } = this;
    const place = plan?.sprites.findIndex(({ role }) => role === target) ?? -1;
    if (!plan || place < 0) throw new Error('Design a game first.');
    plan.sprites[place] = { ...asset, role: target };
    return games.summarize(plan);
  }

  private async create(signal: AbortSignal): Promise<unknown> {
    const { source } = this;
    const wasEdit = this.edit !== null;
    await this.refresh(signal);
    const { plan, edit } = this;
    if (source !== this.source || !(wasEdit ? edit : plan))
      throw new Error(wasEdit ? 'The active project changed. Request the edit again.' : 'Project changed.');
    // It may no longer fit the project, which the user has changed since.
    if (edit) await this.services.games.propose(this, edit.changes);
    let former = source;
    try {
      if (edit && this.hasUnsavedChanges) former = await this.keepUnsavedState();
      this.file = this.toPagePath(await this.write());
    } catch (error) {
      this.main.log.error('The creator panel could not write a project:', error);
      return { error: 'Could not save your game. Check access to Documents and free space.' };
    }
    if (wasEdit && former) this.versions.add(former, this.file);
    this.open(this.file, wasEdit ? 'copy' : 'new game');
    return { saved: edit?.notes.join(' · ') ?? plan?.title };
  }

  /** The edit begins from what the user sees, which the file lacks: "undo" leads to a copy of that. */
  private async keepUnsavedState(): Promise<string> {
    const { project, source } = this;
    const copy = this.toPagePath(
      await this.services.games.saveRevision({ project, source, edit: { changes: [], notes: [] } }),
    );
    const former = await this.versions.getFormer(source);
    if (former) this.versions.add(former, copy);
    return copy;
  }

  private open(file: string, kind: OpenedByPanel): void {
    this.preview.stop();
    sendEvent(this.window.webContents, 'kelvaro-chat-open', file, kind);
    this.edit = null;
    this.plan = null;
  }

  /**
   * What waits for the user was the last change. Else the version before it opens again: that has nothing of what the user
   * has changed by hand since, either.
   */
  private async undo(signal: AbortSignal): Promise<{ answer: string; opened: boolean }> {
    await this.refreshSame(signal);
    if (this.edit || this.plan) {
      this.edit = null;
      this.plan = null;
      return { answer: 'Draft discarded.', opened: false };
    }
    this.openVersion(await this.versions.getFormer(this.source), 'former version');
    return {
      answer:
        'Opening the version before the last change. The newer one stays among your games, with all that you have changed by hand since: "Redo" opens it.',
      opened: true,
    };
  }

  /** The conversation goes on there. */
  private openVersion(file: string | null, kind: OpenedByPanel): void {
    if (!file) throw new Error('This version is no longer there. Look for it among your games.');
    this.file = file;
    this.open(file, kind);
  }

  /** As the editor names its file. */
  private toPagePath(file: string): string {
    return toPagePath(file, this.main.shell.platform);
  }

  /** An edit comes first: it belongs to the project that is open. */
  private write(): Promise<string> {
    const { games } = this.services;
    const workspace = join(this.main.shell.app.getPath('documents'), 'Kelvaro projects');
    if (this.edit || !this.plan) return games.saveRevision(this);
    return this.plan.world
      ? games.saveWorld(workspace, this.plan)
      : games.createProject(this.root, workspace, this.plan);
  }
}
