/** What the local services serve beside the endpoints of the web APIs: the sign-in service, files, pages. */
import { recordSession } from '../api/analytics';
import { serveGamePicture } from '../api/game';
import { serveAiFiles } from '../api/generation';
import { serveLesson, showTutorial } from '../api/learning';
import { showCheckout } from '../api/shop';
import type { Exchange } from '../server';
import type { State } from '../state';
import { showSignInPage } from './authorization';
import { type BuildFileCallName, keepArchive, playInstantBuild, serveArtifact } from './buildFiles';
import { showEmbeddedPage } from './embeddedPages';
import {
  serveAssetsDatabase,
  serveExamples,
  serveModelPictures,
  servePrivateAssets,
  servePrivateGameTemplates,
  servePublicAssets,
  serveStoreResources,
} from './files';
import { answerIdentityRequest, type IdentityCallName, showMailPage } from './identity';
import { servePreviewPage } from './previewPages';
import { answerFileRequest, type FileCallName } from './projectFiles';
import { showVideo } from './videos';
import { showAvatar, showGamePage, showUserPage } from './website';

/** What tests can make fail, beside endpoints. */
export type HostCallName = IdentityCallName | FileCallName | BuildFileCallName;

/**
 * The one argument of all handlers in hosts, each of which picks the members it needs: showVideo
 * takes three, answerIdentityRequest six. The handlers get the whole URL, not the rest after their
 * key. Those for files and for the website therefore take their prefix off url.pathname
 * themselves, and a key that changes in hosts has to change in its handler, too. Otherwise replace
 * finds nothing to remove, and splitPath returns an empty first segment instead of a slug or an
 * id.
 */
export interface HostedRequest extends Exchange<HostCallName> {
  /**
   * Handlers change this object in place, and later requests depend on it: a preview page that a
   * PUT stored is what the next GET sends, and the code of an e-mail lives here until its link is
   * used. Replacing a map instead of changing it would cut off whoever still holds the old one.
   */
  state: State;
  /** The content of the page's body. */
  sendHtml(status: number, content: string): void;
}

/** By the beginning of the path. */
export const hosts: Record<string, (request: HostedRequest) => void | Promise<void>> = {
  '/identitytoolkit.googleapis.com/': answerIdentityRequest,
  '/securetoken.googleapis.com/': answerIdentityRequest,
  '/avatar/': showAvatar,
  '/files/assets-database/': serveAssetsDatabase,
  '/files/examples/': serveExamples,
  '/files/private-assets/': servePrivateAssets,
  '/files/private-game-templates/': servePrivateGameTemplates,
  '/files/public-assets/': servePublicAssets,
  '/files/game-archives/': keepArchive,
  '/files/builds/': serveArtifact,
  '/files/store-resources/': serveStoreResources,
  '/files/model-pictures/': serveModelPictures,
  '/files/ai/': serveAiFiles,
  '/files/project-resources/': answerFileRequest,
  '/files/game-previews/': servePreviewPage,
  '/files/game-pictures/': serveGamePicture,
  '/files/lessons/': serveLesson,
  '/mail': showMailPage,
  '/shop/purchase/action/redirect-to-checkout': showCheckout,
  '/shop/purchase/action/redirect-to-stripe-checkout': showCheckout,
  '/sign-in': showSignInPage,
  '/website/instant-builds/': playInstantBuild,
  '/tutorials/': showTutorial,
  '/videos/': showVideo,
  '/website/app-embedded/': showEmbeddedPage,
  '/website/games/': showGamePage,
  '/website/played/': recordSession,
  '/website/': showUserPage,
};
