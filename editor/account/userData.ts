import type { Session } from '@editor/services/makeServiceClient';
import { usageApi } from '@editor/services/usage';

/**
 * What the editor loads about the signed-in user: a row for each field of `AuthenticatedUserState`. All of them are null
 * until their answer arrives, and again when the user signs out.
 */
export const userDataLoads = {
  /** Quotas, credits, and what the user may do. */
  limits: (session: Session) => usageApi('GET /limits', { session }),
};

export type UserDataField = keyof typeof userDataLoads;
export type UserData = {
  [Field in UserDataField]: Awaited<ReturnType<(typeof userDataLoads)[Field]>> | null;
};

export const userDataFields = Object.keys(userDataLoads) as UserDataField[];
export const noUserData = Object.fromEntries(userDataFields.map((field) => [field, null])) as UserData;
