/** The members of a stored project that the panel reads. Edits keep all others as they are. */
export interface StoredProject {
  firstLayout: string;
  properties: {
    name: string;
    description?: string;
    windowWidth: number;
    windowHeight: number;
    folderProject?: boolean;
    [member: string]: unknown;
  };
  objects: StoredObject[];
  variables: StoredVariable[];
  resources: { resources: StoredResource[]; [member: string]: unknown };
  layouts: StoredScene[];
  [member: string]: unknown;
}

export interface StoredScene {
  name: string;
  /** Red, green and blue. */
  r: number;
  v: number;
  b: number;
  layers: { name: string; renderingType?: string; [member: string]: unknown }[];
  objects: StoredObject[];
  variables: StoredVariable[];
  instances: StoredInstance[];
  events: StoredEvent[];
  [member: string]: unknown;
}

export interface StoredObject {
  name: string;
  type: string;
  /** Only sprites have animations. */
  animations?: { directions?: { sprites?: { image: string; [member: string]: unknown }[] }[] }[];
  /** The text of a text object: older versions of the editor read it and its size from the object itself. */
  string?: string;
  characterSize?: number;
  content?: { text?: string; characterSize?: number; [member: string]: unknown };
  [member: string]: unknown;
}

export interface StoredInstance {
  name: string;
  layer: string;
  x: number;
  y: number;
  width?: number;
  height?: number;
  customSize?: boolean;
  persistentUuid?: string;
  [member: string]: unknown;
}

export interface StoredVariable {
  name: string;
  type?: string;
  value?: unknown;
  [member: string]: unknown;
}

export interface StoredResource {
  name: string;
  file: string;
  [member: string]: unknown;
}

export interface StoredEvent {
  type: string;
  name?: string;
  events?: StoredEvent[];
  /** The lines of a JavaScript event. */
  inlineCode?: string[];
  [member: string]: unknown;
}

/** A scene as rectangles, for the panel's map. */
export interface SceneLayout {
  /** Absent in the sketch of a game that isn't written yet. */
  scene?: string;
  /** A 3D scene. */
  world: boolean;
  /** The index counts the instances of the same object. */
  items: { name: string; x: number; y: number; w: number; h: number; index: number }[];
  /** Red, green and blue. */
  sky: [number, number, number] | null;
  width: number;
  height: number;
}

export interface AssetPreview {
  name: string;
  role?: string;
  /** A data URL. */
  src: string;
}

/** An image from the starter templates (`file`, `slug`) or from the web (`url`). */
export interface SpriteAsset {
  name: string;
  bytes: Uint8Array;
  file?: string;
  slug?: string;
  url?: string;
  role?: string;
  /** What the design has asked for, if there was no image of it. */
  standsFor?: string;
}

export interface ArcadeRules {
  mode: 'collect' | 'catch' | 'dodge' | 'shooter' | 'platform' | 'runner';
  pattern: 'wave' | 'bounce' | 'chase';
  speed: number;
  dangerSpeed: number;
  goal: number;
  lives: number;
  economy?: { win: number; price: number };
  /** The text of the object "Help" was changed, and is shown in place of the usual one. */
  hasOwnHelp?: true;
}

/** A designed game that isn't written yet. */
export type DesignPlan = ArcadePlan | WorldPlan;

interface Plan {
  title: string;
  summary: string;
  sprites: SpriteAsset[];
}

export interface ArcadePlan extends Plan {
  world?: undefined;
  theme: string;
  rules: ArcadeRules;
  sky: string;
  enemies: number;
  items: [number, number][];
  foes: [number, number][];
}

export interface WorldPlan extends Plan {
  world: StoredProject;
  /** The folder of the template that it was made of. */
  folder: string;
  lighting: string;
  rules: { mode: string };
}

/** A change of the open project. A model or a page wrote it: `apply` checks every member. */
export interface EditChange {
  op: string;
  [member: string]: unknown;
}

