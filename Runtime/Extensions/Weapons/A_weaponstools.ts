import {
  evtTools,
  perScene,
  type RuntimeObject,
  type RuntimeScene,
  registerExtensionCallbacks,
} from '@runtime/engine';
import type { ObjectLists } from '@runtime/tools/lists';
import { findSurfaceName } from '../FirstPerson/A_firstpersontools';
import { getWay, toVector, up } from '../internal/space';
import { playSoundAt, showFireball, showHole, showImpact, showSmoke } from './internal/effects';
import { explodeInScene } from './internal/explode';
import {
  dealBlow,
  getHitPlace,
  getSceneHits,
  getShootable,
  type Hit,
  publishHits,
  reportDeath,
} from './internal/hits';
import { getWeaponHud, showHitMarker } from './internal/hud';
import { changeObjectLook, getObjectLooks } from './internal/looks';
import { getLayerParticles, getSceneParticles } from './internal/particles';
import { bodyOwners, castSceneRay, ghostObjects, isSolidObject } from './internal/rays';
import { get3DRenderer, SceneView } from './internal/SceneView';

/** For the scripts of the behaviors and of enemies: these have state, of which there must be one copy. */
export const combat = {
  bodyOwners,
  castRay: castSceneRay,
  changeLook: changeObjectLook,
  dealBlow,
  explode: explodeInScene,
  get3DRenderer,
  getHits: getSceneHits,
  getHud: getWeaponHud,
  getParticles: getLayerParticles,
  getShootable,
  ghosts: ghostObjects,
  isSolid: isSolidObject,
  playSoundAt,
  reportDeath,
  showFireball,
  showHitMarker,
  showHole,
  showImpact,
  showSmoke,
};

function pickHitObjects(
  scene: RuntimeScene,
  lists: ObjectLists,
  candidates: Hit[],
  accepts: (hit: Hit) => boolean,
  weapon: string,
): boolean {
  const getHitsOf = (object: RuntimeObject) =>
    candidates.filter((hit) => hit.object === object && (!weapon || hit.weapon === weapon));
  if (!evtTools.lists.keep(lists, (object) => getHitsOf(object).some(accepts))) return false;
  const ofFirst = getHitsOf(evtTools.lists.allIn(lists)[0]!);
  getSceneHits(scene).picked = {
    ...ofFirst.at(-1)!,
    damage: ofFirst.reduce((sum, { damage }) => sum + damage, 0),
    isWeakSpot: ofFirst.some(({ isWeakSpot }) => isWeakSpot),
  };
  return true;
}

function getPicked(scene: RuntimeScene): Hit | undefined {
  const { picked, current } = getSceneHits(scene);
  return picked ?? current.at(-1);
}
const ofHit = (read: (hit: Hit) => number) => (scene: RuntimeScene) => {
  const hit = getPicked(scene);
  return hit ? read(hit) : 0;
};

