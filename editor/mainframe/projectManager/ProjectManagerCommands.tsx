/*
 * Registers commands that open the project's dialogs, its resources tab and the search for
 * extensions. It renders nothing, and acts on the tree that it is given.
 */
import { useCommand } from '@editor/commands/useCommand';
import { openTab } from '../navigation/openProjectItems';
import type { ProjectTree } from './ProjectTree';

/** Registers the project manager's commands that need no row. */
export function ProjectManagerCommands({ tree }: { tree: ProjectTree }) {
  // One dialog serves three commands, which differ only in the tab that it starts on.
  const openProperties = (initialTab: 'properties' | 'loading-screen' | 'icons') => ({
    handler: () => tree.openDialog({ name: 'project properties', initialTab }),
  });
  useCommand('OPEN_PROJECT_PROPERTIES', true, openProperties('properties'));
  useCommand('OPEN_PROJECT_LOADING_SCREEN', true, openProperties('loading-screen'));
  useCommand('OPEN_PLATFORM_SPECIFIC_ASSETS_DIALOG', true, openProperties('icons'));
  useCommand('OPEN_PROJECT_VARIABLES', true, {
    handler: () => tree.openDialog({ name: 'global variables' }),
  });
  useCommand('OPEN_PROJECT_RESOURCES', true, { handler: () => openTab(tree.frame, { kind: 'resources' }) });
  useCommand('OPEN_SEARCH_EXTENSIONS_DIALOG', true, { handler: () => tree.searchExtensions() });
  // It is a component only so that the hooks live as long as it is mounted.
  return null;
}
