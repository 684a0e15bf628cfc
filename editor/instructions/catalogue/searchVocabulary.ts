/** The words by which users and agents look for conditions and actions that have other names here. */

/**
 * The conditions and actions that nearly every game uses, with the words that beginners look for them by. A search
 * lists them before the many specialized ones whose names hold the same word.
 */
export const everydayInstructions: Readonly<Record<string, string>> = {
  DepartScene: 'start beginning begins scene',
  KeyFromTextPressed: 'key pressed keyboard arrow space',
  KeyFromTextJustPressed: 'key just pressed keyboard space',
  MouseButtonJustPressed: 'click tap mouse button',
  IsCursorOnObject: 'click hover mouse cursor',
  Collision: 'collision collides hit touches overlaps collects hurt damage dies',
  NumberVariable:
    'compare variable value score lives life counter points health hp dies game over coins money buy sell',
  CompareTimer: 'timer every seconds',
  'BuiltinCommonInstructions::CompareNumbers': 'compare numbers',
  'PlatformBehavior::IsOnFloor': 'floor ground',

  SetNumberVariable:
    'change set variable value score lives life counter points health hp hurt damage coins money buy sell pay',
  Create: 'create spawn object',
  Delete: 'delete destroy remove kill object dies disappears',
  Separate: 'collision wall obstacle solid block',
  SetZOrder: 'in front of behind above below order',
  SetPosition: 'move teleport position',
  AddForceAngle: 'move push',
  AddForceTowardPosition: 'move chase',
  PlaySound: 'play sound audio',
  PlayMusic: 'play music audio',
  Scene: 'change go to next scene level restart game over win lose dies',
  ResetTimer: 'start reset timer',
  CentreCamera: 'camera follow',
  Wait: 'wait delay',
  'TextContainerCapability::TextContainerBehavior::SetValue': 'change set text',
  'PlatformBehavior::SimulateJumpKey': 'jump',
  'Physics3D::PhysicsCharacter3D::SimulateJumpKey': 'jump',
};

/** Words of other engines, and of game makers, for what has another name here. */
export const synonyms: Readonly<Record<string, string>> = {
  set: 'change',
  modify: 'change',
  destroy: 'delete',
  kill: 'delete',
  spawn: 'create',
  instantiate: 'create',
  collide: 'collision',
  colliding: 'collision',
  overlap: 'collision',
  restart: 'change',
  reload: 'change',
  begin: 'start',
  beginning: 'start',
  begun: 'start',
  colour: 'color',
  centre: 'center',
  keyboard: 'key',
  click: 'cursor',
  hover: 'cursor',
  string: 'text',
  value: 'number',
  length: 'count',
  items: 'child',
  elements: 'child',
  children: 'child',
  var: 'variable',
};
