import type { ArcadeRules, TurnResult } from '../../creatorPanel/games/Games';
import type {
  OpenedVersion,
  PanelActions,
  PanelInfo,
  PanelProgress,
  Reply,
} from '../../creatorPanel/PanelPage';
import { type Library, makePicture } from './library';
import { get, getMessage, type Page } from './Page';
import type { SceneMapView } from './SceneMapView';
import { sketchDraft } from './sceneMap';
import type { Setup } from './setup';

type ConversationAction =
  'design' | 'adjust' | 'discard' | 'search' | 'pick' | 'create' | 'review' | 'undo' | 'redo';
/** What the replies to these actions can hold. */
type Outcome = Partial<TurnResult> & Partial<OpenedVersion> & { saved?: string };

/** The editor may ask about unsaved changes before it opens a new game: the host then gives up, and is asked again. */
const mostAttempts = 10;
/** In pixels: an element's sizes are whole numbers, its scroll position isn't. */
const rounding = 2;

export function describeGame({ title, lighting, notes, rules = {} }: Outcome): string {
  if (lighting) return `${title} · ${lighting}`;
  if (notes) return notes.join('\n');
  const { mode, lives, goal, economy } = rules as Partial<ArcadeRules>;
  const summary = `${title} · ${mode} · ${lives} lives · ${goal} ${mode === 'dodge' ? 'seconds' : 'points'}`;
  if (!economy) return summary;
  const { win, price } = economy;
  return `${summary}\n${win} per win · Extra life ${price} · ${Math.ceil(price / win)} wins`;
}

/** The chat, with what it has designed and not written yet. */
export class Conversation {
  private readonly idea = get<HTMLTextAreaElement>('idea');
  private readonly thread = get('thread');
  private readonly review = get('review');
  private readonly error = get('error');
  /** The message that has no answer yet. */
  private asked = '';
  /** The message that is in the composer again because it has failed. */
  private givenBack = '';
  /** When the chat was scrolled to its end, or was resized, the last time. */
  private threadHeight = 0;

  constructor(
    private readonly page: Page,
    private readonly setup: Setup,
    private readonly map: SceneMapView,
    private readonly library: Library,
  ) {
    // The game above takes room from the chat: its end stays in sight, unless the user has scrolled up to read.
    new ResizeObserver(() => {
      const { scrollTop, scrollHeight, clientHeight } = this.thread;
      if (scrollTop + this.threadHeight >= scrollHeight - rounding) this.scrollToEnd();
      else this.threadHeight = clientHeight;
    }).observe(this.thread);
  }

  /** What the user would have to type again if the page ended now. */
  get unanswered(): string {
    return [this.asked, this.idea.value].filter(Boolean).join('\n');
  }

  get online(): boolean {
    return get<HTMLInputElement>('online').checked;
  }

  /** Shows what the editor has open. */
  showInfo(info: PanelInfo): void {
    const { conversation, history, hasDraft, project, layout, targets, editable } = info;
    const goesOn = this.page.info?.conversation === conversation;
    this.page.info = info;
    // Another window's panel may have changed it.
    this.page.account = info.account;
    this.setup.showAccount();
    get('game').textContent = project ?? 'No Project';
    get('undo').hidden = !info.canUndo;
    get('redo').hidden = !info.canRedo;
    if (!hasDraft) this.review.hidden = true;
    // What is under review is on the map, and isn't part of the project yet.
    if (this.review.hidden) {
      if (project) this.map.show(layout);
      else this.map.hide();
      this.library.setTargets(targets);
    }
    if (goesOn) return;
    for (const message of this.thread.querySelectorAll('.message')) message.remove();
    if (project !== undefined && !editable)
      this.addMessage('reply', 'Save a local, single-file project to apply changes.');
    for (const { user, reply } of history) {
      this.addMessage('user', user);
      this.addMessage('reply', reply);
    }
  }

  /** The user may have changed the project, or opened another one. */
  async refresh(): Promise<void> {
    if (!this.page.info || this.page.isBusy || this.page.isSettingUp) return;
    // An editor that is busy doesn't answer. The next request tells the user.
    const info = await this.page.creator.call('sync').catch(() => null);
    if (info && !this.page.isBusy) this.showInfo(info);
  }

  showProgress({ message, layout, draft }: PanelProgress): void {
    const { info } = this.page;
    if (message) get('working').textContent = message;
    if (layout) this.map.show(layout);
    if (draft && info && !info.project) this.map.show(sketchDraft(draft));
  }

  /** Shows again what was waiting for the user when the panel was closed. */
  async resumeReview(): Promise<void> {
    try {
      const reply = await this.ask('review');
      if (reply) this.showReview(reply);
    } catch (error) {
      this.showError(`The changes under review no longer fit the project. ${getMessage(error)}`);
    }
  }

  openVersion(action: 'undo' | 'redo'): void {
    if (this.page.isBusy) return;
    this.addMessage('user', action === 'undo' ? 'Undo' : 'Redo');
    void this.run(action);
  }

