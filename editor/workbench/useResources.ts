/*
 * Gives components access to resources in two ways: deleting and renaming come from the workbench,
 * while the management props come from a context of their own, which holds null unless a provider
 * higher up in the tree fills it.
 */
import type { Resource } from '@core/library';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { createContext } from 'react';
import { useWorkbench } from './Workbench';

export interface Resources {
  onDeleteResource(resource: Resource, done: (isDeleted: boolean) => void): void;
  onRenameResource(resource: Resource, newName: string, done: (isRenamed: boolean) => void): void;
}

export const ResourceManagementContext = createContext<ResourceManagementProps | null>(null);

export const useResources = (): Resources => useWorkbench().resources;

export const useResourceManagementProps = (): ResourceManagementProps =>
  useRequiredContext(ResourceManagementContext);
