import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';

/** Schools can hide from their students what must be paid for. */
export const useAreSalesHidden = (): boolean =>
  useAuthenticatedUser(({ limits }) => limits?.capabilities.classrooms?.hidePremiumProducts ?? false);
