/*
 * Fills a project with global objects, the objects of a scene and placed instances that use many
 * features of the model. The helpers `addAnimation` and `setProperties` serve both kinds of
 * objects, and `place` makes the instances. Names connect the parts: instances refer to `Keeper`
 * and `Gull`, and some types come from the extensions `Harbor` and `Workshop`.
 */
import {
  asCustomObjectConfiguration,
  asModel3DConfiguration,
  asSpineConfiguration,
  asSpriteConfiguration,
} from '../model/casts';
import { Polygon2d, VectorPolygon2d } from '../model/geometry/Polygon2d';
import type { InitialInstance } from '../model/instances/InitialInstance';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import { Model3DAnimation, SpineAnimation } from '../model/objects/ClipAnimation';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { Animation } from '../model/objects/sprites/Animation';
import { Point } from '../model/objects/sprites/Point';
import { Sprite } from '../model/objects/sprites/Sprite';
import type { vnObject } from '../model/objects/vnObject';
import type { Project } from '../project/Project';
import type { JsonRecord } from '../serialization/json';

export function addGlobalObjects(project: Project): void {
  const { objects } = project;
  const keeper = objects.insertNewObject(project, 'Sprite', 'Keeper', 0);
  // The three animations differ only in their names, one of which has a space.
  for (const name of ['Idle', 'Walk', 'Walk back']) addAnimation(keeper, name);
  asSpriteConfiguration(keeper.configuration).setPreScale(2);
  keeper.variables.insertNew('Health', 0).setValue(3);
  keeper.variables.insertNew('Bag', 1).getChild('Keys').setValue(1);
  keeper.setAssetStoreId('asset-keeper');
  keeper.effects.insertNewEffect('Outline', 0).setEffectType('Workshop::Fog');
  const platformer = 'PlatformBehavior::PlatformerObjectBehavior';
  keeper.addNewBehavior(project, platformer, 'Walking').updateProperty('maxSpeed', '180');
  // Replaces the default draught of `Harbor::Floating`, 5, for this object.
  keeper.addNewBehavior(project, 'Harbor::Floating', 'Floating').updateProperty('Draught', '12');

  const score = objects.insertNewObject(project, 'TextObject::Text', 'ScoreText', 1);
  setProperties(score, { text: 'Score: 0', font: 'font', characterSize: '32', isOutlineEnabled: '1' });
  objects.groups.insertNew('Everybody', 0).addObject('Keeper');
}

/**
 * Appends an animation with one direction and two frames: the first has its own points and
 * collision mask, the second keeps all defaults.
 */
function addAnimation(object: vnObject, name: string): void {
  const animation = new Animation();
  animation.setName(name);
  // The direction has to exist before `getDirection(0)` can return it.
  animation.setDirectionsCount(1);
  const direction = animation.getDirection(0);
  direction.setLoop(true);
  direction.setTimeBetweenFrames(0.125);
  direction.setMetadata('{"pskl":{}}');

  const frame = new Sprite();
  frame.setImageName('image');
  frame.getOrigin().setX(4);
  // Turns off the automatic center, so that the one set on the next line counts.
  frame.setDefaultCenterPoint(false);
  frame.getCenter().setY(9.5);
  const hand = new Point('Hand');
  hand.setX(20);
  frame.addPoint(hand);
  // As with the center, the automatic mask must be off for the custom one to count. A mask is a
  // list of polygons, here a single rectangle.
  frame.setFullImageCollisionMask(false);
  const mask = new VectorPolygon2d();
  mask.push_back(Polygon2d.createRectangle(10, 20));
  frame.setCustomCollisionMask(mask);
  direction.addSprite(frame);
  direction.addSprite(new Sprite());
  // Added last, when the animation is complete, so it doesn't matter whether the list keeps this
  // object or a copy.
  asSpriteConfiguration(object.configuration).getAnimations().addAnimation(animation);
}

