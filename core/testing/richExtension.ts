/*
 * Builds one extension through the setters of the model, with values in many of its fields, so
 * that there is something to save, export or compare. `addHarbor` fills the extension's own fields
 * and then passes it to three helpers, which change it in place and return nothing. The parts
 * refer to each other by name, so renaming one means changing the strings that mention it.
 */
import { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Project } from '../project/Project';
import { boatEvents, floatingEvents, soundHornEvents } from './richSheets';

/** The extension `Harbor`: functions, the behavior `Floating`, and the custom object `Boat` with two variants. */
export function addHarbor(project: Project): void {
  const harbor = project.insertNewEventsFunctionsExtension('Harbor', 0);
  harbor.setFullName('Harbor');
  harbor.setShortDescription('Boats and what they need.');
  harbor.setDescription('Boats that **float**.');
  harbor.setVersion('1.2.3');
  harbor.setCategory('Game mechanic');
  harbor.setDimension('2D');
  harbor.setAuthor('Ada Grey');
  harbor.setOrigin('varnoth-extension-store', 'Harbor');
  harbor.getTags().push_back('boat');
  // Adding returns the new entry, and its setters return it again, which allows these chains.
  harbor.addDependency().setName('Knots').setVersion('2.0.0');
  harbor.addSourceFile().setResourceName('javascript').setIncludePosition('first');
  harbor.globalVariables.insertNew('BoatsCount', 0).setValue(1);
  harbor.sceneVariables.insertNew('Tide', 0).setBool(true);
  harbor.namedEasings.insertNewNamedEasing('Roll', 0).setX1(0.9);
  harbor.tests.insertNewTest('Boats float', 0).setDescription('Even in a storm.');
  // The behavior is added before the custom object, whose instances below name it as
  // `Harbor::Floating`.
  addFunctions(harbor);
  addFloating(harbor);
  addBoat(project, harbor);
}

function addFunctions({ eventsFunctions }: EventsFunctionsExtension): void {
  const horn = eventsFunctions.insertNewEventsFunction('SoundHorn', 0);
  horn.setFullName('Sound the horn');
  // The placeholder counts from one, while `Times` is inserted below at position 0.
  horn.setSentence('Sound the horn _PARAM1_ times');
  horn.setGroup('Sounds');
  horn.parameters.insertNewParameter('Times', 0).setType('expression').setDescription('How often');
  horn.parameters.insertNewParameter('Listeners', 1).setType('objectList');
  // The group lists the parameter `Listeners` by its name, as if it were an object.
  horn.objectGroups.insertNew('Ears', 0).addObject('Listeners');
  horn.events.load(soundHornEvents);

  const depth = eventsFunctions.insertNewEventsFunction('WaterDepth', 1);
  // This function gets neither parameters nor events: it differs from the horn by its type and by
  // being private.
  depth.setFunctionType(EventsFunction.ExpressionAndCondition);
  depth.setFullName('Water depth');
  depth.setPrivate(true);
}

function addFloating({ behaviors }: EventsFunctionsExtension): void {
  const floating = behaviors.insertNew('Floating', 0);
  floating.setFullName('Floating');
  const { properties, sharedProperties, eventsFunctions } = floating;
  // Values are text whatever the type of the property: `5` for a number, `true` for a boolean.
  properties.insertNew('Draught', 0).setType('Number').setValue('5').setLabel('Draught');
  properties.insertNew('Flag', 1).setType('Boolean').setValue('true').setGroup('Look');
  // The value is the first argument of a choice, and the second is its label.
  properties.insertNew('Size', 2).setType('Choice').setValue('Big').addChoice('Big', 'Big boat');
  sharedProperties.insertNew('SeaLevel', 0).setType('Number').setValue('300');
  eventsFunctions.insertNewEventsFunction('doStepPreEvents', 0).events.load(floatingEvents);
}

function addBoat(project: Project, { objects }: EventsFunctionsExtension): void {
  const boat = objects.insertNew('Boat', 0);
  boat.setFullName('Boat');
  boat.setDefaultName('MyBoat');
  boat.markAsAnimatable(true);
  boat.markAsInnerAreaFollowingParentSize(true);
  boat.properties.insertNew('Cargo', 0).setType('String').setValue('Nothing');
  boat.eventsFunctions.insertNewEventsFunction('onCreated', 0).events.load(boatEvents);

  const { defaultVariant, variants } = boat;
  defaultVariant.setAreaMaxX(200);
  // `Old` is inserted while this list is built, so both variants exist before the first round.
  // Both get the same objects and instance, but only the default one has its area changed.
  for (const variant of [defaultVariant, variants.insertNewVariant('Old', 0)]) {
    const hull = variant.objects.insertNewObject(project, 'PanelSpriteObject::PanelSprite', 'Hull', 0);
    hull.configuration.updateProperty('texture', 'image');
    variant.objects.insertNewObject(project, 'Sprite', 'Sail', 1);
    const placed = variant.instances.insertNewInitialInstance();
    // An instance finds its object by name, so this has to match the `Hull` inserted above.
    placed.setObjectName('Hull');
    // Overrides the behavior's default for this instance alone: a draught of 3 instead of 5.
    placed.addNewBehaviorOverriding(project, 'Harbor::Floating', 'Floating').updateProperty('Draught', '3');
  }
  // Works only after the loop above, whose list creates `Old`.
  variants.getVariant('Old').setAssetStoreAssetId('asset-boat');
}
