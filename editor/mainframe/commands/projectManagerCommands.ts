/*
 * Defines the commands that concern the project as a whole, such as its properties, icons and
 * resources. Their handlers get the project manager through a small interface and leave the work
 * to it: dialogs go through `openDialog`, the resources tab through its frame, and the search for
 * extensions through a method of its own.
 */
import { defineCommands } from '@editor/commands/Command';
import { msg } from '@foundation/i18n';
import { openTab } from '../navigation/openProjectItems';
import type { Frame } from '../state/Frame';
import type { OpenedDialog } from '../state/MainFrameState';

/** What the commands need of the project manager. */
interface ProjectTree {
  frame: Frame;
  openDialog(openedDialog: OpenedDialog): void;
  searchExtensions(): void;
}

/**
 * Three commands share the properties dialog and differ only in the tab that it starts with; the
 * project icons, for example, are its `icons` tab.
 */
const openProperties = (initialTab: 'properties' | 'loading-screen' | 'icons') => (tree: ProjectTree) =>
  tree.openDialog({ name: 'project properties', initialTab });

/** The project manager's commands that need no row. */
export const projectManagerCommands = defineCommands<ProjectTree>('PROJECT')({
  OPEN_PROJECT_PROPERTIES: {
    displayText: msg('Open project properties'),
    handler: openProperties('properties'),
  },
  OPEN_PROJECT_LOADING_SCREEN: {
    displayText: msg('Edit loading screen'),
    handler: openProperties('loading-screen'),
  },
  OPEN_PROJECT_VARIABLES: {
    displayText: msg('Edit global variables'),
    handler: (tree) => tree.openDialog({ name: 'global variables' }),
  },
  OPEN_PLATFORM_SPECIFIC_ASSETS_DIALOG: {
    displayText: msg('Open project icons'),
    handler: openProperties('icons'),
  },
  OPEN_PROJECT_RESOURCES: {
    displayText: msg('Open project resources'),
    handler: ({ frame }) => openTab(frame, { kind: 'resources' }),
  },
  OPEN_SEARCH_EXTENSIONS_DIALOG: {
    displayText: msg('Search/import extensions'),
    handler: (tree) => tree.searchExtensions(),
  },
});
