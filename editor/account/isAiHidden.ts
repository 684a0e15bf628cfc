import type { AuthenticatedUserState } from './AuthenticatedUserContext';

/** Teachers can take AI from their students: the assistant, and whatever leads to one of their own. */
export const isAiHidden = ({ limits }: AuthenticatedUserState): boolean =>
  !!limits?.capabilities.classrooms?.hideAskAi;
