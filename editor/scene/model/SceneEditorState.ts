import type {
  InitialInstance,
  Layer,
  Layout,
  ObjectFolderOrObject,
  ObjectGroup,
  vnObject,
} from '@core/library';
import type { ObjectEditorTab } from '@editor/objects/dialog/ObjectEditorDialog';
import type { ObjectWithContext } from '@editor/project/objects/enumerateObjects';
import type { ObjectFolderOrObjectWithContext } from '@editor/project/objects/objectWithContext';
import type { TileMapTileSelection } from '@editor/project/tileMap/TileMapTileSelection';
import type { MessageDescriptor } from '@foundation/i18n';
import type { ScenePoint } from '../geometry/ViewPosition';
import type { InstancesEditorSettings } from './instancesEditorSettings';

export type SceneEditorPanelId =
  'objects-list' | 'object-groups-list' | 'properties' | 'instances-list' | 'layers-list';

export type { ObjectEditorTab };

type NoOptions = object;

/** The dialogs of a scene editor, with what each is opened for. Several can be open above each other. */
export interface SceneEditorDialogs {
  /** The object goes into or after `origin`, if that still exists, and gets a first instance at `instancePosition`. */
  newObject: { origin?: ObjectFolderOrObject; instancePosition?: ScenePoint };
  /** Gives the object the look of an asset of the store. */
  assetSwapping: { object: vnObject };
  /** Cancel removes a new object. Apply places its first instance, if it has a position for one. */
  objectEditor: ObjectWithContext & {
    initialTab: ObjectEditorTab;
    isNew?: boolean;
    instancePosition?: ScenePoint;
  };
  /** Without a group, it creates one. */
  groupEditor: { group: ObjectGroup | null; initialTab?: 'objects' | 'variables' };
  layerRemove: { layer: Layer };
  layerEditor: { layer: Layer; initialTab: 'properties' | 'effects' };
  instanceVariables: { instance: InitialInstance };
  exportAssets: { layout: Layout };
  importAssets: NoOptions;
  setupGrid: NoOptions;
  variantArea: NoOptions;
  extractAsExternalLayout: NoOptions;
  extractAsCustomObject: NoOptions;
}

/** A hint that the user can hide permanently, by its identifier. */
export interface InfoBarDetails {
  identifier: string;
  message: MessageDescriptor;
}

export interface SceneEditorState {
  /** Its zoom and selected layer are those at the start: `getInstancesEditorSettings` has the current ones. */
  instancesEditorSettings: InstancesEditorSettings;
  /** Where new instances go. */
  chosenLayer: Layer;
  selectedLayer: Layer | null;
  selectedObjectGroup: ObjectGroup | null;
  selectedObjectFolderOrObjectsWithContext: readonly ObjectFolderOrObjectWithContext[];
  /** What the properties panel shows. */
  lastSelectionType: 'instance' | 'object' | 'layer' | 'objectGroup';
  tileMapTileSelection: TileMapTileSelection | null;
  shownPanels: readonly SceneEditorPanelId[];
  dialogs: Partial<SceneEditorDialogs>;
  invisibleLayerOnWhichInstancesHaveJustBeenAdded: string | null;
  infoBar: InfoBarDetails | null;
}
