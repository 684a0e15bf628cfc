import { BoxGeometry, Group, Mesh, MeshBasicMaterial } from 'three';
import { MeshoptDecoder } from 'three/examples/jsm/libs/meshopt_decoder.module.js';
import { DRACOLoader } from 'three/examples/jsm/loaders/DRACOLoader.js';
import { type GLTF, GLTFLoader } from 'three/examples/jsm/loaders/GLTFLoader.js';
import type { ResourceData } from '../../data';
import { loadFile, type ResourceLoader } from '../../engine';

export type Model = Pick<GLTF, 'scene' | 'animations'>;

/** Where the page finds what unpacks meshes; only models that need it load it. */
const decoderFolder = 'Extensions/3D/draco/';

/** The 3D models of a game. */
export class ModelLoader implements ResourceLoader {
  private readonly loader = new GLTFLoader()
    .setDRACOLoader(new DRACOLoader().setDecoderPath(decoderFolder))
    .setMeshoptDecoder(MeshoptDecoder);
  private readonly models = new Map<string, Model>();
  private readonly missing = makeMissingModel();

  async load(resource: ResourceData, url: string): Promise<void> {
    const model = await this.loader.parseAsync(await loadFile(url, 'arraybuffer'), '');
    // Animations find nameless parts by their id, which copies don't share.
    model.scene.traverse((part) => {
      part.name ||= part.uuid;
    });
    this.models.set(resource.name, model);
  }
  unload(resource: ResourceData): void {
    this.models.delete(resource.name);
  }

  /** A cube that can't be missed stands for a model that is missing. */
  get(name: string): Model {
    return this.models.get(name) ?? this.missing;
  }
}

function makeMissingModel(): Model {
  const cube = new Mesh(new BoxGeometry(), new MeshBasicMaterial({ color: 0xff3ba7 }));
  return { scene: new Group().add(cube), animations: [] };
}
