/*
 * Describes the editor's commands as one table from command name to area, display text and flags,
 * without any code to run them. Three small flag objects are spread into some entries, and the two
 * functions at the end read the area and command tables back as lists of names. Because the table
 * is a Record over CommandName, a missing or unknown name fails the type check. The table is built
 * once when the module loads, so its entries' checks for the platform and for development are made
 * then, whereas getCommandAreaNames asks again at each call.
 */
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import type { CommandName } from '@foundation/preferences/CommandName';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { isMacLike } from '@foundation/window/platform';

/**
 * The order of the keys matters: getCommandAreaNames returns them as they stand here. With
 * satisfies, each value is checked to be a message descriptor while the keys stay literal; a plain
 * annotation as Record<string, MessageDescriptor> would turn CommandArea into string, and a
 * misspelled area would then compile.
 */
export const commandAreas = {
  GENERAL: msg('General'),
  PROJECT: msg('Project'),
  SCENE: msg('Scene'),
  SCENE_3D: msg('3D Editor'),
  TILEMAP: msg('Tilemap tools'),
  EVENTS: msg('Events'),
  DEVELOPER: msg('Developer'),
} satisfies Record<string, MessageDescriptor>;

/**
 * Derived from the keys above, so a new area is added there and nowhere else, and removing one
 * makes the entries that still use it fail to compile.
 */
export type CommandArea = keyof typeof commandAreas;

/**
 * An absent flag means no, so a plain entry needs just an area and a text. Three of the flags can
 * only be true or left out, while ghost is a boolean because OPEN_MEMORY_TRACKER_REGISTRY computes
 * it: false in development, true otherwise.
 */
export interface CommandMetadata {
  /**
   * One area per command. DEVELOPER is special: outside development getCommandAreaNames leaves it
   * out, so a list built from those names doesn't reach its commands.
   */
  area: CommandArea;
  /**
   * A descriptor, not a finished string, with the values for its placeholders inside, as in
   * QUIT_APP. It doesn't identify a command: SCENE_EDITOR_UNDO and EVENTS_EDITOR_UNDO have the
   * same text and differ in name and area.
   */
  displayText: MessageDescriptor;
  /** On the desktop the application's menu has an item with the same shortcut, which runs it. */
  handledByDesktopMenu?: true;
  /** Users can't give it a shortcut. */
  noShortcut?: true;
  /** Left out of the palette. */
  ghost?: boolean;
  /** Its key presses go to the in-game editor. */
  handledByInGameEditor?: true;
}

/**
 * The const assertion here and on the next two objects keeps the values as the literal true.
 * Without it they would widen to boolean, which the optional true flags of CommandMetadata don't
 * accept. Spread this only into commands that the desktop menu really has, with the same shortcut.
 * QUIT_APP does so by platform: where isMacLike() is false, spreading false adds no property, and
 * the command stays without the flag.
 */
const inMenu = { handledByDesktopMenu: true } as const;
/**
 * For commands that remain in the palette, since ghost isn't set, but are closed to the user's own
 * shortcuts. Undo and redo use it in both the SCENE and the EVENTS area.
 */
const withoutShortcut = { noShortcut: true } as const;
/**
 * The two flags go together for the camera and tool commands of the 3D editor: ghost keeps them
 * out of the palette, and handledByInGameEditor puts their names into the result of
 * getInGameEditorCommandNames. RESTART_IN_GAME_EDITOR is in the same area but doesn't spread this,
 * so it is offered in the palette and is missing from that result.
 */
const inGame = { ghost: true, handledByInGameEditor: true } as const;
/**
 * Passed as a value to the messages that name the product, so that their source text keeps the
 * placeholder {productName} and doesn't change with the configured name.
 */
const { productName } = ProductConfig;

/**
 * The commands for shortcuts, the palette and the command line. Components register a handler while a command is
 * available: see `useCommand`.
 */
