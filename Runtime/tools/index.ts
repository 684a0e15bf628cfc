import * as camera from './camera';
import * as functions from './functions';
import * as input from './input';
import * as lists from './lists';
import * as math from './math';
import * as objects from './objects';
import * as scene from './scene';
import * as sound from './sound';
import * as storage from './storage';
import * as text from './text';
import * as time from './time';
import * as variables from './variables';
import * as window from './window';

const builtIn = {
  camera,
  functions,
  input,
  lists,
  math,
  objects,
  scene,
  sound,
  storage,
  text,
  time,
  variables,
  window,
};

/** The functions that instructions name, by topic. Extensions add topics of their own. */
export const evtTools: typeof builtIn & Record<string, object> = { ...builtIn };