/** One object of each type, in folders, with some values that users would give them. */
export function addSceneObjects(project: Project, objects: ObjectsContainer): void {
  // Inserts at the current count, which is the end of the list, so objects keep the order of the
  // calls below. Without properties, the object stays as its type creates it.
  const add = (type: string, name: string, properties: Record<string, string> = {}) => {
    const object = objects.insertNewObject(project, type, name, objects.getObjectsCount());
    setProperties(object, properties);
    return object;
  };
  const gull = add('Sprite', 'Gull');
  addAnimation(gull, 'Fly');
  gull.addNewBehavior(project, 'Workshop::Glow', 'Glow').updateProperty('picture', 'image');
  gull.getBehavior('Glow').setSynchronizedOverNetwork(false);
  gull.variables.insertNew('Hunger', 0).setValue(5);
  // `Gull` has a variable of the same name with 5. Both objects are in the group `Animals` below,
  // so its members share a variable with different values.
  add('Sprite', 'Crab').variables.insertNew('Hunger', 0).setValue(2);
  add('TiledSpriteObject::TiledSprite', 'Sea', { texture: 'image', width: '640' });
  add('PanelSpriteObject::PanelSprite', 'Sign', { texture: 'image', leftMargin: '8' });
  add('TextObject::Text', 'SignText', { text: 'Mind the gulls' }).setResourcesPreloading('manually');
  add('ParticleSystem::ParticleEmitter', 'Spray', { rendererType: 'Quad', particleTexture: 'image' });
  add('PrimitiveDrawing::Drawer', 'Chart', { fillColor: '1;2;3', absoluteCoordinates: '1' });
  add('TextEntryObject::TextEntry', 'Typing');
  add('Workshop::Lamp', 'Lamp', { power: '100', picture: 'image' });

  const tower = add('Workshop::Model', 'Tower', { modelResourceName: 'model3D', depth: '400' });
  const turn = new Model3DAnimation();
  turn.setName('Turn');
  // The source is set apart from the name shown above, and the two may differ. The fish below has
  // `Swim` and `swim`, which differ only in case.
  turn.setSource('Armature|Turn');
  turn.setShouldLoop(true);
  asModel3DConfiguration(tower.configuration).addAnimation(turn);
  const fish = add('Workshop::Skeleton', 'Fish', { spineResourceName: 'spine', skinName: 'Red' });
  const swim = new SpineAnimation();
  swim.setName('Swim');
  swim.setSource('swim');
  asSpineConfiguration(fish.configuration).addAnimation(swim);

  // `Cargo` is a property that the custom object itself declares, with the default `Nothing`.
  const boat = add('Harbor::Boat', 'Boat', { Cargo: 'Fish' });
  const configuration = asCustomObjectConfiguration(boat.configuration);
  // Must be the name of a variant that the extension gives its boat. That variant has a `Hull`
  // too, which the lines below configure.
  configuration.setVariantName('Old');
  configuration.setMarkedAsOverridingEventsBasedObjectChildrenConfiguration(true);
  // Changes the hull inside this boat object, not the one in the variant.
  configuration.getChildObjectConfiguration('Hull').updateProperty('width', '99');
  configuration.setChildObjectFolded('Hull', true);

  const { rootFolder, groups } = objects;
  // The second call runs on the new folder, so `animals` is the inner one, `Birds`. The gull ends
  // up in `Animals/Birds`, while nothing moves the crab.
  const animals = rootFolder.insertNewFolder('Animals', 0).insertNewFolder('Birds', 0);
  rootFolder.moveObjectFolderOrObjectToAnotherFolder(rootFolder.getObjectChild('Gull'), animals, 0);
  // The group has the same name as the outer folder but is independent of it: it also contains the
  // crab.
  const group = groups.insertNew('Animals', 0);
  for (const name of ['Gull', 'Crab']) group.addObject(name);
}

/**
 * Throws at the first property that the configuration refuses, so a misspelled name or a missing
 * type shows up at once. Those before it have been set by then.
 */
function setProperties(object: vnObject, properties: Record<string, string>): void {
  for (const [name, value] of Object.entries(properties))
    if (!object.configuration.updateProperty(name, value))
      throw new Error(`"${object.name}" refuses ${name} = ${value}.`);
}

/** One instance with the usual, and one with everything that an instance can have. */
export function placeInstances(project: Project, instances: InitialInstancesContainer): void {
  // `Keeper` is a global object, while the gull below belongs to the scene's own objects.
  place(instances, 'Keeper', { x: 100, y: 40.5 });
  const gull = place(instances, 'Gull', {
    x: -12,
    y: 300,
    z: 5,
    angle: 45,
    rotationX: 10,
    rotationY: 20,
    flippedX: true,
    flippedY: true,
    flippedZ: true,
    opacity: 128,
    zOrder: 12,
    layer: 'Sky',
    customSize: true,
    width: 64,
    height: 32,
    customDepth: true,
    depth: 8,
    keepRatio: false,
    hidden: true,
    locked: true,
    sealed: true,
  });
  gull.setRawDoubleProperty('animation', 1);
  gull.setRawStringProperty('note', 'The hungry one');
  // The instance has its own value, 9, beside the 5 of its object.
  gull.variables.insertNew('Hunger', 0).setValue(9);
  // Overrides one property of the behavior for this instance; the object itself sets `picture`.
  gull.addNewBehaviorOverriding(project, 'Workshop::Glow', 'Glow').updateProperty('radius', '80');
}

/**
 * Loads the saved form of a new instance with the given values laid over it, so fields that aren't
 * given keep their initial values. For the keeper, just the name, `x` and `y` change. The values
 * come last and would win over `objectName` if they had a `name`.
 */
function place(
  instances: InitialInstancesContainer,
  objectName: string,
  values: JsonRecord,
): InitialInstance {
  const instance = instances.insertNewInitialInstance();
  instance.load({ ...instance.save(), name: objectName, ...values });
  return instance;
}
