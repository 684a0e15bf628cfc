/*
 * Extends the rich project so that its names turn up in many kinds of places, and returns it. The
 * extension `Harbor` first gets more functions and properties, then the extensions are declared,
 * and only then do objects receive values for the new properties and the scenes receive their
 * actions. Actions are written as short strings that `addActions` turns into events.
 */
import { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsContainer } from '../events/extensions/EventsFunctionsContainer';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Project } from '../project/Project';
import { WholeProjectRefactorer } from '../refactoring';
import { addActions } from './actions';
import { declareExtensions } from './declareExtensions';
import { buildRichProject } from './richProject';

/**
 * The rich project, with events that name everything in it in every way: as parameters, inside expressions, in the
 * functions of its extension. They also contain lookalikes.
 */
export function buildProjectWithUses(): Project {
  const project = buildRichProject();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  addFunctions(harbor.eventsFunctions);
  addToFloating(harbor);
  addToBoat(harbor);
  // Comes after all additions to `Harbor` and before the lines that use them, such as the new
  // `Floating` behavior of `Gull` and the values of `Surface` and `Board`.
  declareExtensions(project);
  const shore = project.getLayout('Shore');
  // The same id appears as the text `"board-1"` in the `Harbor::Signal` action of the scene.
  shore.objects.getObject('Boat').configuration.updateProperty('Board', 'board-1');
  const gull = shore.objects.getObject('Gull');
  // `Gull` is an object of the scene and gets the behavior here, while the global object `Keeper`
  // already has one of that name.
  const ofGull = gull.addNewBehavior(project, 'Harbor::Floating', 'Floating');
  const ofKeeper = project.objects.getObject('Keeper').getBehavior('Floating');
  for (const floating of [ofGull, ofKeeper]) {
    floating.updateProperty('Surface', 'Sky');
    // The spacing after the commas differs, so whatever reads this list has to cope with both
    // forms.
    floating.updateProperty('Rivals', 'Animals, Gull,Keeper');
  }
  // Set for `Gull` alone; the loop above covers what both behaviors share.
  ofGull.updateProperty('Gait', 'Fly');
  addActions(shore.events, shoreActions);
  addActions(project.getExternalEvents('Weather').events, ['Hide Gull', 'SetX Keeper|=|Gull.X()']);
  addActions(project.getLayout('Menu').events, menuActions);
  return project;
}

/**
 * Each string is an instruction type, a space, and the parameters separated by `|`. `Scene
 * |"Menu"|yes` thus has a blank first parameter, then `"Menu"` and `yes`. In the lookalikes a name
 * is mere text: in `"Gull" + Gull.ObjectName() + "The Sky over Gull.X()"` only the middle `Gull`
 * refers to the object.
 */
const shoreActions = [
  // Objects, their variables, behaviors and functions
  'SetX Gull|=|Gull.X() + Keeper.X() * Gull.Distance(Keeper)',
  'SetX Animals|=|Animals.Hunger + Everybody.Health',
  'SetNumberObjectVariable Gull|Hunger|+|Gull.Hunger + Gull.Floating::Speed(Gull.Hunger, 2)',
  'Harbor::Floating::SetSpeed Gull|Floating|1|2|=|5|',
  'Harbor::Boat::Load Boat|Boat.Crew("Gull")|',
  'SetWindowTitle |"Gull" + Gull.ObjectName() + "The Sky over Gull.X()"',
  // Variables of all places
  'SetNumberVariable Score|+|Score + Wind + Settings.Music + Settings["Music"]',
  'ModVarGlobal Settings.Music|=|VariableChildCount(Settings)',
  'ModVarScene Wind|=|Round(Wind)',
  'SetWindowTitle |"Wind" + PlayerName',
  // Layers, effects, points and animations
  'ShowLayer |"Sky"',
  'Create |Gull|CameraX("Sky")|0|"Sky"',
  'EnableLayerEffect |"Sky"|"Fog"|yes',
  'EnableLayerEffect |"Interface"|"Fog"|yes',
  'ShowLayer |"Sky" + "Fog"',
  'SetX Gull|=|Gull.PointX("Hand") + Keeper.PointX("Hand")',
  'ChangeAnimationName Gull|=|"Fly"',
  'ChangeAnimationName Crab|=|"Fly"',
  'EffectCapability::EffectBehavior::EnableEffect Keeper|Effect|"Outline"|yes',
  // What the project itself has
  'Scene |"Menu"|yes',
  'CreateObjectsFromExternalLayout |"Storm"|0|0|0',
  'Harbor::Signal |Boat|"Sky"|"Swell"|"board-1"|"Menu"|image|',
  'SetWindowTitle |"Menu" + "Storm"',
  'SetX Gull|=|Harbor::Depth(Harbor::Depth(1, 2), 3)',
];

/** The scene has none of the things that it names, but others of their names. */
const menuActions = [
  'ShowLayer |"Sky"',
  'SetNumberVariable Score|+|Score + Settings.Music',
  'SetX Keeper|=|Keeper.X()',
];

