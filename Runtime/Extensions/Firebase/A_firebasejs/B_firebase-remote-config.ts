import '@firebase/remote-config-compat';
import { guardFirebaseService } from './A_firebase-base';

const empty = {
  settings: {},
  defaultConfig: {} as Record<string, unknown>,
  getString: (name: string) => String(empty.defaultConfig[name] ?? ''),
  getNumber: (name: string) => Number(empty.defaultConfig[name]) || 0,
  fetchAndActivate: async () => false,
};
guardFirebaseService('remoteConfig', empty, ['fetchAndActivate']);
