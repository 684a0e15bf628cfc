import * as modularAPIs from '@firebase/app';
import firebase from '@firebase/app-compat';
import { addGameCompanion, reportError } from '@runtime/engine';
import { readConfiguration } from './internal/readConfiguration';

// Events call the SDK by its global name, and the scripts of the services find its core there.
Object.assign(globalThis, { firebase });
Object.assign((firebase as unknown as { INTERNAL: object }).INTERNAL, { modularAPIs });

addGameCompanion(({ game }) => {
  const text = game.getExtensionProperty('Firebase', 'FirebaseConfig');
  if (!text.trim() || firebase.apps.length > 0) return;
  const configuration = readConfiguration(text);
  if (configuration) firebase.initializeApp(configuration);
  else reportError("The project's Firebase configuration has no apiKey: copy it from the Firebase console.");
});

type Service = (...parameters: unknown[]) => object;
type Functions = Record<string, (...parameters: unknown[]) => Promise<unknown>>;

/** Actions call these functions of the SDK directly, and nobody else would handle their failures. */
function handleFailures(service: object, names: readonly string[]): void {
  const functions = service as Functions;
  for (const name of names) {
    if (Object.hasOwn(functions, name)) continue;
    const call = functions[name]!;
    functions[name] = (...parameters) =>
      call.apply(service, parameters).catch((error) => console.warn(`Firebase: ${error.message}`));
  }
}

/**
 * Without a whole configuration, a service of the SDK throws whatever is asked of it, and the game would skip all events
 * after that. `empty` answers instead.
 */
export function guardFirebaseService(
  name: string,
  empty: object,
  calledByEvents: readonly string[] = [],
): void {
  const services = firebase as unknown as Record<string, Service>;
  const getService = services[name]!;
  const getGuarded: Service = (...parameters) => {
    if (firebase.apps.length === 0) return empty;
    try {
      const service = getService(...parameters);
      handleFailures(service, calledByEvents);
      return service;
    } catch (error) {
      reportError(`Firebase ${name} can't start: the game's configuration may be incomplete.`, error);
      return empty;
    }
  };
  services[name] = Object.assign(getGuarded, getService);
}