evtTools['weapons'] = {
  objectWasHit: (scene: RuntimeScene, lists: ObjectLists, weapon = '') =>
    pickHitObjects(scene, lists, getSceneHits(scene).current, () => true, weapon),
  objectWasKilled(scene: RuntimeScene, lists: ObjectLists, weapon = ''): boolean {
    const { current, deaths } = getSceneHits(scene);
    return pickHitObjects(scene, lists, [...current, ...deaths], ({ isKill }) => isKill, weapon);
  },
  raycastHitsObject(
    scene: RuntimeScene,
    lists: ObjectLists,
    x: number,
    y: number,
    z: number,
    towardX: number,
    towardY: number,
    towardZ: number,
    reach = 0,
    layer = '',
  ): boolean {
    const direction = toVector({ x: towardX, y: towardY, z: towardZ }).normalize();
    const found = castSceneRay(
      scene,
      layer,
      { x, y, z },
      direction,
      reach > 0 ? reach : Number.POSITIVE_INFINITY,
      () => true,
      { leavesModels: true },
    );
    if (!evtTools.lists.keep(lists, (object) => object === found?.object || object === found?.part) || !found)
      return false;
    getSceneHits(scene).picked = {
      ...found,
      direction,
      attacker: null,
      weapon: '',
      damage: 0,
      isWeakSpot: false,
      isKill: false,
    };
    return true;
  },

  hitDamage: ofHit((hit) => hit.damage),
  hitX: ofHit((hit) => hit.position.x),
  hitY: ofHit((hit) => hit.position.y),
  hitZ: ofHit((hit) => hit.position.z),
  hitNormalX: ofHit((hit) => hit.normal.x),
  hitNormalY: ofHit((hit) => hit.normal.y),
  hitNormalZ: ofHit((hit) => hit.normal.z),
  hitDirectionX: ofHit((hit) => hit.direction.x),
  hitDirectionY: ofHit((hit) => hit.direction.y),
  hitDirectionZ: ofHit((hit) => hit.direction.z),
  hitDistance: ofHit((hit) => hit.distance),
  hitWeakSpot: ofHit((hit) => Number(hit.isWeakSpot)),
  hitWasWeakSpot: (scene: RuntimeScene) => getPicked(scene)?.isWeakSpot ?? false,
  hitWeapon: (scene: RuntimeScene) => getPicked(scene)?.weapon ?? '',
  hitsCount: (scene: RuntimeScene) => getSceneHits(scene).current.length,

  damageObjects(
    _scene: RuntimeScene,
    lists: ObjectLists,
    damage: number,
    x: number,
    y: number,
    z: number,
  ): void {
    for (const object of new Set(evtTools.lists.allIn(lists).map((part) => bodyOwners.get(part) ?? part))) {
      const position = getHitPlace(object);
      const way = getWay({ x: x || 0, y: y || 0, z: z || 0 }, position);
      const direction = way.clone().normalize();
      const normal = direction.clone().negate();
      dealBlow({
        object,
        part: null,
        attacker: null,
        weapon: '',
        damage,
        position,
        normal,
        direction,
        distance: way.length(),
      });
    }
  },
  createExplosion(
    scene: RuntimeScene,
    x: number,
    y: number,
    z: number,
    radius = 160,
    damage = 100,
    push = 700,
    sound = '',
    layer = '',
  ): void {
    explodeInScene(scene, {
      layer,
      position: { x, y, z },
      radius,
      damage,
      push,
      sound,
      volume: 100,
      attacker: null,
      weapon: '',
    });
  },
  impactEffect(
    scene: RuntimeScene,
    surfaceName: string,
    x: number,
    y: number,
    z: number,
    normalX = 0,
    normalY = 0,
    normalZ = 1,
    strength = 1,
    layer = '',
  ): void {
    const particles = getLayerParticles(scene, layer);
    const surface = findSurfaceName(surfaceName) ?? 'Concrete';
    const given = toVector({ x: normalX, y: normalY, z: normalZ }).normalize();
    const normal = given.lengthSq() > 0 ? given : up;
    showImpact(particles, surface, { x, y, z }, normal, strength);
    showHole(particles, surface, { x, y, z }, normal, 12, 10 * Math.sqrt(Math.max(0, strength)));
  },
  showHitMarker,
};

const getView = perScene((scene) => new SceneView(scene));

registerExtensionCallbacks('Weapons', {
  onScenePreEvents(scene) {
    const seconds = scene.getElapsedTime() / 1000;
    const hud = getWeaponHud(scene);
    publishHits(scene);
    getObjectLooks(scene).clear();
    hud.crosshair = null;
    hud.markerLeft = Math.max(0, hud.markerLeft - seconds);
    for (const [layer, particles] of getSceneParticles(scene))
      particles.step(scene.getLayer(layer).getElapsedTime() / 1000);
  },
  onBeforeDraw: (scene) => getView(scene).beforeDraw(),
  onAfterDraw: (scene) => getView(scene).afterDraw(),
  onSceneUnloading: (scene) => getView(scene).dispose(),
});
