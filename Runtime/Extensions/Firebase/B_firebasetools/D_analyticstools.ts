import type {} from '@firebase/analytics-compat';
import firebase from '@firebase/app-compat';
import { firebaseTools } from './C_firebasetools';

/** A JSON object is passed on with its fields, and any other text as one. */
function readData(text: string): Record<string, unknown> {
  if (!text) return {};
  try {
    const data: unknown = JSON.parse(text);
    if (data && typeof data === 'object' && !Array.isArray(data)) return { ...data };
  } catch {}
  return { data: text };
}

firebaseTools['analytics'] = {
  log: (name: string, data: string) => firebase.analytics().logEvent(name, readData(data)),
  setUserID: (id: string) => firebase.analytics().setUserId(id),
  setProperty: (name: string, value: string) => firebase.analytics().setUserProperties({ [name]: value }),
};