  submit(): void {
    const { page, idea } = this;
    const text = idea.value.trim();
    if (!text || !page.info || page.isBusy || page.isSettingUp) return;
    if (!page.account) {
      this.setup.showProviders();
      return;
    }
    page.show('chat');
    this.addMessage('user', text);
    idea.value = '';
    void this.run('design', { idea: text, online: this.online });
  }

  async run<Name extends ConversationAction>(
    action: Name,
    ...data: Parameters<PanelActions[Name]>
  ): Promise<void> {
    const { page } = this;
    if (page.isBusy) return;
    this.setBusy(true);
    this.showError('');
    if (action === 'design' || action === 'adjust') void page.creator.call('stop');
    const typed = action === 'design' ? (data[0] as { idea: string }).idea : '';
    this.asked = typed;
    let isOpening = false;
    try {
      const reply = await this.ask(action, ...data);
      if (reply?.reconnect) {
        this.giveBack(typed);
        this.setup.showProviders(reply.error);
      } else if (!reply) this.giveBack(typed);
      else {
        isOpening = await this.showOutcome(action, reply);
        if (reply.keepsIdea) this.giveBack(typed);
      }
    } catch (error) {
      this.giveBack(typed);
      this.showError(getMessage(error));
    }
    this.asked = '';
    // The user goes on with the reply, also while the host is slow to tell the rest.
    this.setBusy(false);
    this.scrollToEnd();
    if (isOpening) return this.playOpened();
    const info = await page.creator.call('info').catch(() => null);
    if (info && !page.isBusy) this.showInfo(info);
  }

  /** Undefined if the request was canceled. */
  private async ask<Name extends ConversationAction>(
    action: Name,
    ...data: Parameters<PanelActions[Name]>
  ): Promise<(Outcome & { reconnect?: boolean; error?: string }) | undefined> {
    const reply = (await this.page.creator.call(action, ...data)) as Reply<Outcome> | undefined;
    if (!reply || reply.cancelled) return undefined;
    if (reply.error !== undefined && !reply.reconnect) throw new Error(reply.error);
    return reply;
  }

  /** Returns whether the editor opens another project. */
  private async showOutcome(action: ConversationAction, reply: Outcome): Promise<boolean> {
    const { page, review, library } = this;
    if (action === 'discard') {
      review.hidden = true;
      this.addMessage('reply', 'Draft discarded.');
      return false;
    }
    if (action === 'pick') page.show('chat');
    if (reply.answer) this.addMessage('reply', reply.answer);
    if (reply.results) library.showResults(reply.results);
    let { saved } = reply;
    if (reply.notes || reply.rules) {
      this.showReview(reply);
      if (get<HTMLInputElement>('auto').checked) saved = (await this.ask('create'))?.saved;
    }
    if (saved === undefined) return !!reply.opened;
    review.hidden = true;
    if (this.idea.value === this.givenBack) this.idea.value = '';
    this.addMessage('reply', `Saved a new project file. ${saved}`);
    return true;
  }

  private showReview(reply: Outcome): void {
    const { sprites = [], notes } = reply;
    const summary = document.createElement('p');
    summary.id = 'summary';
    summary.textContent = describeGame(reply);
    get('details').replaceChildren(summary, ...sprites.map(makePicture));
    get('create').textContent = notes ? 'Open edited copy' : 'Create game';
    // With a project, sprites go to its objects. A 3D world takes none.
    if (!notes && !this.page.info?.project)
      this.library.setTargets(sprites.flatMap(({ role }) => role ?? []));
    this.review.hidden = false;
  }

  private async playOpened(): Promise<void> {
    const { page } = this;
    for (let attempt = 0; attempt < mostAttempts && !page.isBusy; attempt++) {
      const info = await page.creator.call('sync').catch(() => null);
      if (!info) continue;
      if (page.isBusy) return;
      this.showInfo(info);
      if (info.currentVersion) await page.creator.call('play');
      else {
        const way = info.canRedo ? ' "Redo" opens the new version.' : '';
        this.addMessage('reply', `The editor has kept the project that was open.${way}`);
      }
      return;
    }
  }

  /** Nothing that was typed is lost. */
  private giveBack(text: string): void {
    if (!text) return;
    const last = this.thread.lastElementChild;
    if (last?.classList.contains('user')) last.remove();
    this.idea.value = [text, this.idea.value].filter(Boolean).join('\n');
    this.givenBack = this.idea.value;
  }

  private addMessage(kind: 'user' | 'reply', text: string): void {
    if (!text) return;
    const message = document.createElement('p');
    message.className = `message ${kind}`;
    message.textContent = text;
    this.thread.append(message);
    this.scrollToEnd();
  }

  private scrollToEnd(): void {
    this.thread.scrollTop = this.thread.scrollHeight;
    this.threadHeight = this.thread.clientHeight;
  }

  private setBusy(isBusy: boolean): void {
    this.page.isBusy = isBusy;
    get('working').textContent = 'Working…';
    get('wait').hidden = !isBusy;
    for (const id of ['send', 'create', 'discard', 'undo', 'redo'])
      get<HTMLButtonElement>(id).disabled = isBusy;
  }

  private showError(text: string): void {
    this.error.textContent = text;
    this.error.hidden = !text;
  }
}
