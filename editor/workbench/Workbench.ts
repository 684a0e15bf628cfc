import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { createContext } from 'react';
import type { Extensions } from './useExtensions';
import type { Navigation } from './useNavigation';
import type { Previews } from './usePreviews';
import type { ProjectFiles } from './useProjectFiles';
import type { ProjectItems } from './useProjectItems';

/**
 * What editors may ask of the main frame. Components take the part that they need with its hook. It never changes while
 * the window lives, so using it causes no render.
 */
export interface Workbench {
  navigation: Navigation;
  projectFiles: ProjectFiles;
  projectItems: ProjectItems;
  previews: Previews;
  extensions: Extensions;
}

export const WorkbenchContext = createContext<Workbench | null>(null);

export const useWorkbench = (): Workbench => useRequiredContext(WorkbenchContext);
