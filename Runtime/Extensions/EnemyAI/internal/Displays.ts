import { drawPixels } from '@runtime/drawing/pixels';
import type { RuntimeScene } from '@runtime/engine';
import {
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Texture,
  type Vector3Like,
} from 'three';
import { forward, makeTurn, rotate } from '../../internal/space';
import { combat } from '../../Weapons/A_weaponstools';
import { getEnemyDisplays, getSceneEnemies } from '../A_enemyaitools';
import { stateColors } from './Figure';
import type { Mind } from './Mind';

/** In seconds. */
const exclamationTime = 1.2;

export function getAlertIcon({ state, time, spottedAt, properties }: Mind): string {
  if (!properties.alertIcons || state === 'Dead') return '';
  if (time - spottedAt < exclamationTime) return '!';
  return state === 'Alert' || state === 'Search' ? '?' : '';
}

/** The view cone and the path, as lines on the floor. */
export function showPlans(mind: Mind): void {
  const { walker, properties } = mind;
  const particles = combat.getParticles(mind.getScene(), mind.owner.layer);
  const lift = (point: Vector3Like) => ({ ...point, z: point.z + 6 });
  const drawLine = (points: Vector3Like[], color: number) => {
    for (let index = 1; index < points.length; index++)
      particles.addLine(lift(points[index - 1]!), lift(points[index]!), color, 5);
  };
  const arc = Array.from({ length: 13 }, (_, index) =>
    rotate(forward, makeTurn(mind.getViewYaw() + (index / 12 - 0.5) * Math.min(360, properties.viewAngle)))
      .multiplyScalar(properties.viewDistance)
      .add(walker.position),
  );
  drawLine([walker.position, ...arc, walker.position], stateColors[mind.state]);
  if (walker.goal) drawLine([walker.position, ...walker.path.slice(walker.nextNode)], 0xffffff);
}

/** The signs above the enemies of a scene, and its navigation mesh. */
export class Displays {
  private readonly materials = new Map<string, SpriteMaterial>();
  private navigation: { triangles: readonly number[]; mesh: Mesh<BufferGeometry, MeshBasicMaterial> } | null =
    null;
  private readonly shown: Object3D[] = [];

  constructor(private readonly scene: RuntimeScene) {}

  beforeDraw(): void {
    const { enemies, level } = getSceneEnemies(this.scene);
    const displays = getEnemyDisplays(this.scene);
    for (const mind of enemies) {
      const icon = getAlertIcon(mind);
      if (icon) this.showSign(mind, icon, stateColors[icon === '!' ? 'Attack' : 'Alert'], 40, 70);
      if (displays.states || mind.properties.showState)
        this.showSign(mind, mind.state, stateColors[mind.state], icon ? 90 : 25, 40);
    }
    const [first] = enemies;
    if (displays.navigation && level && first)
      this.show(first.owner.layer, this.getNavigationMesh(level.world.getTriangles()));
  }
  afterDraw(): void {
    for (const view of this.shown.splice(0)) view.removeFromParent();
  }
  dispose(): void {
    this.disposeNavigation();
    for (const material of this.materials.values()) {
      material.map?.dispose();
      material.dispose();
    }
  }

  private show(layer: string, view: Object3D): void {
    combat.get3DRenderer(this.scene)?.getLayerGroup(layer).add(view);
    this.shown.push(view);
  }
  private showSign(mind: Mind, text: string, color: number, rise: number, size: number): void {
    const sprite = new Sprite(this.getMaterial(text, color));
    sprite.position.copy(mind.getFeet()).z += mind.body.height + rise;
    sprite.scale.set(4 * size, size, 1);
    this.show(mind.owner.layer, sprite);
  }
  private getMaterial(text: string, color: number): SpriteMaterial {
    const known = this.materials.get(text);
    if (known) return known;
    const pixels = drawPixels(384, 96, (context) => {
      Object.assign(context, {
        font: 'bold 84px sans-serif',
        textAlign: 'center',
        textBaseline: 'middle',
        fillStyle: 'white',
        lineWidth: 12,
        lineJoin: 'round',
      });
      context.strokeText(text, 192, 52);
      context.fillText(text, 192, 52);
    });
    const map = Object.assign(new Texture(pixels), { colorSpace: SRGBColorSpace, needsUpdate: true });
    const material = new SpriteMaterial({ map, color, depthWrite: false, fog: false });
    this.materials.set(text, material);
    return material;
  }

  private getNavigationMesh(triangles: readonly number[]): Mesh {
    if (this.navigation?.triangles === triangles) return this.navigation.mesh;
    this.disposeNavigation();
    const geometry = new BufferGeometry()
      .setAttribute('position', new Float32BufferAttribute([...triangles], 3))
      .translate(0, 0, 2);
    const material = new MeshBasicMaterial({
      color: 0x2a7fff,
      transparent: true,
      opacity: 0.4,
      depthWrite: false,
      side: DoubleSide,
    });
    this.navigation = { triangles, mesh: new Mesh(geometry, material) };
    return this.navigation.mesh;
  }
  private disposeNavigation(): void {
    this.navigation?.mesh.geometry.dispose();
    this.navigation?.mesh.material.dispose();
  }
}
