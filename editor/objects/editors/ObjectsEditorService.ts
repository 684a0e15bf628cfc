/** The registry of what edits each type of object. It is part of the start-up, so editors are loaded later. */
import type { ObjectConfiguration, Project } from '@core/library';
import { loadLater } from '@foundation/loadLater';
import type { ComponentType } from 'react';
import type { ObjectEditorProps } from './ObjectEditorProps';

/**
 * What the registry returns for a type of object: the editor to render, plus the two functions
 * that prepare a configuration for it.
 */
export interface ObjectEditorConfiguration {
  /** May suspend while it loads. */
  component: ComponentType<ObjectEditorProps>;
  /** A new configuration of the type, owned by the caller. */
  createNewObject(configuration: ObjectConfiguration): ObjectConfiguration;
  castToObjectType(configuration: ObjectConfiguration): ObjectConfiguration;
  helpPagePath?: string;
}

/**
 * Wraps an editor written for one class of configuration into the general shape that the registry
 * stores. The compiler can't check the pairing afterwards, so the type name used as a key must
 * belong to the class that the component expects.
 */
function defineEditor<Configuration extends ObjectConfiguration>(
  component: ComponentType<ObjectEditorProps<Configuration>>,
  helpPagePath: string,
): ObjectEditorConfiguration {
  return {
    // The type of an object determines the class of its configuration.
    component: component as ComponentType<ObjectEditorProps>,
    // A clone, so that changes to the new configuration don't reach the one passed in.
    createNewObject: (configuration) => configuration.clone(),
    // Returns the same instance, not a copy: writes through the result change the configuration
    // that was passed in.
    castToObjectType: (configuration) => configuration,
    helpPagePath,
  };
}

/**
 * These components are created once, at module level. React identifies a component by reference,
 * so creating one during a render would mount the editor again and lose its state.
 */
const DefaultObjectPropertiesEditor = loadLater(
  async () => (await import('./genericEditors')).DefaultObjectPropertiesEditor,
);
const SpriteObjectEditor = loadLater(
  async () => (await import('./sprite/SpriteObjectEditor')).SpriteObjectEditor,
);
const TextObjectEditor = loadLater(async () => (await import('./TextObjectEditor')).TextObjectEditor);
/**
 * This editor and the next one come from the same module.
 */
const TiledSpriteEditor = loadLater(async () => (await import('./stretchedSpriteEditors')).TiledSpriteEditor);
const PanelSpriteEditor = loadLater(async () => (await import('./stretchedSpriteEditors')).PanelSpriteEditor);
const Box3DObjectEditor = loadLater(async () => (await import('./Box3DObjectEditor')).Box3DObjectEditor);
const Model3DObjectEditor = loadLater(
  async () => (await import('./Model3DObjectEditor')).Model3DObjectEditor,
);
const ShapePainterEditor = loadLater(async () => (await import('./ShapePainterEditor')).ShapePainterEditor);
const ParticleEmitterEditor = loadLater(
  async () => (await import('./ParticleEmitterEditor')).ParticleEmitterEditor,
);
const SpineEditor = loadLater(async () => (await import('./SpineEditor')).SpineEditor);
const SimpleTileMapEditor = loadLater(
  async () => (await import('./SimpleTileMapEditor')).SimpleTileMapEditor,
);
const TextEntryObjectEditor = loadLater(async () => (await import('./genericEditors')).TextEntryObjectEditor);
const CustomObjectPropertiesEditor = loadLater(
  async () => (await import('./CustomObjectPropertiesEditor')).CustomObjectPropertiesEditor,
);

/**
 * The keys are the full type names of objects, matched exactly. Types added at run time go into
 * this same map.
 */
const editorConfigurations = new Map(
  Object.entries({
    Sprite: defineEditor(SpriteObjectEditor, '/objects/sprite'),
    'Scene3D::Cube3DObject': defineEditor(Box3DObjectEditor, '/objects/3d-box'),
    'Scene3D::Model3DObject': defineEditor(Model3DObjectEditor, '/objects/3d-model'),
    'SpineObject::SpineObject': defineEditor(SpineEditor, '/objects/spine'),
    'TileMap::SimpleTileMap': defineEditor(SimpleTileMapEditor, '/objects/simple_tilemap'),
    'TiledSpriteObject::TiledSprite': defineEditor(TiledSpriteEditor, '/objects/tiled_sprite'),
    'PanelSpriteObject::PanelSprite': defineEditor(PanelSpriteEditor, '/objects/panel_sprite'),
    'TextObject::Text': defineEditor(TextObjectEditor, '/objects/text'),
    'PrimitiveDrawing::Drawer': defineEditor(ShapePainterEditor, '/objects/shape_painter'),
    'TextEntryObject::TextEntry': defineEditor(TextEntryObjectEditor, '/objects/text_entry'),
    'ParticleSystem::ParticleEmitter': defineEditor(ParticleEmitterEditor, '/objects/particles_emitter'),
  }),
);

/**
 * `helpPagePath` is left out because it is optional. `as const` keeps the literal names, so that
 * they can index a configuration.
 */
const requiredFields = ['component', 'createNewObject', 'castToObjectType'] as const;

export const ObjectsEditorService = {
  editorConfigurations: editorConfigurations as ReadonlyMap<string, ObjectEditorConfiguration>,

  // Tries the registered editors, then custom objects of the project, then the generic list of
  // properties, so callers get an editor for unknown types too.
  getEditorConfiguration(project: Project, objectType: string): ObjectEditorConfiguration {
    const registered = editorConfigurations.get(objectType);
    // Comes first, so an editor registered for a custom object's type wins over the common one
    // below.
    if (registered) return registered;
    if (project.hasEventsBasedObject(objectType)) {
      const metadata = vn.MetadataProvider.getObjectMetadata(vn.JsPlatform.get(), objectType);
      // Each call builds a new configuration object, but the component inside is the same
      // constant, so a mounted editor isn't replaced.
      return ObjectsEditorService.getCustomObjectPropertiesEditor({ helpPagePath: metadata.getHelpPath() });
    }
    console.warn(
      `Object with type ${objectType} has no editor configuration registered. Please use registerEditorConfiguration to register your editor.`,
    );
    return ObjectsEditorService.getDefaultObjectJsImplementationPropertiesEditor({ helpPagePath: '' });
  },

  // Refuses with a warning instead of throwing, and then leaves the map as it was. For example, a
  // second registration for `Sprite` keeps the first editor.
  registerEditorConfiguration(objectType: string, configuration: ObjectEditorConfiguration): void {
    const refusal = `Tried to register editor configuration for object "${objectType}", but`;
    // The types already require these fields; the check at run time covers callers that aren't
    // type-checked. Only the first missing field is reported.
    const missingField = requiredFields.find((field) => !configuration[field]);
    if (missingField) console.warn(`${refusal} "${missingField}" property is not defined.`);
    else if (editorConfigurations.has(objectType))
      console.warn(`${refusal} an editor configuration already exists.`);
    else editorConfigurations.set(objectType, configuration);
  },

  /** An editor that lists the properties of the object. */
  getDefaultObjectJsImplementationPropertiesEditor: ({ helpPagePath }: { helpPagePath: string }) =>
    defineEditor(DefaultObjectPropertiesEditor, helpPagePath),

  // One component serves the custom objects; only the help page differs between calls.
  getCustomObjectPropertiesEditor: ({ helpPagePath }: { helpPagePath: string }) =>
    defineEditor(CustomObjectPropertiesEditor, helpPagePath),
};