export const commandsList: Record<CommandName, CommandMetadata> = {
  // The application
  QUIT_APP: {
    area: 'GENERAL',
    displayText: msg('Close {productName}', { productName }),
    // Elsewhere the menu has no such item.
    ...(isMacLike() && inMenu),
  },
  OPEN_PROJECT_MANAGER: { area: 'GENERAL', displayText: msg('Open project manager'), ...inMenu },
  OPEN_PROFILE: { area: 'GENERAL', displayText: msg('Open My Profile') },
  OPEN_HOME_PAGE: { area: 'GENERAL', displayText: msg('Show Home') },
  CREATE_NEW_PROJECT: { area: 'GENERAL', displayText: msg('Create a new project'), ...inMenu },
  OPEN_PROJECT: { area: 'GENERAL', displayText: msg('Open project'), ...inMenu },
  SAVE_PROJECT: { area: 'GENERAL', displayText: msg('Save project'), ...inMenu },
  SAVE_PROJECT_AS: { area: 'GENERAL', displayText: msg('Save project as...'), ...inMenu },
  CLOSE_PROJECT: { area: 'GENERAL', displayText: msg('Close project'), ...inMenu },
  RELOAD_PROJECT: { area: 'GENERAL', displayText: msg('Reload project from disk/cloud (lose all changes)') },
  OPEN_RECENT_PROJECT: { area: 'GENERAL', displayText: msg('Open recent project...') },
  OPEN_COMMAND_PALETTE: { area: 'GENERAL', displayText: msg('Open command palette'), ghost: true },
  CONNECT_AI_AGENT: { area: 'GENERAL', displayText: msg('Connect an AI agent') },
  INSTALL_CLI_IN_PATH: {
    area: 'GENERAL',
    displayText: msg('Install {productName} CLI in PATH', { productName }),
    ...withoutShortcut,
  },
  OPEN_GLOBAL_SEARCH: { area: 'GENERAL', displayText: msg('Global search (search in project)') },
  OPEN_LAYOUT: { area: 'GENERAL', displayText: msg('Open scene...') },
  OPEN_EXTERNAL_EVENTS: { area: 'GENERAL', displayText: msg('Open external events...') },
  OPEN_EXTERNAL_LAYOUT: { area: 'GENERAL', displayText: msg('Open external layout...') },
  OPEN_EXTENSION: { area: 'GENERAL', displayText: msg('Open extension...') },
  OPEN_GAMEPLAY_TEST: { area: 'GENERAL', displayText: msg('Open gameplay test...') },

  // The project
  LAUNCH_NEW_PREVIEW: { area: 'PROJECT', displayText: msg('Launch new preview') },
  LAUNCH_DEBUG_PREVIEW: { area: 'PROJECT', displayText: msg('Launch preview with debugger and profiler') },
  LAUNCH_NETWORK_PREVIEW: { area: 'PROJECT', displayText: msg('Launch network preview over WiFi/LAN') },
  HOT_RELOAD_PREVIEW: { area: 'PROJECT', displayText: msg('Apply changes to the running preview') },
  LAUNCH_PREVIEW_WITH_DIAGNOSTIC_REPORT: {
    area: 'PROJECT',
    displayText: msg('Launch preview with diagnostic report'),
  },
  OPEN_DIAGNOSTIC_REPORT: { area: 'PROJECT', displayText: msg('Show diagnostic report') },
  EXPORT_GAME: { area: 'PROJECT', displayText: msg('Export game'), ...inMenu },
  EXPORT_HTML5_EXTERNAL: {
    area: 'PROJECT',
    displayText: msg('Export HTML5 (external websites)'),
    ...withoutShortcut,
  },
  INVITE_COLLABORATORS: { area: 'PROJECT', displayText: msg('Invite collaborators'), ...inMenu },
  OPEN_PROJECT_PROPERTIES: { area: 'PROJECT', displayText: msg('Open project properties') },
  OPEN_PROJECT_LOADING_SCREEN: { area: 'PROJECT', displayText: msg('Edit loading screen') },
  OPEN_PROJECT_VARIABLES: { area: 'PROJECT', displayText: msg('Edit global variables') },
  OPEN_PLATFORM_SPECIFIC_ASSETS_DIALOG: { area: 'PROJECT', displayText: msg('Open project icons') },
  OPEN_PROJECT_RESOURCES: { area: 'PROJECT', displayText: msg('Open project resources') },
  OPEN_SEARCH_EXTENSIONS_DIALOG: { area: 'PROJECT', displayText: msg('Search/import extensions') },
  IMPORT_EXTENSION: { area: 'PROJECT', displayText: msg('Import extension...'), ...withoutShortcut },
  RUN_GAMEPLAY_TEST: { area: 'PROJECT', displayText: msg('Run gameplay test...') },
  RUN_ALL_GAMEPLAY_TESTS: { area: 'PROJECT', displayText: msg('Run all gameplay tests') },

  // Scenes
  OPEN_SCENE_PROPERTIES: { area: 'SCENE', displayText: msg('Open scene properties') },
  OPEN_SCENE_VARIABLES: { area: 'SCENE', displayText: msg('Open scene variables') },
  OPEN_OBJECTS_PANEL: { area: 'SCENE', displayText: msg('Toggle Objects Panel') },
  OPEN_OBJECT_GROUPS_PANEL: { area: 'SCENE', displayText: msg('Toggle Object Groups Panel') },
  OPEN_PROPERTIES_PANEL: { area: 'SCENE', displayText: msg('Toggle Properties Panel') },
  TOGGLE_INSTANCES_PANEL: { area: 'SCENE', displayText: msg('Toggle Instances List Panel') },
  TOGGLE_LAYERS_PANEL: { area: 'SCENE', displayText: msg('Toggle Layers Panel') },
  SCENE_EDITOR_UNDO: { area: 'SCENE', displayText: msg('Undo the last changes'), ...withoutShortcut },
  SCENE_EDITOR_REDO: { area: 'SCENE', displayText: msg('Redo the last changes'), ...withoutShortcut },
  DELETE_INSTANCES: {
    area: 'SCENE',
    displayText: msg('Delete the selected instances from the scene'),
    ...withoutShortcut,
  },
  TOGGLE_WINDOW_MASK: { area: 'SCENE', displayText: msg('Toggle mask') },
  TOGGLE_GRID: { area: 'SCENE', displayText: msg('Toggle grid') },
  OPEN_SETUP_GRID: { area: 'SCENE', displayText: msg('Setup grid') },
  EDIT_LAYER_EFFECTS: { area: 'SCENE', displayText: msg('Edit layer effects...') },
  EDIT_LAYER: { area: 'SCENE', displayText: msg('Edit layer...') },
  EDIT_OBJECT: { area: 'SCENE', displayText: msg('Edit object...') },
  EDIT_OBJECT_BEHAVIORS: { area: 'SCENE', displayText: msg('Edit object behaviors...') },
  EDIT_OBJECT_EFFECTS: { area: 'SCENE', displayText: msg('Edit object effects...') },
  EDIT_OBJECT_VARIABLES: { area: 'SCENE', displayText: msg('Edit object variables...') },
  EDIT_OBJECT_GROUP: { area: 'SCENE', displayText: msg('Edit object group...') },

  // The 3D editor
  RESTART_IN_GAME_EDITOR: { area: 'SCENE_3D', displayText: msg('Restart 3D editor') },
  IN_GAME_EDITOR_TRANSLATE_MODE: { area: 'SCENE_3D', displayText: msg('Move tool'), ...inGame },
  IN_GAME_EDITOR_ROTATE_MODE: { area: 'SCENE_3D', displayText: msg('Rotate tool'), ...inGame },
  IN_GAME_EDITOR_SCALE_MODE: { area: 'SCENE_3D', displayText: msg('Scale tool'), ...inGame },
  IN_GAME_EDITOR_FOCUS_ON_SELECTION: {
    area: 'SCENE_3D',
    displayText: msg('Focus the camera on the selection'),
    ...inGame,
  },
  IN_GAME_EDITOR_MOVE_CAMERA_FORWARD: {
    area: 'SCENE_3D',
    displayText: msg('Move the camera forward'),
    ...inGame,
  },
  IN_GAME_EDITOR_MOVE_CAMERA_BACKWARD: {
    area: 'SCENE_3D',
    displayText: msg('Move the camera backward'),
    ...inGame,
  },
  IN_GAME_EDITOR_MOVE_CAMERA_LEFT: {
    area: 'SCENE_3D',
    displayText: msg('Move the camera to the left'),
    ...inGame,
  },
  IN_GAME_EDITOR_MOVE_CAMERA_RIGHT: {
    area: 'SCENE_3D',
    displayText: msg('Move the camera to the right'),
    ...inGame,
  },
  IN_GAME_EDITOR_MOVE_CAMERA_UP: { area: 'SCENE_3D', displayText: msg('Move the camera up'), ...inGame },
  IN_GAME_EDITOR_MOVE_CAMERA_DOWN: { area: 'SCENE_3D', displayText: msg('Move the camera down'), ...inGame },
  IN_GAME_EDITOR_ORBIT_CAMERA: { area: 'SCENE_3D', displayText: msg('Orbit mode'), ...inGame },

  // Tile maps
  TILEMAP_FREEHAND_BRUSH: { area: 'TILEMAP', displayText: msg('Freehand tile brush') },
  TILEMAP_RECTANGLE_PAINT: { area: 'TILEMAP', displayText: msg('Rectangle tile paint') },
  TILEMAP_FILL_BUCKET: { area: 'TILEMAP', displayText: msg('Tile fill bucket') },
  TILEMAP_TILE_PICKER: { area: 'TILEMAP', displayText: msg('Tile picker') },
  TILEMAP_ERASE: { area: 'TILEMAP', displayText: msg('Tile eraser') },
  TILEMAP_FLIP_HORIZONTALLY: { area: 'TILEMAP', displayText: msg('Flip tile horizontally') },
  TILEMAP_FLIP_VERTICALLY: { area: 'TILEMAP', displayText: msg('Flip tile vertically') },

  // Events
  ADD_STANDARD_EVENT: { area: 'EVENTS', displayText: msg('Add a new empty event') },
  ADD_SUBEVENT: { area: 'EVENTS', displayText: msg('Add a sub-event to the selected event') },
  ADD_LOCAL_VARIABLE: { area: 'EVENTS', displayText: msg('Add a local variable to the selected event') },
  ADD_COMMENT_EVENT: { area: 'EVENTS', displayText: msg('Add a comment') },
  TOGGLE_EVENT_DISABLED: { area: 'EVENTS', displayText: msg('Toggle disabled event') },
  TOGGLE_CONDITION_INVERTED: { area: 'EVENTS', displayText: msg('Toggle inverted condition') },
  CHOOSE_AND_ADD_EVENT: { area: 'EVENTS', displayText: msg('Choose and add an event...') },
  MOVE_EVENTS_IN_NEW_GROUP: { area: 'EVENTS', displayText: msg('Move events into a new group') },
  EVENTS_EDITOR_UNDO: { area: 'EVENTS', displayText: msg('Undo the last changes'), ...withoutShortcut },
  EVENTS_EDITOR_REDO: { area: 'EVENTS', displayText: msg('Redo the last changes'), ...withoutShortcut },
  DELETE_SELECTION: { area: 'EVENTS', displayText: msg('Delete the selected event(s)'), ...withoutShortcut },
  SEARCH_EVENTS: { area: 'EVENTS', displayText: msg('Search in events'), ...withoutShortcut },
  OPEN_EXTENSION_SETTINGS: { area: 'EVENTS', displayText: msg('Open extension settings') },

  // Development
  OPEN_MEMORY_TRACKER_REGISTRY: {
    area: 'DEVELOPER',
    displayText: msg('Open memory tracker registry'),
    ghost: !EditorWindow.isDev(),
  },
};

/**
 * Object.keys is typed as string[], and the cast holds because the table's type admits no other
 * keys. It must come after the table, which is a const and can't be read before it is set. The
 * names are collected once, which is enough as nothing here adds commands later, and they keep the
 * order in which the entries are written.
 */
const commandNames = Object.keys(commandsList) as CommandName[];

/** In the order of the shortcuts' list. */
export const getCommandAreaNames = (): CommandArea[] =>
  (Object.keys(commandAreas) as CommandArea[]).filter((area) => area !== 'DEVELOPER' || EditorWindow.isDev());

/**
 * Goes by the flag and not by the area or the name's prefix: IN_GAME_EDITOR_ORBIT_CAMERA is kept,
 * while RESTART_IN_GAME_EDITOR, where the flag is undefined, is dropped. Each call returns a new
 * array in the table's order, so a caller may change its copy.
 */
export const getInGameEditorCommandNames = (): CommandName[] =>
  commandNames.filter((name) => commandsList[name].handledByInGameEditor);
