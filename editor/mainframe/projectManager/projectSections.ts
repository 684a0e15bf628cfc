/*
 * Describes the four sections of the project manager that hold project items. Each entry spreads
 * the editor's own definition of the kind and adds what its rows show: header, add button,
 * placeholder, default name and icon. Rows get such an entry as their kind, and findSection leads
 * back to it from a header's id.
 */
import {
  type ProjectItemKind,
  type ProjectItemKindName,
  projectItemKinds,
} from '@editor/project/items/projectItemKinds';
import { type MessageDescriptor, msg } from '@foundation/i18n';

/** The section of the project manager that shows the items of a kind. */
export interface ProjectSection extends ProjectItemKind {
  /** The id of the row that heads the section. Tutorials find rows by these ids. */
  getRootId(): string;
  /**
   * Labels are descriptors rather than strings, so they are translated when a row or menu asks for
   * them, not when this module loads.
   */
  readonly rootLabel: MessageDescriptor;
  readonly addItemLabel: MessageDescriptor;
  /**
   * Becomes the HTML id of the button. The browser tests click it by this id.
   */
  readonly addItemButtonId: string;
  readonly placeholder: { id: string; text: MessageDescriptor };
  /**
   * The name a new item starts with. A second one gets a number, as in "Untitled external
   * events2".
   */
  readonly newItemName: MessageDescriptor;
  /**
   * Null shows no icon.
   */
  readonly thumbnail: string | null;
}

/**
 * The Record type makes a new kind without a section a compile error.
 */
export const projectSections: Record<ProjectItemKindName, ProjectSection> = {
  scene: {
    ...projectItemKinds.scene,
    getRootId: () => 'scenes',
    rootLabel: msg('Scenes'),
    addItemLabel: msg('Add a scene'),
    addItemButtonId: 'add-new-scene-button',
    placeholder: { id: 'scenes-placeholder', text: msg('Start by adding a new scene.') },
    newItemName: msg('Untitled scene'),
    thumbnail: 'res/icons_default/scene_black.svg',
  },
  'external-events': {
    ...projectItemKinds['external-events'],
    // Here the header's id equals the kind's name, while the scenes have "scene" and "scenes". One
    // can't be derived from the other.
    getRootId: () => 'external-events',
    rootLabel: msg('External events'),
    addItemLabel: msg('Add external events'),
    addItemButtonId: 'add-new-external-events-button',
    placeholder: { id: 'external-events-placeholder', text: msg('Start by adding new external events.') },
    newItemName: msg('Untitled external events'),
    thumbnail: 'res/icons_default/external_events_black.svg',
  },
  'external-layout': {
    ...projectItemKinds['external-layout'],
    getRootId: () => 'external-layouts',
    rootLabel: msg('External layouts'),
    addItemLabel: msg('Add an external layout'),
    addItemButtonId: 'add-new-external-layout-button',
    placeholder: { id: 'external-layout-placeholder', text: msg('Start by adding a new external layout.') },
    newItemName: msg('Untitled external layout'),
    thumbnail: 'res/icons_default/external_layout_black.svg',
  },
  'gameplay-test': {
    ...projectItemKinds['gameplay-test'],
    getRootId: () => 'gameplay-tests',
    rootLabel: msg('Gameplay tests'),
    addItemLabel: msg('Add a gameplay test'),
    addItemButtonId: 'add-new-gameplay-test-button',
    placeholder: { id: 'gameplay-tests-placeholder', text: msg('Start by adding a new gameplay test.') },
    newItemName: msg('Untitled test'),
    thumbnail: null,
  },
};

/** By the id of its header. The settings and the extensions have no kind of item. */
export const findSection = (rootId: string): ProjectSection | null =>
  Object.values(projectSections).find((section) => section.getRootId() === rootId) ?? null;
