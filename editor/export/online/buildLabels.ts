import type { Build } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import { getBuildClock } from './buildClock';

/** As in "2024-05-01 10:20:30", in local time. */
export function formatBuildDate(time: number): string {
  const date = new Date(time);
  const local = new Date(time - date.getTimezoneOffset() * 60_000);
  return local.toISOString().slice(0, 19).replace('T', ' ');
}

/** The build's name, or one made from the game's name and the date. */
export function getBuildLabel({ name, updatedAt = 0 }: Build, { gameName }: Pick<Game, 'gameName'>): string {
  if (name) return name;
  const start = gameName.toLowerCase().replaceAll(' ', '-').slice(0, 30);
  return `${start}-${formatBuildDate(updatedAt).replace(/[ :]/g, '-')}`;
}

const dayInMs = 24 * 3600 * 1000;

/** The service removes packages after a week, and keeps web games. */
export const isOldBuild = ({ type, updatedAt = 0 }: Build): boolean =>
  type !== 'web-build' && Math.floor((getBuildClock() - updatedAt) / dayInMs) > 6;
