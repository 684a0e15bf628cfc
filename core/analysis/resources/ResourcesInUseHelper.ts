/*
 * Records each name that a resource walk passes to it and follows embedded resources from there.
 * It hands names back unchanged, so the walk alters nothing.
 */
import { SetString } from '../../binding/collections';
import { ResourceWorker } from './ResourceWorker';
import { renameEmbeddedResources } from './renameEmbeddedResources';

/** Collects the resources that it visits, and their embedded resources. */
export class ResourcesInUseHelper extends ResourceWorker {
  private readonly names = new Set<string>();

  rename(_kind: string, name: string): string {
    // Names are added before the recursion, so two resources that embed each other end here on the
    // second visit.
    if (this.names.has(name)) return name;
    this.names.add(name);
    const resource = this.resources.getResource(name);
    renameEmbeddedResources(resource, (embedded) => this.rename('', embedded));
    return name;
  }

  getAllResources(): SetString {
    return new SetString(new Set(this.names));
  }
  getAllImages(): SetString {
    const isImage = (name: string) => this.resources.getResource(name).kind === 'image';
    return new SetString(new Set([...this.names].filter(isImage)));
  }
}
