/** What a project remembers of its game on the games platform. The game itself reads it, too, when it has a wallet. */
import type { Project } from '@core/library';

export interface ProjectGame {
  gameId: string;
  /** The platform that knows the id. */
  apiUrl: string;
}

export function getProjectGame(project: Project): ProjectGame {
  const properties = project.getExtensionProperties();
  return {
    gameId: properties.getValue('Blockchain', 'GameId').trim(),
    apiUrl: properties.getValue('Blockchain', 'ApiUrl').trim().replace(/\/+$/, ''),
  };
}

export function setProjectGame(project: Project, { gameId, apiUrl }: ProjectGame): void {
  const properties = project.getExtensionProperties();
  properties.setValue('Blockchain', 'GameId', gameId);
  properties.setValue('Blockchain', 'ApiUrl', apiUrl);
}

/** Makes another game of the project: otherwise, publishing it would replace the one that it was made from. */
export function becomeNewGame(project: Project): void {
  project.resetProjectUuid();
  const { gameId, apiUrl } = getProjectGame(project);
  if (gameId || apiUrl) setProjectGame(project, { gameId: '', apiUrl: '' });
}
