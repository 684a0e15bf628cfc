/** What players say about games. */
import type { GameComment, playApi } from '@editor/services/play';
import { type Handlers, refuse } from '../handlers';
import { people } from '../people';
import { getOwnedGame } from './game';

interface FeedbackState {
  /** Newest first. */
  comments: GameComment[];
}

/**
 * Short and long texts, one without words and one with a line break, for the editor to show.
 */
const texts = [
  'The jump feels great, but the last level is too hard.',
  'I lost my progress when I closed the page.',
  '',
  'The robots are so cute!\nMore of them, please.',
  'The music stops after the second level. Apart from that, it is one of the best small games that I have played for a long time: thank you for it!',
];

/**
 * Remainders of the index mix the optional fields. Number 9 has a player and "ada-build-1", but
 * neither contact nor ratings; it was written 470 hours ago and processed 9 hours ago. Number 13
 * names a deleted build.
 */
const makeComment = (index: number): GameComment => ({
  id: `ada-comment-${index}`,
  gameId: 'ada-game-1',
  type: 'FEEDBACK',
  text: texts[index % texts.length],
  ...(index % 3 === 0 && { playerId: people.ben.id, playerName: people.ben.username }),
  ...(index % 5 === 1 && { contact: 'player@example.org' }),
  ...(index % 4 === 1 && { buildId: index % 8 === 1 ? 'ada-build-1' : 'deleted-build' }),
  ...(index % 2 === 0 && {
    ratings: {
      version: 1,
      sound: 4 + (index % 5),
      visuals: 6 + (index % 4),
      fun: 5 + (index % 6),
      easeOfUse: 3 + (index % 7),
    },
  }),
  createdAt: new Date(Date.now() - (20 + index * 50) * 3_600_000).toISOString(),
  ...(index > 4 && { processedAt: new Date(Date.now() - index * 3_600_000).toISOString() }),
});

/**
 * A higher index is an older comment, which gives the order that the state promises.
 */
export const seedFeedback = (): FeedbackState => ({
  comments: Array.from({ length: 24 }, (_, index) => makeComment(index)),
});

export const feedbackHandlers: Pick<
  Handlers<typeof playApi>,
  'GET /game/:id/comment' | 'PATCH /game/:id/comment/:commentId'
> = {
  'GET /game/:id/comment'({ path, query, userId, state }) {
    const { id } = getOwnedGame(state, path.id, userId);
    return state.comments.filter(({ gameId, type }) => gameId === id && type === query.type);
  },
  'PATCH /game/:id/comment/:commentId'({ path, body, userId, state }) {
    const { id } = getOwnedGame(state, path.id, userId);
    // The game has to match too, or the owner of one game could change comments on another.
    const comment = state.comments.find((each) => each.gameId === id && each.id === path.commentId);
    if (!comment) refuse(404);
    // Three cases: true sets the time to now, false clears it, and a body without it changes
    // nothing.
    if (body.processed !== undefined)
      comment.processedAt = body.processed ? new Date().toISOString() : undefined;
    if (body.qualityRating) comment.qualityRatingPerRole = { owner: body.qualityRating };
    return comment;
  },
};
