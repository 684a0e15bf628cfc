import { fetchBytes } from '@foundation/files/readResponse';
import { countPixels, TextureBudget } from '@foundation/images/TextureBudget';
import { copyModel } from '@runtime/drawing/models/dressModel';
import { freeModel } from '@runtime/drawing/models/freeModel';
import { measureModel } from '@runtime/drawing/models/measureModel';
import { readModel } from '@runtime/drawing/models/readModel';
import {
  Color,
  Group,
  HemisphereLight,
  MathUtils,
  type Object3D,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import type { DRACOLoader } from 'three/examples/jsm/loaders/DRACOLoader.js';

const size = 128;
/** The margin around the model. */
const margin = 1.1;
const viewDirection = new Vector3(-1, 1, 2).normalize();

/** Renders thumbnails of 3D models, one at a time. */
export class ModelPhotographer {
  private readonly canvas = new OffscreenCanvas(size, size);
  private readonly renderer = new WebGLRenderer({ canvas: this.canvas, antialias: true, alpha: true });
  private readonly scene = new Scene();
  private readonly camera = new PerspectiveCamera(45, 1, 0.01, 1000);

  constructor(private readonly dracoLoader: DRACOLoader | null) {
    this.renderer.setSize(size, size, false);
    const light = new HemisphereLight('white', new Color(0.25, 0.25, 0.25), Math.PI);
    light.position.set(0, 0, 1);
    const lightStand = new Group();
    lightStand.rotation.set(Math.PI / 4, 0, 0, 'ZYX');
    lightStand.add(light);
    this.scene.add(lightStand);
  }

  async photograph(file: ArrayBuffer, basePath: string): Promise<Blob> {
    // No texture needs to be larger than the image.
    const textures = new TextureBudget();
    const loaded = await readModel(file, basePath, {
      dracoLoader: this.dracoLoader,
      textureSize: size,
      async mayDecode(url) {
        const count = await countPixels(url);
        if (count !== null) textures.reserve(count);
        return count !== null;
      },
      fetchBuffer: fetchBytes,
    });
    // Metal is black without surroundings to reflect.
    const model = copyModel(loaded, {});
    try {
      this.aimAt(placeOnGround(model));
      this.scene.add(model);
      this.renderer.render(this.scene, this.camera);
      return await this.canvas.convertToBlob({ type: 'image/png' });
    } finally {
      this.scene.remove(model);
      freeModel(model);
      freeModel(loaded.scene);
    }
  }

  /** Moves the camera as close as possible while keeping a box on the ground fully in view. */
  private aimAt(boxSize: Vector3): void {
    const { camera } = this;
    const target = new Vector3(0, boxSize.y / 2, 0);
    camera.position.copy(target).add(viewDirection);
    camera.lookAt(target);
    const toCamera = camera.quaternion.clone().invert();
    const tangent = Math.tan(MathUtils.degToRad(camera.fov / 2));
    const distances = cornersOf(boxSize).map((corner) => {
      const { x, y, z } = corner.applyQuaternion(toCamera);
      return z + Math.max(Math.abs(x) / (tangent * camera.aspect), Math.abs(y) / tangent);
    });
    camera.position.copy(target).addScaledVector(viewDirection, margin * Math.max(...distances));
  }
}

/** Makes the model's largest dimension 1, and puts it on the ground around the origin. Returns its new size. */
function placeOnGround(model: Object3D): Vector3 {
  const box = measureModel(model);
  const boxSize = box.getSize(new Vector3());
  const center = box.getCenter(new Vector3());
  const largest = Math.max(boxSize.x, boxSize.y, boxSize.z);
  if (!(largest > 0)) throw new Error('The 3D model has no visible mesh.');
  const scale = 1 / largest;
  model.scale.multiplyScalar(scale);
  model.position
    .multiplyScalar(scale)
    .add(new Vector3(-center.x, -(center.y - boxSize.y / 2), -center.z).multiplyScalar(scale));
  return boxSize.multiplyScalar(scale);
}

const cornersOf = ({ x, y, z }: Vector3): Vector3[] =>
  [-1, 1].flatMap((a) =>
    [-1, 1].flatMap((b) => [-1, 1].map((c) => new Vector3((a * x) / 2, (b * y) / 2, (c * z) / 2))),
  );
