/*
 * Passes the resource management props down the React tree, and lets a part of the tree put its
 * own change listener into them. The context starts as null, so that a missing provider can be
 * told apart.
 */
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { createContext, type ReactNode, useMemo } from 'react';
import type { ResourceManagementProps } from './ResourceManagementProps';

export const ResourceManagementContext = createContext<ResourceManagementProps | null>(null);

export const useResourceManagementProps = (): ResourceManagementProps =>
  useRequiredContext(ResourceManagementContext);

/** Hears when a field inside it is given another resource. The listeners around it don't. */
export function ResourceUsageListener({ onChange, children }: { onChange(): void; children: ReactNode }) {
  const outer = useResourceManagementProps();
  const onResourceUsageChanged = useStableCallback(onChange);
  // The listener is written over the outer one, so only the innermost is called. The memo keeps
  // consumers from rendering again as long as the outer props are the same.
  const value = useMemo(() => ({ ...outer, onResourceUsageChanged }), [outer, onResourceUsageChanged]);
  return <ResourceManagementContext value={value}>{children}</ResourceManagementContext>;
}
