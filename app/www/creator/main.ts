/** The page of the creator panel: the user describes a game, and it plays beside the editor. */
import { isOfInputMethod } from '../../../Runtime/pages/inputMethods';
import './style.css';
import { ignoreStrayClicks } from '../../../Runtime/pages/strayClicks';
import type { CreatorBridge } from '../../creatorPanel/PanelPage';
import { Conversation } from './Conversation';
import { connectCommandMenu } from './commandMenu';
import { connectLibrary } from './library';
import { get, Page } from './Page';
import { SceneMapView } from './SceneMapView';
import { connectSetup } from './setup';
import { showTheme } from './showTheme';

const { creator } = globalThis as unknown as { creator: CreatorBridge };
ignoreStrayClicks(window);
const page = new Page(creator);
const setup = connectSetup(page);
const map = new SceneMapView({
  mayDrag: () => !page.isBusy,
  onMove: (scene, { name, index, x, y }) =>
    conversation.run('adjust', { op: 'move', object: name, index, x, y, scene }),
  onLight: (scene, look) => void conversation.run('adjust', { op: 'lighting', scene, look }),
  onPlay: () => void creator.call('play'),
  onStop: () => void creator.call('stop'),
  onBounds: ({ x, y, width, height }, hasFocus) =>
    void creator.call('bounds', { x, y, w: width, h: height, hasFocus }),
});
const library = connectLibrary(page, {
  onSearch: (query) => void conversation.run('search', { query, online: conversation.online }),
  onPick: (index, target) => void conversation.run('pick', { index, target }),
});
const conversation = new Conversation(page, setup, map, library);
const commands = connectCommandMenu(() => map.layout?.items.map(({ name }) => name) ?? []);

// Closing the panel ends this page, and cancels its request.
const idea = get<HTMLTextAreaElement>('idea');
idea.value = sessionStorage.getItem('idea') ?? '';
window.addEventListener('pagehide', () => sessionStorage.setItem('idea', conversation.unanswered));

get('close').addEventListener('click', () => void creator.call('close'));
get('cancel').addEventListener('click', () => void creator.call('cancel'));
get('create').addEventListener('click', () => void conversation.run('create'));
get('discard').addEventListener('click', () => void conversation.run('discard'));
get('undo').addEventListener('click', () => conversation.openVersion('undo'));
get('redo').addEventListener('click', () => conversation.openVersion('redo'));
get('assets').addEventListener('click', library.toggle);
get('composer').addEventListener('submit', (event) => {
  event.preventDefault();
  commands.hide();
  conversation.submit();
});
idea.addEventListener('keydown', (event) => {
  if (event.key !== 'Enter' || event.shiftKey || isOfInputMethod(event)) return;
  event.preventDefault();
  get<HTMLFormElement>('composer').requestSubmit();
});
document.addEventListener('keydown', (event) => {
  if (event.key !== 'Escape' || isOfInputMethod(event)) return;
  if (page.section === 'setup') return setup.leave();
  commands.hide();
  if (page.section === 'library') library.toggle();
});

creator.listen((progress) => {
  const { status, canReopen, running, theme, projectChanged } = progress;
  if (theme) showTheme(theme);
  if (status) setup.showStatus(status);
  if (canReopen !== undefined) setup.setCanReopen(canReopen);
  if (running !== undefined) map.setRunning(running);
  conversation.showProgress(progress);
  if (projectChanged) void conversation.refresh();
});

const info = await creator.call('info');
showTheme(info.theme);
conversation.showInfo(info);
if (info.account) setup.showChat();
else
  setup.showProviders(
    info.isConnectionLost
      ? 'Your AI is no longer connected. API keys that are not remembered are only kept until the program closes. Connect it again to go on.'
      : '',
  );
if (info.hasDraft) await conversation.resumeReview();

let wasLeft = false;
window.addEventListener('blur', () => {
  wasLeft = true;
});
window.addEventListener('focus', () => {
  if (wasLeft) void conversation.refresh();
  wasLeft = false;
});
