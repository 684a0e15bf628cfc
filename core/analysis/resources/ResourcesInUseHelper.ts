import { SetString } from '../../binding/collections';
import { ResourceWorker } from './ResourceWorker';
import { renameEmbeddedResources } from './renameEmbeddedResources';

/** Takes note of the resources that it is told of, and of those that they are made of. */
export class ResourcesInUseHelper extends ResourceWorker {
  private readonly names = new Set<string>();

  rename(_kind: string, name: string): string {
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
