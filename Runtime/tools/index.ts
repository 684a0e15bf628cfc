import * as functions from './functions';
import * as input from './input';
import * as objects from './objects';
import * as scene from './scene';
import * as time from './time';
import * as variables from './variables';

/** The functions that instructions name, by topic. Extensions add topics of their own. */
export const evtTools: Record<string, object> & {
  functions: typeof functions;
  input: typeof input;
  objects: typeof objects;
  scene: typeof scene;
  time: typeof time;
  variables: typeof variables;
} = { functions, input, objects, scene, time, variables };
