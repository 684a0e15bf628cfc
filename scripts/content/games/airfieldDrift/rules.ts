import type { JsonRecord } from '@core/serialization/json';
import { action, always, awaited, condition, join, not, once, otherwise, when } from '@core/testing/writeEvents';
import { comment, group, musicFile, sound } from '../../records';

const key = (name: string) => condition('KeyFromTextPressed', `"${name}"`);
const set = (name: string, operator: string, value: string) =>
  action('SetNumberVariable', name, operator, value);
const setOf = (object: string, name: string, operator: string, value: string) =>
  action('SetNumberObjectVariable', object, name, operator, value);
const compare = (left: string, operator: string, right: string) =>
  condition('BuiltinCommonInstructions::CompareNumbers', left, operator, right);
const number = (name: string, operator: string, value: string) =>
  condition('NumberVariable', name, operator, value);
const isNow = (part: string) => condition('StringVariable', 'Part', '=', `"${part}"`);
const goTo = (part: string) => action('SetStringVariable', 'Part', '=', `"${part}"`);
const write = (object: string, content: string) =>
  action('TextContainerCapability::TextContainerBehavior::SetValue', object, 'Text', '=', content);
const of3D = (name: string, object: string, operator: string, value: string) =>
  action(`Scene3D::Base3DBehavior::Set${name}`, object, 'Object3D', operator, value);
const play = (name: string, volume = 60) => action('PlaySound', sound(name), 'no', String(volume), '1');
const loop = (name: string, channel: number) =>
  action('PlaySoundOnChannel', sound(name), String(channel), 'yes', '0', '1');
const useEffect = (name: string, isUsed: 'yes' | 'no') => action('EnableLayerEffect', '""', `"${name}"`, isUsed);
const tune = (name: string, property: string, value: string) =>
  action('SetLayerEffectParameter', '""', `"${name}"`, `"${property}"`, value);
const tint = (name: string, property: string, value: string) =>
  action('SetLayerEffectStringParameter', '""', `"${name}"`, `"${property}"`, `"${value}"`);

const start = group(
  'Start',
  when(
    [condition('DepartScene')],
    [
      set('NutsLeft', '=', 'SceneInstancesCount(Nut)'),
      action('ReadNumberFromStorage', '"Airfield"', '"Best"', 'Best'),
      action('Hide', 'Arrow'),
      action('HideLayer', '"Score"'),
      loop('engine', 1),
      loop('skid', 2),
      action('PlayMusicOnChannel', musicFile('sunset_theme'), '1', 'yes', '35', '1'),
    ],
  ),
  when(
    [
      isNow('Title'),
      join('Or', condition('AnyKeyPressed'), condition('MouseButtonPressed', '"Left"')),
    ],
    [
      goTo('Drive'),
      action('HideLayer', '"Title"'),
      action('ShowLayer', '"Score"'),
      action('Show', 'Arrow'),
      play('checkpoint', 50),
    ],
  ),
);

const timeOfDay = group(
  'Time of day',
  comment('The scene variable "Look" says when the race is: 0 at sunset, 1 at night, 2 on a clear day.'),
  when(
    [condition('DepartScene'), number('Look', '=', '1')],
    [
      useEffect('Sunset sky', 'no'),
      useEffect('Night sky', 'yes'),
      tint('3D look: Sun', 'color', '150;170;255'),
      tune('3D look: Sun', 'intensity', '0.5'),
      tint('3D look: Fog', 'color', '38;46;92'),
    ],
  ),
  when(
    [condition('DepartScene'), number('Look', '=', '2')],
    [
      useEffect('Sunset sky', 'no'),
      useEffect('Day sky', 'yes'),
      tint('3D look: Sun', 'color', '255;250;235'),
      tune('3D look: Sun', 'elevation', '35'),
      tint('3D look: Fog', 'color', '190;222;245'),
    ],
  ),
);

