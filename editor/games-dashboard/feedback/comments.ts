/** How the comments of players are filtered and grouped. */
import type { Build } from '@editor/services/build';
import type { FeedbackRatings, GameComment } from '@editor/services/play';
import { i18n, t } from '@foundation/i18n';
import { shortenUuidForDisplay } from '@foundation/text/shortenUuidForDisplay';

/** The filter for what was left on the game's own page, and not on that of an export. */
export const gamePage = 'game-only';

export interface CommentFilter {
  /** Empty for all, `gamePage`, or the id of a build. */
  place: string;
  isUnreadOnly: boolean;
}

export const filterComments = (
  comments: readonly GameComment[],
  { place, isUnreadOnly }: CommentFilter,
): GameComment[] =>
  comments.filter(
    ({ buildId, processedAt }) =>
      (!place || (buildId || gamePage) === place) && !(isUnreadOnly && processedAt),
  );

export type Grouping = 'month' | 'export';

export interface CommentGroup {
  key: string;
  comments: GameComment[];
}

const getMonth = ({ createdAt }: GameComment): string =>
  new Date(createdAt).toLocaleDateString(i18n.locale, { month: 'long', year: 'numeric' });

/** Groups come in the order of their first comments. */
export function groupComments(comments: readonly GameComment[], grouping: Grouping): CommentGroup[] {
  const groups = new Map<string, GameComment[]>();
  for (const comment of comments) {
    const key = grouping === 'month' ? getMonth(comment) : comment.buildId || gamePage;
    groups.set(key, [...(groups.get(key) ?? []), comment]);
  }
  return [...groups].map(([key, members]) => ({ key, comments: members }));
}

/** An export, as far as it is known: without a name before the exports have loaded, or once it was deleted. */
export type CommentedBuild = Pick<Build, 'id' | 'name'> & { isDeleted?: boolean };

export const findBuild = (id: string, builds: readonly Build[] | null): CommentedBuild =>
  builds ? (builds.find((build) => build.id === id) ?? { id, isDeleted: true }) : { id };

const longestName = 15;

/** "Spring update (1f0c3a52-...)", or the id alone. */
export function getBuildLabel({ id, name, isDeleted }: CommentedBuild, { shorten = false } = {}): string {
  const shortId = shortenUuidForDisplay(id);
  if (isDeleted) return `${shortId} ${t('(deleted)')}`;
  if (!name) return shortId;
  const shownName = shorten && name.length > longestName ? `${name.slice(0, longestName)}...` : name;
  return `${shownName} (${shortId})`;
}

export interface RatingRow {
  key: string;
  label: string;
  /** From 0 to 10. */
  value: number;
}

/** Ratings of a later version may mean something else. */
const hasKnownRatings = (comment: GameComment): boolean => comment.ratings?.version === 1;

const makeRatingRows = ({ sound, visuals, fun, easeOfUse }: FeedbackRatings): RatingRow[] => [
  { key: 'rating-sound', label: t('Sound'), value: sound },
  { key: 'rating-visuals', label: t('Visuals'), value: visuals },
  { key: 'rating-fun', label: t('Fun'), value: fun },
  { key: 'rating-ease-of-use', label: t('Ease of use'), value: easeOfUse },
];

export const getRatingRows = (comment: GameComment): RatingRow[] =>
  comment.ratings && hasKnownRatings(comment) ? makeRatingRows(comment.ratings) : [];

/** The mean of each rating. Empty when nobody has rated the game. */
export function getAverageRatingRows(comments: readonly GameComment[]): RatingRow[] {
  const ratings = comments.filter(hasKnownRatings).map((comment) => comment.ratings!);
  const getMean = (field: keyof FeedbackRatings): number =>
    ratings.reduce((sum, rating) => sum + rating[field], 0) / ratings.length;
  return ratings.length === 0
    ? []
    : makeRatingRows({
        sound: getMean('sound'),
        visuals: getMean('visuals'),
        fun: getMean('fun'),
        easeOfUse: getMean('easeOfUse'),
      });
}
