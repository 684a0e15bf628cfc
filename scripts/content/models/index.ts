import { airfield } from './airfield';
import { arena } from './arena';
import type { Model } from './Model';

/** Every 3D model that games can use, by the name of its file. */
export const models: Readonly<Record<string, Model>> = { ...airfield, ...arena };
