/** The screens that connect an AI provider and choose its model. */

import type { ConnectChoice, ConnectionSummary, ProviderName } from '../../aiProviders/Providers';
import type { Reply } from '../../creatorPanel/PanelPage';
import { get, getMessage, type Page } from './Page';
import { addBrandMark, displayNames, getProviderName } from './providerNames';

const screens = ['providers', 'api', 'connecting', 'use'] as const;
type Screen = (typeof screens)[number];

const input = (id: string) => get<HTMLInputElement>(id);

export interface Setup {
  showChat(): void;
  /** Names the active connection below the composer. */
  showAccount(): void;
  /** With the reason, if something has failed. */
  showProviders(issue?: string): void;
  /** What Escape does. */
  leave(): void;
  showStatus(text: string): void;
  setCanReopen(canReopen: boolean): void;
}

export function connectSetup(page: Page): Setup {
  const { creator } = page;
  const [service, key, endpoint] = [get<HTMLSelectElement>('service'), input('key'), input('endpoint')];
  const model = get<HTMLSelectElement>('model');
  const [auto, mode] = [input('auto'), get('mode')];
  const [back, reopen, stopSetup] = [get('back'), get('reopen'), get<HTMLButtonElement>('stopSetup')];
  const getServices = () => page.info?.services ?? {};

  const showIssue = (issue: string): void => {
    get('issue').textContent = issue;
    get('issue').hidden = !issue;
  };
  const showScreen = (screen: Screen): void => {
    page.show('setup');
    showIssue('');
    for (const each of screens) get(each).hidden = each !== screen;
    back.hidden = screen === 'connecting' || (screen === 'providers' && !page.account);
    const labels = { use: 'Change provider', providers: 'Return to chat', api: 'Back', connecting: 'Back' };
    back.textContent = labels[screen];
    get('forget').hidden = screen !== 'use' || !page.account;
    get('prefs').scrollTop = 0;
  };
  const showProviders = (issue = ''): void => {
    showScreen('providers');
    showIssue(issue);
    page.focus(get('providers').querySelector('button')!);
  };

  const showAccount = (): void => {
    const { account } = page;
    const name = account && getProviderName(account, getServices());
    const title = account ? `${name} · ${account.model || 'Default'}` : 'Choose model and connection';
    const settings = get('settings');
    // A click that has begun on what is in the button would be lost.
    if (settings.title === title) return;
    settings.title = title;
    const label = document.createElement('span');
    label.textContent = account?.model || name || 'Model';
    settings.replaceChildren(...(account ? addBrandMark('', account) : []), label);
  };
  const showChat = (): void => {
    key.value = '';
    page.show('chat');
    showAccount();
    page.focus(get('idea'));
  };

  /** A key belongs to the place that it was typed for. */
  const updateDestination = (): void => {
    const chosen = getServices()[service.value];
    key.value = '';
    get('endpointField').hidden = !!chosen?.endpoint;
    endpoint.required = !chosen?.endpoint;
    get('keys').hidden = !chosen?.keys;
    const host = getHost(chosen?.endpoint ?? endpoint.value.trim());
    get('destinationHost').textContent = host
      ? `Your key goes to ${host}.`
      : 'Enter the HTTPS base URL for a Chat Completions API.';
    get<HTMLButtonElement>('load').disabled = !host;
  };
  const showApiForm = (): void => {
    showScreen('api');
    if (service.options.length === 0)
      for (const [id, { title }] of Object.entries(getServices())) service.add(new Option(title, id));
    updateDestination();
    service.focus();
  };

  const chooseModel = (connection: ConnectionSummary): void => {
    const isApi = connection.provider === 'api';
    showScreen('use');
    get('forget').hidden = connection !== page.account;
    const name = getProviderName(connection, getServices());
    get('providerName').replaceChildren(...addBrandMark(name, connection));
    model.replaceChildren(...connection.models.map((id) => new Option(id || 'Account default', id)));
    model.value = connection.model ?? connection.models[0] ?? '';
    get('access').hidden = !isApi;
    input('stream').checked = !!connection.stream;
    input('stream').parentElement!.hidden = !isApi;
    input('remember').checked = !!connection.remember;
    input('remember').parentElement!.hidden = !isApi || !page.info?.canRemember;
    page.focus(model);
  };

  /** Runs a request of these screens. Undefined if it was canceled or has failed; `onFailure` then shows why. */
  const request = async <Result extends object>(
    send: () => Promise<Reply<Result>>,
    onEnd: (issue: string) => void,
  ): Promise<Result | undefined> => {
    if (page.isSettingUp || page.isBusy) return undefined;
    page.isSettingUp = true;
    try {
      const reply = await send();
      if (reply?.error === undefined && !reply?.cancelled && reply) return reply as Result;
      onEnd(reply?.cancelled ? '' : reply?.error || 'Please try again.');
    } catch (error) {
      onEnd(getMessage(error));
    } finally {
      page.isSettingUp = false;
    }
    return undefined;
  };

  const connect = async (provider: ProviderName): Promise<void> => {
    if (page.isSettingUp || page.isBusy) return;
    const isApi = provider === 'api';
    const choice: ConnectChoice = isApi
      ? { provider, service: service.value, endpoint: endpoint.value.trim(), key: key.value.trim() }
      : { provider };
    const title = isApi ? getServices()[service.value]?.title : displayNames[provider];
    showScreen('connecting');
    get('connectingTitle').replaceChildren(
      ...addBrandMark(title ?? '', { provider, service: service.value }),
    );
    get('status').textContent = isApi ? 'Loading models…' : 'Preparing sign-in…';
    reopen.hidden = true;
    stopSetup.disabled = false;
    stopSetup.focus();
    const connection = await request(
      () => creator.call('connect', choice),
      (issue) => {
        showScreen(isApi ? 'api' : 'providers');
        showIssue(issue);
        if (isApi) key.select();
        else get('providers').querySelector<HTMLElement>(`[data-provider=${provider}]`)?.focus();
      },
    );
    if (!connection) return;
    key.value = '';
    chooseModel(connection);
  };

  const goBack = async (): Promise<void> => {
    if (page.isSettingUp) return;
    if (!get('providers').hidden && page.account) return showChat();
    key.value = '';
    const isDone = await request(() => creator.call('back'), showIssue);
    if (isDone) showProviders();
  };

  const updateMode = (): void => {
    mode.textContent = auto.checked ? 'Auto' : 'Review';
  };

  for (const button of get('providers').querySelectorAll<HTMLElement>('[data-provider]')) {
    const provider = button.dataset['provider'] as ProviderName;
    button.prepend(...addBrandMark('', { provider }));
    button.addEventListener('click', () => {
      if (provider === 'api') showApiForm();
      else void connect(provider);
    });
  }
  service.addEventListener('change', updateDestination);
  endpoint.addEventListener('input', updateDestination);
  get('keys').addEventListener('click', async () => {
    try {
      await creator.call('keys', service.value);
      key.focus();
    } catch {
      showIssue('Could not open your browser. Check the default browser and try again.');
    }
  });
  get('api').addEventListener('submit', (event) => {
    event.preventDefault();
    void connect('api');
  });
  reopen.addEventListener('click', () => {
    creator.call('reopen').catch(() => showIssue('Check your default browser and try again.'));
  });
  stopSetup.addEventListener('click', () => {
    stopSetup.disabled = true;
    get('status').textContent = 'Cancelling…';
    void creator.call('cancel');
  });
  get('use').addEventListener('submit', async (event) => {
    event.preventDefault();
    const choice = {
      model: model.value,
      stream: input('stream').checked,
      remember: input('remember').checked,
    };
    const account = await request(() => creator.call('activate', choice), showIssue);
    if (!account) return;
    page.account = account;
    showChat();
  });
  back.addEventListener('click', () => void goBack());
  get('forget').addEventListener('click', async () => {
    if (!(await request(() => creator.call('forget'), showIssue))) return;
    page.account = null;
    showAccount();
    key.value = '';
    showProviders();
  });
  get('settings').addEventListener('click', () => {
    if (page.isBusy || page.isSettingUp) return;
    if (page.account) chooseModel(page.account);
    else showProviders();
  });
  mode.addEventListener('click', () => {
    auto.checked = !auto.checked;
    updateMode();
  });
  auto.addEventListener('change', updateMode);

  return {
    showChat,
    showAccount,
    showProviders,
    leave() {
      if (page.isSettingUp) return stopSetup.click();
      if (!page.account) return back.hidden ? undefined : back.click();
      void creator.call('back');
      showChat();
    },
    showStatus(text) {
      get('status').textContent = text;
    },
    setCanReopen(canReopen) {
      reopen.hidden = !canReopen;
    },
  };
}

/** Null for a base URL that no key may be sent to. */
function getHost(endpoint: string): string | null {
  if (!URL.canParse(endpoint)) return null;
  const { protocol, username, password, host } = new URL(endpoint);
  return protocol === 'https:' && !username && !password && !/[?#]/.test(endpoint) ? host : null;
}
