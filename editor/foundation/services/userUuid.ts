import { newUuid } from '@core/tables/uuid';

/** An anonymous user id, by which a store recognises a buyer who isn't signed in. */
const storageKey = 'vn-user-uuid';
let userUuid: string | null = null;

export function getUserUuid(): string {
  userUuid ??= readStoredUuid();
  return userUuid || resetUserUuid();
}

function readStoredUuid(): string | null {
  try {
    return localStorage.getItem(storageKey);
  } catch (error) {
    console.warn('Unable to load stored user UUID', error);
    return null;
  }
}

function resetUserUuid(): string {
  userUuid = newUuid();
  try {
    localStorage.setItem(storageKey, userUuid);
  } catch (error) {
    console.warn('Unable to save a new user UUID', error);
  }
  return userUuid;
}
