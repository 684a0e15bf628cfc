/**
 * The conditions and actions that nearly every game uses, with the words that beginners look for them by. A search
 * lists them before the many specialized ones whose names hold the same word.
 */
export const everydayInstructions: Readonly<Record<string, string>> = {
  DepartScene: 'start beginning begins scene',
  KeyFromTextPressed: 'key pressed keyboard',
  KeyFromTextJustPressed: 'key just pressed keyboard',
  MouseButtonJustPressed: 'click tap mouse button',
  IsCursorOnObject: 'click hover mouse cursor',
  Collision: 'collision collides hit touches overlaps',
  NumberVariable: 'compare variable value score',
  CompareTimer: 'timer every seconds',
  'BuiltinCommonInstructions::CompareNumbers': 'compare numbers',
  'PlatformBehavior::IsOnFloor': 'floor ground',

  SetNumberVariable: 'change set variable value score',
  Create: 'create spawn object',
  Delete: 'delete destroy remove kill object',
  SetPosition: 'move teleport position',
  AddForceAngle: 'move push',
  AddForceTowardPosition: 'move chase',
  PlaySound: 'play sound audio',
  PlayMusic: 'play music audio',
  Scene: 'change scene level restart',
  ResetTimer: 'start reset timer',
  CentreCamera: 'camera follow',
  Wait: 'wait delay',
  'TextContainerCapability::TextContainerBehavior::SetValue': 'change set text',
  'PlatformBehavior::SimulateJumpKey': 'jump',
  'Physics3D::PhysicsCharacter3D::SimulateJumpKey': 'jump',
};