function addFunctions(functions: EventsFunctionsContainer): void {
  // The scene calls this with a blank before and a blank after the six values, so `Boats` is
  // parameter 1 and `Where` parameter 2.
  const signal = add(functions, 'Signal', EventsFunction.Action, [
    ['Boats', 'objectList', 'Harbor::Boat'],
    ['Where', 'layer'],
    ['Curve', 'easing'],
    ['Board', 'leaderboardId'],
    ['Place', 'sceneName'],
    ['Picture', 'imageResource'],
  ]);
  // The numbers count the blank first parameter as 0, which makes these `Boats` and `Where`.
  signal.setSentence('Signal to _PARAM1_ on _PARAM2_');
  // The function also calls itself, handing on its own parameters except for the easing, which is
  // the text `"Roll"`. `BoatsCount` begins like the parameter `Boats` but is a name of its own.
  addActions(signal.events, [
    'SetX Boats|=|Boats.X()',
    'ShowLayer |Where',
    'Harbor::Signal |Boats|Where|"Roll"|Board|Place|Picture|',
    'Harbor::Boat::Load Boats|Tide + BoatsCount|',
  ]);
  // The scene nests this expression in itself, as `Harbor::Depth(Harbor::Depth(1, 2), 3)`.
  add(functions, 'Depth', EventsFunction.Expression, [
    ['Left', 'expression'],
    ['Top', 'expression'],
  ]);
}

function addToFloating(harbor: EventsFunctionsExtension): void {
  const floating = harbor.behaviors.get('Floating');
  // `Surface` and `Pose` say what they name through their type. `Rivals` and `Gait` are plain
  // strings that say it through their extra info, so both ways are present.
  floating.properties.insertNew('Surface', 3).setType('Layer').setValue('Sky');
  floating.properties.insertNew('Pose', 4).setType('ObjectAnimationName').setValue('Fly');
  floating.properties.insertNew('Rivals', 5).setType('String').addExtraInfo('objects');
  floating.properties.insertNew('Gait', 6).setType('String').addExtraInfo('objectAnimationName');
  const functions = floating.eventsFunctions;
  const speed = add(functions, 'Speed', EventsFunction.ExpressionAndCondition, []);
  // `Speed` is named as the getter, and only `Speed` is given `Factor` and `Offset` below. The
  // scene's call of `SetSpeed` passes 1 and 2 for them, ahead of the operator `=` and the value 5.
  add(functions, 'SetSpeed', EventsFunction.ActionWithOperator, []).setGetterName('Speed');
  // Has to run before `Factor` and `Offset` are added, so that they follow the object and the
  // behavior, as in `Gull|Floating|1|2`.
  WholeProjectRefactorer.ensureBehaviorEventsFunctionsProperParameters(harbor, floating);
  for (const name of ['Factor', 'Offset']) speed.parameters.addNewParameter(name).setType('expression');
  // `Draught` is used by its bare name, as the target of a variable action and through
  // `PropertyDraught()`.
  addActions(speed.events, [
    'SetReturnNumber |Object.Behavior::Speed(Factor, Offset) * Factor + Draught + SeaLevel',
    'SetNumberVariable Draught|=|Object.Behavior::PropertyDraught()',
  ]);
}

function addToBoat(harbor: EventsFunctionsExtension): void {
  const boat = harbor.objects.get('Boat');
  boat.properties.insertNew('Board', 1).setType('LeaderboardId');
  // The choice itself holds names: `Hull.Text` to the left of the equals sign and `Cargo` to the
  // right.
  boat.properties.insertNew('_PropertyMapping', 2).setType('Choice').addChoice('Hull.Text=Cargo', '');
  const load = add(boat.eventsFunctions, 'Load', EventsFunction.Action, []);
  const crew = add(boat.eventsFunctions, 'Crew', EventsFunction.Expression, []);
  // As with the behavior, the function's own parameters come after this call, so the object stays
  // first: `Object|Amount`.
  WholeProjectRefactorer.ensureObjectEventsFunctionsProperParameters(harbor, boat);
  load.parameters.addNewParameter('Amount').setType('expression');
  crew.parameters.addNewParameter('Kind').setType('string');
  addActions(load.events, [
    'SetX Hull|=|Hull.X() + Amount + Object.Crew(Cargo)',
    'ShowLayer |""',
    'Harbor::Boat::Load Object|Amount|',
  ]);
}

/**
 * Appends a function by using the current count as its position. Pass an empty list where
 * parameters may only be added after the proper ones are ensured.
 */
function add(
  functions: EventsFunctionsContainer,
  name: string,
  type: number,
  parameters: readonly (readonly [name: string, type: string, extraInfo?: string])[],
): EventsFunction {
  const added = functions.insertNewEventsFunction(name, functions.getEventsFunctionsCount());
  added.setFunctionType(type);
  for (const [parameterName, parameterType, extraInfo = ''] of parameters)
    added.parameters.addNewParameter(parameterName).setType(parameterType).setExtraInfo(extraInfo);
  return added;
}
