/** What renderers need besides their event, without passing it through every level. */
import type { BaseEvent, ProjectScopedContainers } from '@core/library';
import type { DeprecatedInstructionWarning } from '@editor/instructions/preferences';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import type { ScreenType } from '@ui/window/useScreenType';
import { createContext, type ReactNode } from 'react';

/** The same for all rows. A change renders all of them again. */
export interface TreeView {
  screenType: ScreenType;
  useAssignmentOperators: boolean;
  showDeprecatedInstructionWarning: DeprecatedInstructionWarning;
  highlightedSearchText: string;
  highlightedSearchMatchCase: boolean;
  renderObjectThumbnail(objectName: string): ReactNode;
}

export interface RowView {
  event: BaseEvent;
  /** With the local variables of the event and of its ancestors. */
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** Events are mutable: this tells memoized components that theirs has changed. */
  revision: number;
}

export interface RowScope extends RowView {
  /** From the accessor, once for the whole row: in an extension, each `get` fills them again. */
  projectScopedContainers: ProjectScopedContainers;
}

export const TreeViewContext = createContext<TreeView | null>(null);
export const RowViewContext = createContext<RowScope | null>(null);

export const useTreeView = (): TreeView => useRequiredContext(TreeViewContext);
export const useRowView = (): RowScope => useRequiredContext(RowViewContext);

/** Shared by events and instructions, so that one long touch opens one menu. */
export const longTouchContext = 'events-tree-event-component';
