/*
 * Runs the requests of a leaderboard panel and keeps what it shows of them: whether a change is
 * under way, and the last failure. The caller passes run an action and a function that does the
 * work; the action picks the text for the log and the message for the user. A failed request ends
 * as false and a stored failure, not as a rejection. Fetching goes the same way but doesn't count
 * as a change.
 */
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { useEffect, useState } from 'react';

interface Texts {
  /** For the log. */
  problem: string;
  message: MessageDescriptor;
}

const update: Texts = {
  problem: 'An error occurred when updating leaderboard',
  message: msg('An error occurred when updating the leaderboard, please try again.'),
};

/** What the panel asks of the service, with the texts for a failure. */
const actions = {
  leaderboardsFetching: {
    problem: 'An error occurred when fetching leaderboards',
    message: msg('An error occurred when fetching the leaderboards, please close the dialog and reopen it.'),
  },
  leaderboardCreation: {
    problem: 'An error occurred when creating leaderboard',
    message: msg(
      'An error occurred when creating a new leaderboard, please close the dialog, come back and try again.',
    ),
  },
  leaderboardReset: {
    problem: 'An error occurred when resetting leaderboard',
    message: msg(
      'An error occurred when resetting the leaderboard, please close the dialog, come back and try again.',
    ),
  },
  leaderboardDeletion: {
    problem: 'An error occurred when deleting leaderboard',
    message: msg(
      'An error occurred when deleting the leaderboard, please close the dialog, come back and try again.',
    ),
  },
  entryDeletion: {
    problem: 'An error occurred when deleting entry',
    message: msg('An error occurred when deleting the entry, please try again.'),
  },
  leaderboardNameUpdate: update,
  leaderboardSortUpdate: update,
  leaderboardVisibilityUpdate: update,
  leaderboardAppearanceUpdate: update,
  leaderboardPlayerUnicityDisplayChoiceUpdate: update,
  leaderboardPrimaryUpdate: update,
} satisfies Record<string, Texts>;

/**
 * Follows the keys of the table, so a new action needs its texts there before it can be run.
 */
export type LeaderboardAction = keyof typeof actions;

export interface LeaderboardFailure {
  action: LeaderboardAction;
  message: string;
  /** The entry that couldn't be deleted. */
  entryId?: string;
}

const alreadyResetting = msg(
  'This leaderboard is already resetting, please wait a bit, close the dialog, come back and try again.',
);

/**
 * Status 409 means a conflict, which for a reset is one that is still going on. The message is
 * translated at the time of the failure and kept as plain text.
 */
const getMessage = (action: LeaderboardAction, error: unknown): string =>
  i18n._(
    action === 'leaderboardReset' && extractWebApiError(error)?.status === 409
      ? alreadyResetting
      : actions[action].message,
  );

/**
 * Callers have to look at isPending themselves before they start another change: run doesn't
 * refuse or queue any.
 */
export interface LeaderboardRequests {
  /** Something is being changed: nothing else can be until that has ended. */
  isPending: boolean;
  /** The last one. */
  failure: LeaderboardFailure | null;
  /** Returns whether the service did it. */
  run(action: LeaderboardAction, request: () => Promise<void>, entryId?: string): Promise<boolean>;
}

export function useLeaderboardRequests(onLoading?: (isLoading: boolean) => void): LeaderboardRequests {
  // A count rather than a flag: if two changes overlap, the end of the first leaves 1, and the
  // panel stays pending.
  const [changesCount, setChangesCount] = useState(0);
  const [failure, setFailure] = useState<LeaderboardFailure | null>(null);
  const isPending = changesCount > 0;
  // Stable, so that the effect runs when isPending changes and not whenever the caller passes a
  // new function. It also reports false once after the first render.
  const report = useStableCallback((isLoading: boolean) => onLoading?.(isLoading));
  useEffect(() => report(isPending), [report, isPending]);

  const run = useStableCallback(
    async (action: LeaderboardAction, request: () => Promise<void>, entryId?: string) => {
      // Adding 0 lets a fetch share the code below without ever making the panel pending.
      const change = action === 'leaderboardsFetching' ? 0 : 1;
      setChangesCount((count) => count + change);
      setFailure(null);
      try {
        await request();
        return true;
      } catch (error) {
        console.error(`${actions[action].problem}:`, error);
        setFailure({ action, message: getMessage(action, error), entryId });
        return false;
      } finally {
        // Runs after success and failure alike; otherwise one failed change would leave the panel
        // pending for good.
        setChangesCount((count) => count - change);
      }
    },
  );
  return { isPending, failure, run };
}