const controls = group(
  'Controls',
  always(set('Gas', '=', '0'), set('Turn', '=', '0'), set('Grip', '=', '7 - 3 * Abs(Steering) * Speed / 2600')),
  when(
    [isNow('Drive')],
    [],
    when([join('Or', key('Up'), key('W'))], [set('Gas', '=', '1')]),
    when([join('Or', key('Down'), key('S'))], [set('Gas', '=', '-1')]),
    when([join('Or', key('Left'), key('A'))], [set('Turn', '-', '1')]),
    when([join('Or', key('Right'), key('D'))], [set('Turn', '+', '1')]),
    comment('The hand brake lets the car slide.'),
    when([key('Space')], [set('Grip', '=', '1.8')]),
    comment('With the mouse or a finger: the car drives where one points. At the lower edge, it brakes.'),
    when(
      [condition('MouseButtonPressed', '"Left"')],
      [
        set('Gas', '=', '1'),
        set('Turn', '=', 'Clamp((CursorX("Score") - SceneWindowWidth() / 2) / 350, -1, 1)'),
      ],
      when([condition('CursorY', '>', 'SceneWindowHeight() * 0.85', '"Score"')], [set('Gas', '=', '-1')]),
    ),
  ),
);

const driving = group(
  'Driving',
  comment('Grass slows the car down.'),
  when(
    [condition('IsPointInside', 'Road', 'Car.X()', 'Car.Y()')],
    [set('Drag', '=', '0.5')],
  ),
  otherwise([], [set('Drag', '=', '1.1')]),
  always(
    set('Speed', '+', 'Gas * 1300 * TimeDelta()'),
    set('Speed', '=', 'Lerp(Speed, 0, Drag * TimeDelta())'),
    set('Steering', '=', 'Lerp(Steering, Turn, Min(1, 8 * TimeDelta()))'),
    action('SetAngle', 'Car', '+', 'Steering * 120 * Clamp(Speed / 700, -1, 1) * TimeDelta()'),
  ),
  comment(
    '"Course" is where the car really goes. It follows the nose of the car: the less grip the tyres have, the later. The difference is what makes a drift.',
  ),
  always(
    set('Course', '+', 'AngleDifference(Car.Angle(), Course) * Min(1, Grip * TimeDelta())'),
    set('Slide', '=', 'Abs(AngleDifference(Car.Angle(), Course))'),
    action('AddForceAngle', 'Car', 'Course', 'Speed', '0'),
  ),
  comment('The car leans in bends, and its wheels turn with its speed.'),
  always(
    of3D('RotationX', 'Car', '=', '-5 * Steering * Speed / 2600'),
    of3D('RotationY', 'Car', '=', 'Lerp(Car.Object3D::RotationY(), -1.5 * Gas, Min(1, 6 * TimeDelta()))'),
    action('AnimatableCapability::AnimatableBehavior::SetSpeedScale', 'Car', 'Animation', '=', 'Speed / 800'),
    action('SetSoundChannelVolume', '1', '=', '6 + 16 * Abs(Speed) / 2600'),
  ),
  comment('The airfield ends at the hills.'),
  always(
    action('SetX', 'Car', '=', 'Clamp(Car.X(), 7500, 34500)'),
    action('SetY', 'Car', '=', 'Clamp(Car.Y(), 1000, 12500)'),
  ),
);

