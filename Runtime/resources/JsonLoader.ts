import type { ResourceData } from '@core/tables/savedFormat';
import { loadFile } from './loadFile';
import type { ResourceLoader } from './ResourceManager';

/** Documents: dialogues, maps and other data that a game reads. */
export class JsonLoader implements ResourceLoader {
  private readonly documents = new Map<string, unknown>();

  async load(resource: ResourceData, url: string): Promise<void> {
    this.documents.set(resource.name, JSON.parse(await loadFile(url, 'text')));
  }
  unload(resource: ResourceData): void {
    this.documents.delete(resource.name);
  }
  /** Undefined when it isn't loaded. */
  get(name: string): unknown {
    return this.documents.get(name);
  }
}
