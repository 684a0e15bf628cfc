import type { ResourceData } from '@core/tables/savedFormat';
import { DRACOLoader } from 'three/examples/jsm/loaders/DRACOLoader.js';
import { freeModel } from '../../drawing/models/freeModel';
import { type Model, makeMissingModel, readModel } from '../../drawing/models/readModel';
import { loadFile, type ResourceLoader } from '../../engine';

/** The location of the Draco decoder; only models that need it load it. */
const decoderFolder = 'Extensions/3D/draco/';

/** Reads the decoder as games read their other files: some pages can't fetch it by its path. */
class DecoderLoader extends DRACOLoader {
  async _loadLibrary(path: string, type: 'arraybuffer' | 'text'): Promise<ArrayBuffer | string> {
    try {
      return await (type === 'text' ? loadFile(path, type) : loadFile(path, type));
    } catch (error) {
      // The next model asks for it again, and not for the outcome of this time.
      Object.assign(this, { decoderPending: null });
      throw error;
    }
  }
}

/** The 3D models of a game. */
export class ModelLoader implements ResourceLoader {
  private readonly dracoLoader = new DecoderLoader().setDecoderPath(decoderFolder);
  private readonly models = new Map<string, Model>();
  private readonly missing = makeMissingModel();

  async load(resource: ResourceData, url: string): Promise<void> {
    const model = await readModel(await loadFile(url, 'arraybuffer'), url, { dracoLoader: this.dracoLoader });
    this.models.set(resource.name, model);
  }
  unload({ name }: ResourceData, isShown = false): void {
    const model = this.models.get(name);
    this.models.delete(name);
    if (model && !isShown) freeModel(model.scene);
  }

  /** A conspicuous cube is the placeholder for a missing model. */
  get(name: string): Model {
    return this.models.get(name) ?? this.missing;
  }
}
