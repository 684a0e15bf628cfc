/** What the local services serve beside the endpoints of the web APIs: the sign-in service, files, pages. */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { showSignInPage } from './authorization';
import { serveAssetsDatabase, servePrivateAssets, servePublicAssets } from './files';
import { serveAiFiles } from './generation';
import { answerIdentityRequest, type IdentityCallName, showMailPage } from './identity';
import type { State } from './state';
import { showAvatar, showUserPage } from './website';

export interface HostedRequest {
  request: IncomingMessage;
  response: ServerResponse;
  url: URL;
  state: State;
  /** Where this server is. */
  siteUrl: string;
  readBody(): Promise<Buffer>;
  /** Makes the call fail if a test wants that. Returns whether it did. */
  fail(call: IdentityCallName): boolean;
  sendJson(status: number, data: unknown): void;
  /** The content of the page's body. */
  sendHtml(status: number, content: string): void;
}

/** By the beginning of the path. */
export const hosts: Record<string, (request: HostedRequest) => void | Promise<void>> = {
  '/identitytoolkit.googleapis.com/': answerIdentityRequest,
  '/securetoken.googleapis.com/': answerIdentityRequest,
  '/avatar/': showAvatar,
  '/files/assets-database/': serveAssetsDatabase,
  '/files/private-assets/': servePrivateAssets,
  '/files/public-assets/': servePublicAssets,
  '/files/ai/': serveAiFiles,
  '/mail': showMailPage,
  '/sign-in': showSignInPage,
  '/website/': showUserPage,
};
