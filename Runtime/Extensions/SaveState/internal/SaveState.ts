import type { InstanceData, LayerData, VariableData } from '@core/tables/savedFormat';
import type { EventHashes, RuntimeGame, RuntimeScene, Variable, VariablesContainer } from '@runtime/engine';
import type { SavedPlayback } from '@runtime/sounds/SoundManager';
import type { Encoded, SavedFields } from '../../internal/savedFields';

export interface SavedVariable {
  name: string;
  /** The names that lead to a child with profiles of its own: it isn't in the value of the whole. */
  path?: string[];
  value: Encoded;
  /** What the project gave it. Older saves don't say. */
  initial?: Encoded;
  /** Only when it has its own. */
  profiles?: string[];
}
/** By the keys of `getContainers`. */
export type SavedVariables = Record<string, SavedVariable[]>;

/** What a new instance of an object is like, before events have changed it. */
export interface InitialState {
  /** Stays the same when the object is renamed. */
  persistentUuid?: string;
  type: string;
  fields: SavedFields['fields'];
  /** By their names. */
  behaviors: Record<string, SavedFields['fields']>;
  /** The children that a custom object starts with. */
  placed?: readonly InstanceData[];
}

export interface SavedObject extends SavedFields {
  id: number;
  name: string;
  /** Its index in `initialStates`. Older saves have none. */
  initial?: number;
  profiles: string[];
  variables: SavedVariable[];
  behaviors: (SavedFields & { name: string; isActive: boolean })[];
  /** What a custom object holds. */
  inside?: { objects: SavedObject[]; layers: SavedLayer[] };
}

export type SavedLayer = SavedFields & {
  name: string;
  /** What it was in the project. Older saves don't say. */
  data?: LayerData;
};

export interface SavedScene {
  name: string;
  /** Its frame number. Older saves don't say. */
  frame?: number;
  objects: SavedObject[];
  /** The instances that it started with. Older saves don't say. */
  placed?: readonly InstanceData[];
  variables: SavedVariables;
  data?: SavedFields & {
    profiles: string[];
    /** The color that the project gave it. Older saves don't say. */
    background?: number;
    layers: SavedLayer[];
    waits: Encoded[];
    extensions: Record<string, SavedFields>;
    /** Older saves have none. */
    eventHashes?: EventHashes;
  };
}

export interface SaveState {
  /** The profiles that it was made for. */
  profiles: string[];
  /** The one that plays is last. */
  scenes: SavedScene[];
  initialStates?: InitialState[];
  variables: SavedVariables;
  data?: {
    profiles: string[];
    volume: number;
    playbacks: SavedPlayback[];
    /** Older saves don't say. */
    isCursorShown?: boolean;
  };
}

export type Container = [
  key: string,
  variables: VariablesContainer,
  declared: readonly VariableData[] | undefined,
];

/** The variables of the game or of a scene, with those that extensions keep there. */
export function getContainers(
  owner: RuntimeGame | RuntimeScene,
  game: RuntimeGame,
  key: string,
): Container[] {
  return [
    [key, owner.getVariables(), owner.data.variables],
    ...(game.data.eventsFunctionsExtensions ?? []).map(
      ({ name, globalVariables, sceneVariables }): Container => [
        `${key} ${name}`,
        owner.getExtensionVariables(name),
        owner === game ? globalVariables : sceneVariables,
      ],
    ),
  ];
}

const format = 'vnrt-save-1';

/** Variables that hold a save are neither saved nor overwritten: checkpoints would nest, or be lost by loading. */
export const holdsSave = (variable: Variable): boolean =>
  variable.getType() === 'string' && variable.getAsString().startsWith(`${format} `);

/** FNV-1a. Loading changes the running game piece by piece, so damage must be found before it starts. */
function getChecksum(text: string): number {
  let sum = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) sum = Math.imul(sum ^ text.charCodeAt(i), 0x01000193);
  return sum >>> 0;
}

export function stringifySave(save: SaveState): string {
  const json = JSON.stringify(save);
  return `${format} ${getChecksum(json)} ${json}`;
}

export function parseSave(text: string): SaveState {
  const [, foundFormat, checksum, json = ''] = /^(\S+) (\d+) (.*)$/s.exec(text) ?? [];
  if (foundFormat !== format) throw new Error('it is no save of this game');
  if (Number(checksum) !== getChecksum(json)) throw new Error('it is damaged');
  return JSON.parse(json);
}
