import { laterParts } from '../../metadata/laterParts';
import { MetadataProvider } from '../../metadata/MetadataProvider';
import type { Project } from '../../project/Project';
import { CustomObjectConfiguration } from './CustomObjectConfiguration';
import type { ObjectConfiguration } from './ObjectConfiguration';

/**
 * Creates the configuration of a new object of a type. A type that the platform doesn't know is one that the project
 * defines with events, or will once its extension is there.
 */
export function createConfiguration(type: string, project?: Project): ObjectConfiguration {
  const declared = MetadataProvider.getObjectMetadata(laterParts.getPlatform(), type).configuration;
  const configuration = declared?.clone() ?? new CustomObjectConfiguration();
  return Object.assign(configuration, { type, project });
}