export interface EditProposal {
  changes: EditChange[];
  /** One for each change. */
  notes: string[];
}

export interface ConversationTurn {
  user: string;
  reply: string;
  /** The notes of an edit. */
  changes?: string[];
}

export interface EditResult {
  /** One for each change that waits to be saved. */
  notes: string[];
  sprites: AssetPreview[];
}

export interface GameResult {
  title: string;
  /** The look of a 3D world; 2D games have none. */
  lighting?: string;
  rules: Partial<ArcadeRules> | { mode: string };
  sprites: AssetPreview[];
}

/** The outcome of a turn of the conversation: an answer, with search results, an edit or a designed game. */
export interface TurnResult extends Partial<EditResult>, Partial<GameResult> {
  answer: string;
  results?: AssetPreview[];
  /** The user wants the last change taken back: the host does that. */
  undo?: boolean;
  /** The user has to ask again, for instance after closing the project: the words go back into the field. */
  keepsIdea?: boolean;
  /** Only the assistant under "Ask AI" can do it: the host puts the words into the field there. */
  isForAssistant?: boolean;
}

/** While a game is being designed. */
export interface DesignProgress {
  message?: string;
  draft?: DesignDraft;
}

/** What is known of a design that is still being written. The model wrote it: every value can be anything. */
export interface DesignDraft {
  title?: unknown;
  mode?: unknown;
  look?: unknown;
  sky?: unknown;
  search?: unknown;
  items?: unknown;
  foes?: unknown;
}

/** What a panel's conversation is about. The functions below change it; the panel's host keeps it. */
export interface Conversation {
  /** The folder of the starter templates. */
  readonly root: string;
  /** The project that the editor has open, and its file. */
  project: StoredProject | null;
  source: string | null;
  history: ConversationTurn[];
  results: SpriteAsset[];
  plan: DesignPlan | null;
  edit: EditProposal | null;
  /** The version before the last change is still there. */
  readonly canUndo: boolean;
  progress(progress: DesignProgress): void;
}

export interface TurnOptions {
  idea: string;
  /** Sprites may come from the web. */
  online: boolean;
  /** The provider's id, for messages. */
  provider: string;
  /** Whether the provider takes a prompt of this length. What it says about the project is shortened until it does. */
  fits(prompt: string): boolean;
  /** Returns the raw reply of the user's model. */
  ask(prompt: string, signal: AbortSignal): Promise<string>;
}

/**
 * Designs games and edits projects, on plain data. What fails throws an error whose message is for the user, and leaves
 * the conversation as it was.
 */
export interface Games {
  respond(conversation: Conversation, options: TurnOptions, signal: AbortSignal): Promise<TurnResult>;
  search(
    conversation: Conversation,
    query: string,
    emoji: string,
    online: boolean,
    signal: AbortSignal,
  ): Promise<SpriteAsset[]>;
  /** What the user is told when a search has no results. */
  describeNoResults(root: string, query: string): string;
  preview(asset: SpriteAsset): AssetPreview;
  /** What the user reads of a designed game before it is written. */
  summarize(plan: DesignPlan): GameResult;
  /** The layout of the first scene; null if there is none. */
  layout(project: StoredProject | null): SceneLayout | null;
  /** Changes a copy. */
  apply(
    project: StoredProject,
    changes: EditChange[],
  ): { output: StoredProject; notes: string[]; art: SpriteAsset[] };
  /** Replaces the pending edit by all these changes. */
  propose(conversation: Conversation, changes: EditChange[]): Promise<EditResult>;
  canEdit(conversation: Conversation): Promise<boolean>;
  /**
   * These three write a project, leave nothing behind when they fail, and return the path of its file. Without changes, a
   * revision is a copy of the same game.
   */
  saveRevision(conversation: Pick<Conversation, 'project' | 'source' | 'edit'>): Promise<string>;
  saveWorld(workspace: string, plan: WorldPlan): Promise<string>;
  createProject(root: string, workspace: string, plan: ArcadePlan): Promise<string>;
}
