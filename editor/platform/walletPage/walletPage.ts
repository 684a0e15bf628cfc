/**
 * A page of its own, small and without the editor: a phone opens it with its wallet, and signs in the editor on the device
 * that shows the code. The code is in the fragment of the link, so no server's log has it.
 */
import { ProductConfig } from '@foundation/ProductConfig';
import { readShortAnswer } from '@runtime/wallets/readShortAnswer';
import {
  connectWallet,
  describeWalletError,
  signWalletMessage,
  watchWallets,
} from '@runtime/wallets/wallets';
import type { Wallet } from '@wallet-standard/base';
import type { SignInResult } from '../endpoints';
import { getMatchCode, isSignInCode } from '../platformNames';

const { platformApiUrl, webEditorUrl, walletBrowseUrls } = ProductConfig;
/** In milliseconds. */
const timeLimit = 18_000;

const find = (id: string): HTMLElement => document.getElementById(id)!;
const [request, choices, notice] = ['request', 'choices', 'notice'].map(find) as [
  HTMLElement,
  HTMLElement,
  HTMLElement,
];
const approve = find('approve') as HTMLButtonElement;
const say = (text: string): void => {
  notice.textContent = text;
};

/**
 * Stands in for any failure of the request or of reading its answer, so the user sees one message
 * instead of the browser's own. As it returns never, the awaited types stay as they are.
 */
const giveUp = (): never => {
  throw new Error('The platform cannot be reached. Check your connection and try again.');
};

/**
 * Without a token, the spread adds nothing and the request goes out without an Authorization
 * header. The time limit counts from the start of the request.
 */
async function postAuthRequest<Answer>(name: string, body: object, token?: string): Promise<Answer> {
  const response = await fetch(`${platformApiUrl}/v1/auth/${name}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(timeLimit),
  }).catch(giveUp);
  const answer = await readShortAnswer(response).catch(giveUp);
  // Comes after the answer is read, because a refusal carries its reason in the body.
  if (!response.ok) throw new Error(answer?.error?.message || 'Sign-in failed. Request a new code.');
  return answer;
}

/**
 * Asks the wallet twice, for the connection and for the signature, with a request to the platform
 * after each. A failure at any step rejects, and `run` shows it.
 */
async function signIn(wallet: Wallet): Promise<SignInResult> {
  say('Approve the connection in your wallet.');
  const connection = await connectWallet(wallet);
  const { address } = connection.account;
  const place = { domain: location.host, uri: `${location.origin}/` };
  const { message } = await postAuthRequest<{ message: string }>('nonce', {
    address,
    chainId: 101,
    ...place,
  });
  say('Sign the message in your wallet.');
  const signature = await signWalletMessage(connection, address, message);
  const result = await postAuthRequest<SignInResult>('verify', { message, signature });
  // The session must belong to the address that the user connected, as that is the one shown
  // before approval.
  if (result.wallet !== address) throw new Error('The active wallet changed. Try again.');
  return result;
}

/** Wallets of phones have browsers of their own. */
function makeLinksToWallets(): HTMLElement[] {
  return Object.entries(walletBrowseUrls).flatMap(([name, url]) => {
    // An entry without a URL yields an empty array, which `flatMap` drops.
    if (!url) return [];
    const link = document.createElement('a');
    const query = new URLSearchParams({ ref: location.origin });
    link.href = `${url}/${encodeURIComponent(location.href)}?${query}`;
    link.referrerPolicy = 'no-referrer';
    link.textContent = `Open in ${name}`;
    return link;
  });
}

/**
 * Leads from the choice of a wallet to the approval. `signedIn` carries the session between these
 * two clicks and also tells `showWallets` to leave the page alone.
 */
function start(code: string): void {
  let isBusy = false;
  let signedIn: SignInResult | null = null;

  /** One step at a time. */
  const run = async (step: () => Promise<void>, describe: (error: unknown) => string) => {
    // A click during a step is dropped, not queued. Failures are caught below, so `isBusy` is
    // reset after them too and the user can try again.
    if (isBusy) return;
    isBusy = true;
    await step().catch((error) => say(describe(error)));
    isBusy = false;
  };

  function showWallets(wallets: readonly Wallet[]): void {
    // Wallets can register while a step runs or after the sign-in. Drawing them then would
    // overwrite the current notice and bring back the buttons.
    if (isBusy || signedIn) return;
    say(wallets.length > 0 ? '' : 'Open this page inside a Solana wallet.');
    const buttons = wallets.map((wallet) => {
      const button = document.createElement('button');
      button.textContent = `Connect ${wallet.name}`;
      button.onclick = () =>
        run(async () => {
          signedIn = await signIn(wallet);
          choices.replaceChildren();
          approve.hidden = false;
          const { wallet: address } = signedIn;
          say(`Sign in as ${address.slice(0, 5)}…${address.slice(-5)} on the device showing this code?`);
        }, describeWalletError);
      return button;
    });
    choices.replaceChildren(...(buttons.length > 0 ? buttons : makeLinksToWallets()));
  }

  find('code').textContent = getMatchCode(code);
  request.hidden = false;
  const stopWatching = watchWallets(showWallets);

  // If this fails, `signedIn` is kept, so the button can be pressed again without another
  // signature.
  approve.onclick = () =>
    run(
      async () => {
        if (!signedIn) return;
        const { token } = signedIn;
        approve.disabled = true;
        try {
          await postAuthRequest('desktop/complete', { code }, token);
        } finally {
          approve.disabled = false;
        }
        // Has to end before `signedIn` is cleared, or a wallet that registers later would bring
        // the choices back.
        stopWatching();
        // Takes the used code out of the address, so a reload doesn't offer it again.
        // `replaceState` fires no `hashchange`, so the listener below doesn't reload the page.
        history.replaceState(null, '', location.pathname);
        request.hidden = true;
        say('Sign-in approved. Return to Kelvaro to finish.');
        // The other device has a session of its own.
        signedIn = null;
        // Not awaited, and its failure is ignored: the approval is already done and doesn't depend
        // on it.
        postAuthRequest('logout', {}, token).catch(() => {});
      },
      (error) => (error as Error).message || 'Sign-in failed. Please try again.',
    );
}

// A phone opens the link with a new code in the same tab.
addEventListener('hashchange', () => location.reload());
const code = location.hash.slice(1);
/**
 * Compares origins only, so a path in `webEditorUrl` makes no difference. The first check keeps an
 * unset value from reaching `new URL`, which would throw.
 */
const isOwnSite = !!webEditorUrl && new URL(webEditorUrl).origin === location.origin;
// Inside of another page, the user could be made to press the button without seeing it.
if (window === window.top && isOwnSite && platformApiUrl && isSignInCode(code)) start(code);
else say('Request a new sign-in code from the Kelvaro editor.');
