/** Coins: made on the outside launchpad, and linked to a game by whoever controls them. */

import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { tokenEndpoints } from '@editor/platform/endpoints';
import { refuse, type Sent } from '../handlers';
import { type Coin, settle } from './chain';
import { getOwnGame, unlinkToken } from './games';
import type { PlatformHandlers } from './handlers';
import { needTransactions, prepareForCreator } from './pools';
import { getWebsite } from './publications';
import { isSignedBy, makeSigner } from './signatures';
import type { GameRecord } from './state';

/**
 * The launch route writes the game's page into each coin it prepares, so having a website at all
 * marks a coin as made there.
 */
const isFromLaunchpad = ({ website }: Coin) => website !== undefined;

type CheckRoute = 'POST /v1/games/:gameId/token/check';
type CheckRequest = Sent<CheckRoute, (typeof tokenEndpoints)[CheckRoute]>['body'];

/**
 * Returns the first problem found, or null when the coin may be linked. Coins without a website
 * pass unless the request sets kovaOnly, and the creation signature is compared only if one was
 * sent.
 */
function findProblem(
  { creationSignature, kovaOnly }: CheckRequest,
  siteUrl: string,
  game: GameRecord,
  coin: Coin,
): string | null {
  if (kovaOnly && !isFromLaunchpad(coin)) return 'This token was not made on the launchpad.';
  if (isFromLaunchpad(coin) && coin.website !== getWebsite(siteUrl, game.id))
    return 'This coin names another website than the page of this game.';
  if (creationSignature !== undefined && creationSignature !== coin.creationSignature)
    return 'This is not the signature of the transaction that made the token.';
  return null;
}

/** In place of the outside launchpad. Returns false for other pages. */
export function serveLaunchpad({ url }: IncomingMessage, response: ServerResponse): boolean {
  // Compares the whole URL, so /create with a query string is not answered here.
  if (url !== '/create') return false;
  response
    .writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' })
    .end(
      '<h1>Launchpad</h1>With the local platform, coins are made in the editor: review yours in a wallet there.',
    );
  return true;
}

export const tokenHandlers: PlatformHandlers<typeof tokenEndpoints> = {
  'GET /v1/launchpads/kova/:network'({ path, state }) {
    if (path.network !== 'solana') return { available: false, reason: 'Coins are made on Solana.' };
    return state.areTransactionsPaused
      ? { available: false, reason: 'Launches are paused right now.' }
      : { available: true };
  },
  'POST /v1/games/:gameId/token/launch'(call) {
    const game = getOwnGame(call);
    // The coin will name the game's page as its website, so the page has to exist first.
    if (!call.state.publications.has(game.id)) refuse(409, 'not_published');
    const website = getWebsite(call.siteUrl, game.id);
    const { name, symbol, image } = call.body;
    // Without a name or a symbol the answer only points to the launchpad's page. With both, the
    // same route prepares the transaction that makes the coin.
    if (!name || !symbol) return { website, url: `${call.siteUrl}/create` };
    if (!image?.startsWith('data:image/')) refuse(400, 'bad_image');
    needTransactions(call, game);
    const mint = makeSigner().address;
    // The supply counts the smallest units: 10^15 with 6 decimals is 1,000,000,000 whole coins.
    // Preparing this doesn't link the coin; the check and the signed proof still have to follow.
    const { transaction } = prepareForCreator(call, `Create the coin ${symbol}`, {
      do: 'create coin',
      mint,
      creator: game.creator,
      name,
      symbol,
      decimals: 6,
      supply: String(10n ** 15n),
      website,
    });
    return { website, mint, transaction, metadata: { website } };
  },
  'POST /v1/games/:gameId/token/check'(call) {
    const game = getOwnGame(call);
    const chain = call.state.chains[game.network];
    settle(chain);
    const coin = chain.coins.get(call.body.address) ?? refuse(404, 'no_such_token');
    // The coin's creator has to sign the proof, and that may be another wallet than the game's
    // creator. The answer says so in signerIsYou.
    const { mint: address, name, symbol, decimals, creator: signer } = coin;
    const result = {
      token: { address, name, symbol, decimals },
      source: isFromLaunchpad(coin) ? 'kova' : 'spl',
      launcherKind: isFromLaunchpad(coin) ? 'creator' : 'mint-authority',
    };
    const problem = findProblem(call.body, call.siteUrl, game, coin);
    // A problem is part of a normal answer, next to what was found about the token. No nonce is
    // made, so the token can't be linked from here.
    if (problem) return { ...result, problem: { message: problem } };
    const nonce = randomUUID();
    const message = `${new URL(call.siteUrl).host}, the games platform, asks you to link a token to a game.

Token: ${name} (${address})
Game: ${game.name} (${game.id})
Wallet: ${signer}

This sends nothing and costs nothing.
Nonce: ${nonce}`;
    // The whole message is kept, because the signature is later checked against exactly these
    // bytes. The token is kept too: linking uses this record, not details sent by the client.
    call.state.tokenProofs.set(nonce, {
      gameId: game.id,
      signer,
      message,
      token: { ...result.token, source: result.source },
    });
    return { ...result, proof: { signer, signerIsYou: signer === game.creator, nonce, message } };
  },
  'PUT /v1/games/:gameId/token'(call) {
    const game = getOwnGame(call);
    const { address, nonce, signature } = call.body;
    const proof = call.state.tokenProofs.get(nonce);
    // A nonce holds for one game and one token address. One that is unknown or already used gets
    // the same answer, "expired".
    if (!proof || proof.gameId !== game.id || proof.token.address !== address) refuse(400, 'expired');
    if (!isSignedBy(proof.signer, Buffer.from(proof.message), signature)) refuse(400, 'bad_signature');
    // Deleted only after the signature was accepted: a bad signature leaves the nonce for another
    // try, and a good one uses it up.
    call.state.tokenProofs.delete(nonce);
    game.token = proof.token;
  },
  'DELETE /v1/games/:gameId/token': (call) => unlinkToken(getOwnGame(call)),
};
