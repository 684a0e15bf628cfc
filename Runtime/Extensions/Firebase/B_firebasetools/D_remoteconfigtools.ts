import firebase from '@firebase/app-compat';
import type {} from '@firebase/remote-config-compat';
import { addGameCompanion, type Variable } from '@runtime/engine';
import { firebaseTools } from './C_firebasetools';

/** Without a connection, the last values stay. */
const refresh = () => firebase.remoteConfig().fetchAndActivate();

addGameCompanion(() => void refresh());

let timer = 0;

firebaseTools['remoteConfig'] = {
  setAutoUpdateInterval(interval: number) {
    clearInterval(timer);
    if (interval > 0) timer = window.setInterval(refresh, Math.max(1000, interval));
  },
  setDefaultConfig(defaults: Variable) {
    const values = defaults.getChildNames().map((name) => [name, defaults.getChild(name).getValue()]);
    firebase.remoteConfig().defaultConfig = Object.fromEntries(values);
  },
};