const drifting = group(
  'Drifting',
  when(
    [isNow('Drive'), number('Slide', '>', '17'), number('Speed', '>', '800')],
    [
      set('DriftPoints', '+', 'DriftRate * TimeDelta()'),
      write('DriftText', '"Drift +" + ToString(Round(DriftPoints))'),
      action('SetSoundChannelVolume', '2', '=', '30'),
      action('ResetTimer', '"Since the drift"'),
    ],
    comment('Smoke and marks on the ground, 25 times a second.'),
    when(
      [condition('CompareTimer', '"Marks"', '>', '0.04')],
      [
        action('ResetTimer', '"Marks"'),
        action(
          'Create',
          'SkidMarks',
          'Car.X() + XFromAngleAndDistance(Car.Angle(), -128)',
          'Car.Y() + YFromAngleAndDistance(Car.Angle(), -128)',
          '""',
        ),
        of3D('Z', 'SkidMarks', '=', '18'),
        action('SetAngle', 'SkidMarks', '=', 'Course'),
        action('Create', 'Smoke', 'SkidMarks.X() + RandomInRange(-80, 80)', 'SkidMarks.Y() + RandomInRange(-80, 80)', '""'),
        of3D('Z', 'Smoke', '=', '30'),
        setOf('Smoke', 'Size', '=', 'RandomFloatInRange(0.7, 1.3)'),
      ],
    ),
  ),
  otherwise([], [action('SetSoundChannelVolume', '2', '=', '0')]),
  comment('The points of a drift count once it is over.'),
  when(
    [number('DriftPoints', '>', '0'), condition('CompareTimer', '"Since the drift"', '>', '0.6')],
    [set('Score', '+', 'Round(DriftPoints)'), set('DriftPoints', '=', '0'), write('DriftText', '""')],
  ),
  comment('Smoke rises, grows and shrinks again.'),
  always(
    of3D('Z', 'Smoke', '+', '160 * TimeDelta()'),
    action(
      'ScalableCapability::ScalableBehavior::SetValue',
      'Smoke',
      'Scale',
      '=',
      '0.1 + 1.9 * Smoke.Size * Sin(Smoke.ObjectTimer("Age") * 4.5)',
    ),
  ),
  when([condition('ObjectTimer', 'Smoke', '"Age"', '>', '0.65')], [action('Delete', 'Smoke')]),
  when([condition('ObjectTimer', 'SkidMarks', '"Age"', '>', '3')], [action('Delete', 'SkidMarks')]),
);

const nuts = group(
  'Golden nuts',
  always(action('Rotate', 'Nut', '140'), of3D('Z', 'Nut', '=', '20 + 18 * Sin(TimeFromStart() * 3 + Nut.X())')),
  when(
    [isNow('Drive'), condition('Collision', 'Car', 'Nut')],
    [
      set('Score', '+', 'NutPoints'),
      set('NutsLeft', '-', '1'),
      play('coin'),
      action('Delete', 'Nut'),
    ],
  ),
  comment('The arrow over the car shows the way to the nearest one.'),
  when(
    [condition('PickNearest', 'Nut', 'Car.X()', 'Car.Y()')],
    [
      action('SetPosition', 'Arrow', 'Car.X()', 'Car.Y()'),
      action('RotateTowardPosition', 'Arrow', 'Nut.X()', 'Nut.Y()', '0'),
      of3D('Z', 'Arrow', '=', '330 + 14 * Sin(TimeFromStart() * 6)'),
    ],
  ),
);

const crashes = group(
  'Crashes',
  comment('A cone that the car hits flies off.'),
  when(
    [condition('Collision', 'Car', 'Cone'), condition('NumberObjectVariable', 'Cone', 'Rise', '=', '0')],
    [
      setOf('Cone', 'Rise', '=', '300 + Abs(Speed) * 0.35'),
      action('AddForceAngle', 'Cone', 'Car.AngleToObject(Cone)', 'Abs(Speed) * 0.9', '0.985'),
      set('Speed', '*', '0.97'),
      play('clonk', 50),
    ],
  ),
  when(
    [condition('NumberObjectVariable', 'Cone', 'Rise', '!=', '0')],
    [
      setOf('Cone', 'Rise', '-', '1800 * TimeDelta()'),
      of3D('Z', 'Cone', '+', 'Cone.Rise * TimeDelta()'),
      of3D('RotationX', 'Cone', '+', '500 * TimeDelta()'),
    ],
    comment('Back on the ground, it lies on its side.'),
    when(
      [condition('Scene3D::Base3DBehavior::Z', 'Cone', 'Object3D', '<', '30')],
      [
        setOf('Cone', 'Rise', '=', '0'),
        of3D('Z', 'Cone', '=', '45'),
        of3D('RotationX', 'Cone', '=', '90'),
        action('Stop', 'Cone'),
      ],
    ),
  ),
  comment('What is built on the ground stops the car.'),
  when(
    [condition('Collision', 'Car', 'Obstacles')],
    [action('Separate', 'Car', 'Obstacles')],
    when([once()], [set('Speed', '*', '-0.35'), play('clonk', 80)]),
  ),
);

