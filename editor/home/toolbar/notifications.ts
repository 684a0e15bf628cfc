/*
 * Turns a notification of the user into the kind, the text and the click target to show.
 * describeNotification branches on the type, reads the untyped data through small helpers, and
 * leaves the achievements to describeAchievement. An invitation gets no target: it carries the ids
 * and the email that are needed to answer it instead.
 */
import type { UserNotification } from '@editor/services/user';
import type { RouteArguments } from '@editor/workbench/RouterContext';
import { t } from '@foundation/i18n';
import { truncateText } from '@foundation/text/truncateText';

export interface TeamInvitation {
  teamId: string;
  notificationId: string;
  inviterEmail: string;
}

interface ShownNotification {
  kind: 'feedback' | 'achievement' | 'invitation';
  text: string;
  /** Where a click leads. */
  target?: RouteArguments;
  invitation?: TeamInvitation;
}

const longestComment = 25;
const longestName = 60;
/**
 * An empty game id adds no key at all: toDashboard('feedback', '') holds just the dialog and the
 * tab.
 */
const toDashboard = (tab: string, gameId?: string): RouteArguments => ({
  'initial-dialog': 'games-dashboard',
  ...(gameId && { 'game-id': gameId }),
  'games-dashboard-tab': tab,
});

/** Returns null for notifications that this version doesn't know, or that lack something. */
export function describeNotification({ id, type, data }: UserNotification): ShownNotification | null {
  // Any value that isn't a string, a missing one included, is read as an empty string, so the
  // callers below only have to test for emptiness.
  const read = (field: string) => (typeof data[field] === 'string' ? data[field] : '');
  const readName = (field: string) => truncateText(read(field), longestName);
  const [gameId, gameName] = [read('gameId'), readName('gameName')];
  if (type === 'one-game-feedback-received') {
    const player = readName('playerName');
    const introduction = player
      ? t('Player {0} left a feedback message on {1}: ', { 0: player, 1: gameName })
      : t('Your game {0} received a feedback message: ', { 0: gameName });
    const text = `${introduction}"${truncateText(read('comment'), longestComment)}"`;
    return { kind: 'feedback', text, target: toDashboard('feedback', gameId) };
  }
  if (type === 'multiple-game-feedback-received')
    return {
      kind: 'feedback',
      text: t('Your game {0} received {1} feedback messages', { 0: gameName, 1: Number(data['count']) }),
      target: toDashboard('feedback', gameId),
    };
  if (type === 'team-invitation') {
    const inviterEmail = read('inviterEmail');
    return {
      kind: 'invitation',
      text: t('{0} invited you to join a team.', { 0: inviterEmail }),
      invitation: { teamId: read('teamId'), notificationId: id, inviterEmail },
    };
  }
  if (type !== 'game-sessions-achievement') return null;
  // Passes an empty name when the id is missing, even if the name is there. An achievement of a
  // single game then gives null, as its link would have no game to open.
  const text = describeAchievement(data, gameId && gameName);
  // With a gameCount of 3, the analytics tab opens without a game, even if the data has a gameId.
  const target = toDashboard('analytics', data['gameCount'] === 1 ? gameId : undefined);
  return text ? { kind: 'achievement', text, target } : null;
}

/**
 * The order of the tests matters: a single game is named even when allGames is set too. A
 * gameCount of 3 without allGames and a sessionsCount of 1000 gives "3 of your games were played
 * more than 1000 times in total!".
 */
function describeAchievement(data: UserNotification['data'], gameName: string): string | null {
  const { gameCount, allGames } = data;
  const sessionsCount = Number(data['sessionsCount']);
  if (gameCount === 1)
    return gameName
      ? t('Your game {0} was played more than {1} times!', { 0: gameName, 1: sessionsCount })
      : null;
  if (allGames) return t('All your games were played more than {0} times in total!', { 0: sessionsCount });
  // Also false for undefined and for a number sent as a string, so '3' gives null.
  return Number.isInteger(gameCount)
    ? t('{gameCount} of your games were played more than {0} times in total!', {
        gameCount,
        0: sessionsCount,
      })
    : null;
}
