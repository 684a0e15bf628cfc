import firebase from '@firebase/app-compat';
import '@firebase/remote-config-compat';
import { addGameCompanion } from '@runtime/engine';
import { guardFirebaseService } from './A_firebase-base';

const empty = {
  settings: {},
  defaultConfig: {} as Record<string, unknown>,
  getString: (name: string) => String(empty.defaultConfig[name] ?? ''),
  getNumber: (name: string) => Number(empty.defaultConfig[name]) || 0,
  fetchAndActivate: async () => false,
};
guardFirebaseService('remoteConfig', empty, ['fetchAndActivate']);

// The SDK would answer from its cache for 12 hours, also when events ask for the settings of now.
addGameCompanion(() => {
  firebase.remoteConfig().settings.minimumFetchIntervalMillis = 0;
});