const end = group(
  'Time and end',
  when([isNow('Drive')], [set('TimeLeft', '-', 'TimeDelta()')]),
  when(
    [isNow('Drive'), number('NutsLeft', '=', '0')],
    [
      goTo('End'),
      set('Score', '+', 'Round(TimeLeft) * 100'),
      write('ResultText', '"All nuts found!"'),
      play('win', 70),
    ],
  ),
  when(
    [isNow('Drive'), number('TimeLeft', '<=', '0')],
    [goTo('End'), set('TimeLeft', '=', '0'), write('ResultText', '"Time is up!"'), play('lose', 70)],
  ),
  when(
    [isNow('End'), once()],
    [
      set('Score', '+', 'Round(DriftPoints)'),
      set('Best', '=', 'Max(Best, Score)'),
      action('EcrireFichierExp', '"Airfield"', '"Best"', 'Best'),
      write('PointsText', '"Points: " + ToString(Score) + "     Best: " + ToString(Best)'),
      action('ShowLayer', '"End"'),
      action('Hide', 'Arrow'),
      awaited(action('Wait', '1')),
      goTo('Again'),
    ],
  ),
  when(
    [isNow('Again'), join('Or', key('Space'), condition('MouseButtonPressed', '"Left"'))],
    [action('Scene', '"Airfield"', 'yes')],
  ),
);

const display = group(
  'Display',
  always(
    write('ScoreText', 'ToString(Score)'),
    write('NutText', 'ToString(NutsLeft)'),
    write('TimeText', 'ToString(Ceil(TimeLeft))'),
    write('SpeedText', 'ToString(Round(Abs(Speed) * 0.06)) + " km/h"'),
  ),
  when([number('TimeLeft', '<', '10')], [action('TextObject::Text::SetColor', 'TimeText', '"255;90;70"')]),
);

const camera = group(
  'Camera',
  comment('Around the car while the title is shown, then behind it.'),
  when([not(isNow('Drive'))], [set('View', '+', '14 * TimeDelta()')]),
  otherwise([], [set('View', '+', 'AngleDifference(Course, View) * Min(1, 4 * TimeDelta())')]),
  always(
    action('CameraX', '=', 'Car.X() - XFromAngleAndDistance(View, 820 + Abs(Speed) * 0.06)', '""'),
    action('CameraY', '=', 'Car.Y() - YFromAngleAndDistance(View, 820 + Abs(Speed) * 0.06)', '""'),
    action('Scene3D::SetCameraZ', '=', '330', '""', '0'),
    action(
      'Scene3D::TurnCameraTowardPosition',
      'Car.X() + XFromAngleAndDistance(View, 300)',
      'Car.Y() + YFromAngleAndDistance(View, 300)',
      '150',
      '""',
      '0',
      'no',
    ),
    action('Scene3D::SetCameraFov', '=', '52 + 12 * Abs(Speed) / 2600', '""', '0'),
  ),
);

export const rules: readonly JsonRecord[] = [
  comment(
    'Collect all golden nuts before the time is up, and drift for more points. In the project variables, "NutPoints" says what a nut is worth, and "DriftRate" what a second of drifting is.',
  ),
  start,
  timeOfDay,
  controls,
  driving,
  drifting,
  nuts,
  crashes,
  end,
  display,
  camera,
];
