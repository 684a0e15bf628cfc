/*
 * Turns a failed save to the cloud into the message that the user reads. Code that has stored the
 * changes locally marks the error object as kept, and the message then adds that promise to the
 * reason. The mark belongs to the object and not to its text, so the same error has to reach
 * `getCloudWriteErrorMessage` unwrapped.
 */
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { extractWebApiError, getFailureText, NotLoggedInError } from '@foundation/services/WebApiError';

/** A version was downloaded, but no project can be read from it. The frame then looks for an older one. */
export class CloudProjectReadingError extends Error {
  override name = 'CloudProjectReadingError';
}

/** Failures of saves whose changes are kept on this computer. */
const keptFailures = new WeakSet<object>();
/**
 * Anything can be thrown, but a WeakSet takes no primitives. `Object()` returns an object as it is
 * and wraps the rest, so a thrown string causes no second error here.
 */
export const noteAsKept = (failure: unknown): void => void keptFailures.add(Object(failure));
export const forgetAsKept = (failure: unknown): void => void keptFailures.delete(Object(failure));

function getReason(error: Error): MessageDescriptor {
  const refusal = extractWebApiError(error);
  // Comes before the statuses, so that the limit is named whatever status the refusal has.
  if (refusal?.code === 'project-creation/too-many-projects')
    return msg(
      "You've reached the limit of cloud projects you can have. Delete some existing cloud projects of yours before trying again.",
    );
  if (refusal?.status === 401 || error instanceof NotLoggedInError)
    return msg('You are no longer logged in. Log in, then save again.');
  if (refusal?.status === 403)
    return msg("You don't have permissions to save this project. Please choose another location.");
  if (refusal?.status === 404)
    return msg('This project is no longer in the cloud. Save it to another location.');
  return msg('An error occurred when saving the project. {reason}', { reason: getFailureText(error) });
}

/**
 * The reason is translated first, because it is filled into another message as plain text.
 */
export const getCloudWriteErrorMessage = (error: Error): MessageDescriptor =>
  keptFailures.has(error)
    ? msg('{reason} Until then, your changes are kept on this computer.', {
        reason: i18n._(getReason(error)),
      })
    : getReason(error);
