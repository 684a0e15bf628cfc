import type { Project } from '@core/library';
import type { PlatformGame } from '@editor/platform/endpoints';
import { getGamePageUrl } from '@editor/platform/launch/launchpad';
import { type PlatformApiClient, PlatformApiError } from '@editor/platform/PlatformApiClient';
import { isPlatformGameId } from '@editor/platform/platformNames';
import { getPlatformSession } from '@editor/platform/platformSession';
import { getProjectGame, setProjectGame } from '@editor/platform/projectGame';
import { edit } from '@editor/project/edits/edit';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { mostArchiveBytes, uploadPublication } from './uploadPublication';

const longestName = 80;

interface Publishing {
  api: PlatformApiClient;
  project: Project;
  onStatus(status: string): void;
  /** Whether the project may become that game, which players may have already. */
  mayPublishAs(game: PlatformGame): Promise<boolean>;
  /** Resolves with nothing when the project wasn't saved. */
  onSaveProject(): Promise<unknown>;
  buildArchive(): Promise<Blob>;
}

/** When the platform can't tell, the game counts as published. */
export const isGamePublished = (api: PlatformApiClient, gameId: string): Promise<boolean> =>
  api.getPublication(gameId).then(
    (publication) => !!publication?.website,
    (error) => !(error instanceof PlatformApiError && error.status === 404),
  );

/**
 * Puts the game on the platform's website, and returns the URL of its page, which stays the same. Returns null when the
 * user doesn't want that after all.
 */
export async function publishGame({
  api,
  project,
  onStatus,
  mayPublishAs,
  onSaveProject,
  buildArchive,
}: Publishing): Promise<string | null> {
  onStatus(t('Checking ownership…'));
  const session = getPlatformSession(api.baseUrl);
  if (!session) throw new Error(t('Sign in with the creator wallet first.'));
  const known = getProjectGame(project);
  if (known.gameId && (!isPlatformGameId(known.gameId) || (known.apiUrl && known.apiUrl !== api.baseUrl)))
    throw new Error(t('Check the game ID and platform in Game properties > Blockchain.'));

  const game = known.gameId
    ? await api.getGame(known.gameId)
    : await api.registerGame(session.token, {
        name: (project.getName() || 'Untitled game').slice(0, longestName),
        projectUuid: project.getProjectUuid(),
      });
  if (game.creator !== session.wallet) throw new Error(t('Only the creator wallet can publish this game.'));
  if (!(await mayPublishAs(game))) return null;
  if (!known.gameId || !known.apiUrl) {
    edit({ kind: 'properties', place: { project } }, () =>
      setProjectGame(project, { gameId: game.id, apiUrl: api.baseUrl }),
    );
    // Without its id, the project could never change the page again.
    if (!(await onSaveProject())) throw new Error(t('Save the project first, then publish it.'));
  }

  const archive = await buildArchive();
  if (archive.size > mostArchiveBytes) throw new Error(t('Reduce assets to fit a 32 MiB web archive.'));
  const showPercent = (percent: number) => onStatus(t('Uploading {percent}%', { percent }));
  showPercent(0);
  const { website } = await uploadPublication({
    gameId: game.id,
    session,
    archive,
    onProgress: showPercent,
    onFinish: () => onStatus(t('Publishing to {host}…', { host: getWebsiteHost() })),
  });
  if (website !== getGamePageUrl(game.id)) throw new Error(t('Unexpected game URL.'));
  return website;
}

export const getWebsiteHost = (): string => new URL(ProductConfig.websiteUrl).host;
