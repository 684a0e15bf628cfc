/*
 * Describes how the game runs, as groups of events that are gone through from top to bottom in
 * each frame. The controls turn keys and pointer into "Gas", "Turn" and "Grip"; driving makes
 * "Speed", "Course" and "Slide" from them, which drifting, crashes, display and camera read in
 * turn. The variable "Part" leads through the game: "Title", "Drive", "End", "Again", and then the
 * scene starts anew. Much of this depends on the order of the groups.
 */
import type { JsonRecord } from '@core/serialization/json';
import {
  action,
  always,
  awaited,
  condition,
  join,
  not,
  once,
  otherwise,
  when,
} from '@core/testing/writeEvents';
import {
  compare,
  create,
  goTo,
  is,
  isNumber,
  key,
  play,
  remove,
  set,
  start,
  turn,
  write,
} from '../../instructions';
import {
  applyLook,
  changeOf,
  lookAt,
  placeCamera,
  resize,
  set3D,
  switchEffect,
  tuneEffect,
} from '../../instructions3D';
import { comment, group, musicFile, sound } from '../../records';
import { fitUprightScreens, widerView } from '../uprightScreens';

/**
 * The value is an expression of the game, so a text needs quotes of its own inside the string.
 */
const isPart = (part: string) => condition('StringVariable', 'Part', '=', `"${part}"`);
const startPart = (part: string) => action('SetStringVariable', 'Part', '=', `"${part}"`);
const touches = (object: string) => condition('Collision', 'Car', object);
const points = () => condition('MouseButtonPressed', '"Left"');
/**
 * Asks for a fresh press, because Space and the mouse button also drive the car and may still be
 * held when the race ends.
 */
const wantsAgain = () =>
  join('Or', condition('KeyFromTextJustPressed', '"Space"'), condition('MouseButtonJustPressed', '"Left"'));
/**
 * Starts the loop at volume 0. It is heard once setLoudness raises the same channel: 1 is the
 * engine, 2 the skidding.
 */
const playLoop = (name: string, channel: number) =>
  action('PlaySoundOnChannel', sound(name), String(channel), 'yes', '0', '1');
const setLoudness = (channel: number, volume: string) =>
  action('SetSoundChannelVolume', String(channel), '=', volume);
const isSince = (timer: string, seconds: number) =>
  condition('CompareTimer', `"${timer}"`, '>', String(seconds));
const isOlder = (object: string, seconds: number) =>
  condition('ObjectTimer', object, '"Age"', '>', String(seconds));

/**
 * The first event hides the arrow and the score, and the second shows them again. After a restart
 * "HasPlayed" is already true, so both run in the same frame and must keep this order. The "Smoke"
 * timer is started here because the first skid marks wait for it.
 */
const startOfGame = group(
  'Start',
  when(
    [start()],
    [
      set('NutsLeft', '=', 'SceneInstancesCount(Nut)'),
      action('ReadNumberFromStorage', '"Airfield"', '"Best"', 'Best'),
      action('Hide', 'Arrow'),
      action('HideLayer', '"Score"'),
      action('HideLayer', '"End"'),
      playLoop('engine', 1),
      playLoop('skid', 2),
      action('PlayMusicOnChannel', musicFile('sunset_theme'), '1', 'yes', '35', '1'),
    ],
  ),
  comment('Whoever presses a key or touches the screen starts to drive. The title is only shown once.'),
  when(
    [isPart('Title'), join('Or', condition('AnyKeyPressed'), points(), is('HasPlayed'))],
    [
      startPart('Drive'),
      turn('HasPlayed', 'True'),
      action('HideLayer', '"Title"'),
      action('ShowLayer', '"Score"'),
      action('Show', 'Arrow'),
      action('ResetTimer', '"Smoke"'),
      play('checkpoint', 50),
    ],
  ),
);

/**
 * The sunset is applied in any case, and 1 or 2 then replaces it. The names of the skies must
 * match the effects of the 3D layer, where only the sunset is switched on. The light is tuned
 * after the look, so these values come last.
 */
const timeOfDay = group(
  'Time of day',
  comment('The scene variable "Look" says when the race is: 0 at sunset, 1 at night, 2 on a clear day.'),
  when([start()], [applyLook('Sunset')]),
  when(
    [start(), isNumber('Look', '=', '1')],
    [
      switchEffect('Sunset sky', 'no'),
      switchEffect('Night sky', 'yes'),
      applyLook('Night'),
      tuneEffect('3D look: Sun', 'intensity', 0.9),
      tuneEffect('3D look: Sun', 'elevation', 14),
      tuneEffect('3D look: Sky light', 'intensity', 0.45),
    ],
  ),
  when(
    [start(), isNumber('Look', '=', '2')],
    [switchEffect('Sunset sky', 'no'), switchEffect('Day sky', 'yes'), applyLook('Clear day')],
  ),
);

/**
 * "Gas" and "Turn" go back to 0 in each frame, so letting go of a key counts at once. Left and
 * right together cancel out, while down wins over up because it comes later. "Grip" falls from 7
 * to 4 at full steering and a speed of 2600. In a window 1280 wide, the pointer steers fully from
 * about 346 pixels beside the middle.
 */
const controls = group(
  'Controls',
  comment('"Gas" and "Turn" are what the player wants, from -1 to 1.'),
  always(
    set('Gas', '=', '0'),
    set('Turn', '=', '0'),
    set('Grip', '=', '7 - 3 * Abs(Steering) * Speed / 2600'),
  ),
  when(
    [isPart('Drive')],
    [],
    when([join('Or', key('Up'), key('W'))], [set('Gas', '=', '1')]),
    when([join('Or', key('Down'), key('S'))], [set('Gas', '=', '-1')]),
    when([join('Or', key('Left'), key('A'))], [set('Turn', '-', '1')]),
    when([join('Or', key('Right'), key('D'))], [set('Turn', '+', '1')]),
    comment('The hand brake lets the car slide.'),
    when([key('Space')], [set('Grip', '=', '1.8')]),
    comment('With the mouse or a finger, the car drives where one points, and brakes at the lower edge.'),
    when(
      [points()],
      [
        set('Gas', '=', '1'),
        set('Turn', '=', 'Clamp((CursorX("Score") - CameraX("Score")) / (0.27 * SceneWindowWidth()), -1, 1)'),
      ],
      when(
        [compare('CursorY("Score") - CameraY("Score")', '>', '0.35 * SceneWindowHeight()')],
        [set('Gas', '=', '-1')],
      ),
    ),
  ),
);

/**
 * Gas adds 1300 a second and drag takes away its share of the speed, so they balance near 1300 /
 * 0.5 = 2600 on the road and 1300 on grass. That is why 2600 stands for full speed in other
 * formulas. Below 700 the car turns more slowly, at a standstill not at all, and in reverse the
 * other way. Min(1, ...) keeps a long frame from overshooting the target. The force lasts one
 * frame only, so it is added each time.
 */
const driving = group(
  'Driving',
  comment('Grass slows the car down.'),
  when([condition('IsPointInside', 'Road', 'Car.X()', 'Car.Y()')], [set('Drag', '=', '0.5')]),
  otherwise([], [set('Drag', '=', '1')]),
  always(
    set('Speed', '+', 'Gas * 1300 * TimeDelta()'),
    set('Speed', '=', 'Lerp(Speed, 0, Drag * TimeDelta())'),
    set('Steering', '=', 'Lerp(Steering, Turn, Min(1, 8 * TimeDelta()))'),
    action('SetAngle', 'Car', '+', 'Steering * 120 * Clamp(Speed / 700, -1, 1) * TimeDelta()'),
  ),
  comment(
    '"Course" is where the car really goes. It follows the nose of the car, the more slowly the less grip the tyres have. That is what makes a drift.',
  ),
  always(
    set('Course', '+', 'AngleDifference(Course, Car.Angle()) * Min(1, Grip * TimeDelta())'),
    set('Slide', '=', 'Abs(AngleDifference(Course, Car.Angle()))'),
    action('AddForceAngle', 'Car', 'Course', 'Speed', '0'),
  ),
  comment('The car leans in bends, its wheels turn and its engine is heard.'),
  always(
    set3D('Car', 'RotationX', '=', '-5 * Steering * Speed / 2600'),
    set3D('Car', 'RotationY', '=', 'Lerp(Car.Object3D::RotationY(), -1.5 * Gas, Min(1, 6 * TimeDelta()))'),
    action('AnimatableCapability::AnimatableBehavior::SetSpeedScale', 'Car', 'Animation', '=', 'Speed / 800'),
    setLoudness(1, '8 + 22 * Abs(Speed) / 2600'),
  ),
  comment('The airfield ends at the woods.'),
  always(
    action('SetX', 'Car', '=', 'Clamp(Car.X(), 7500, 34500)'),
    action('SetY', 'Car', '=', 'Clamp(Car.Y(), 1800, 12200)'),
  ),
);

/**
 * Needs a skid mark created just before in the same event, since it takes its place from that
 * mark.
 */
const makeSmoke = () =>
  create('Smoke', 'SkidMarks.X() + RandomInRange(-80, 80)', 'SkidMarks.Y() + RandomInRange(-80, 80)');
/**
 * While the car slides, the "Drift" timer keeps starting again, so gaps of up to 0.6 seconds
 * belong to the same drift. At a "DriftRate" of 200, sliding for 1.5 seconds brings 300 points.
 * The sine for the smoke is largest after about 0.29 seconds and would reach zero at 0.57; the
 * smoke is removed at 0.55, before its size turns negative.
 */
const drifting = group(
  'Drifting',
  when(
    [isPart('Drive'), isNumber('Slide', '>', '17'), isNumber('Speed', '>', '800')],
    [
      set('DriftPoints', '+', 'DriftRate * TimeDelta()'),
      write('DriftText', '"Drift +" + ToString(Round(DriftPoints))'),
      setLoudness(2, '30'),
      action('ResetTimer', '"Drift"'),
    ],
    comment('The back wheels smoke and leave marks.'),
    when(
      [isSince('Smoke', 0.04)],
      [
        action('ResetTimer', '"Smoke"'),
        create(
          'SkidMarks',
          'Car.X() - XFromAngleAndDistance(Car.Angle(), 128)',
          'Car.Y() - YFromAngleAndDistance(Car.Angle(), 128)',
        ),
        set3D('SkidMarks', 'Z', '=', '18'),
        action('SetAngle', 'SkidMarks', '=', 'Course - 8 * Steering'),
        action('ResetObjectTimer', 'SkidMarks', '"Age"'),
        makeSmoke(),
        makeSmoke(),
        set3D('Smoke', 'Z', '=', '30'),
        changeOf('Smoke', 'Size', '=', 'RandomFloatInRange(0.5, 1.2)'),
        action('ResetObjectTimer', 'Smoke', '"Age"'),
      ],
    ),
  ),
  otherwise([], [setLoudness(2, '0')]),
  comment('The points of a drift count once it is over.'),
  when(
    [isNumber('DriftPoints', '>', '0'), isSince('Drift', 0.6)],
    [set('Score', '+', 'Round(DriftPoints)'), set('DriftPoints', '=', '0'), write('DriftText', '""')],
  ),
  comment('Smoke rises, grows and shrinks again.'),
  always(
    set3D('Smoke', 'Z', '+', '160 * TimeDelta()'),
    resize('Smoke', '0.1 + Smoke.Size * Sin(Smoke.ObjectTimer("Age") * 5.5)'),
  ),
  when([isOlder('Smoke', 0.55)], [remove('Smoke')]),
  when([isOlder('SkidMarks', 3)], [remove('SkidMarks')]),
);

/**
 * Adding Nut.X() to the time makes the nuts bob out of step, between 2 and 38 high. The arrow
 * turns to its target at once, because a speed of 0 means no delay.
 */
const nuts = group(
  'Golden nuts',
  always(
    action('Rotate', 'Nut', '140'),
    set3D('Nut', 'Z', '=', '20 + 18 * Sin(TimeFromStart() * 3 + Nut.X())'),
  ),
  when(
    [isPart('Drive'), touches('Nut')],
    [set('Score', '+', 'NutPoints'), set('NutsLeft', '-', '1'), play('coin'), remove('Nut')],
  ),
  comment('The arrow over the car shows the way to the nearest nut.'),
  when(
    [condition('PickNearest', 'Nut', 'Car.X()', 'Car.Y()')],
    [
      action('SetPosition', 'Arrow', 'Car.X()', 'Car.Y()'),
      action('RotateTowardPosition', 'Arrow', 'Nut.X()', 'Nut.Y()', '0'),
      set3D('Arrow', 'Z', '=', '235 + 14 * Sin(TimeFromStart() * 6)'),
    ],
  ),
);

/**
 * "Rise" also tells whether a cone is in the air: only at 0 can it be hit, so one hit counts once.
 * At a speed of 2000 it starts with 300 + 700 = 1000 and loses 1800 a second. Its push is
 * permanent and has to be stopped on landing. A firm obstacle turns 1000 into -350, once per
 * contact; otherwise the speed would change its sign in each frame of touching.
 */
const crashes = group(
  'Crashes',
  comment('A cone that the car hits flies off. "Rise" is how fast it goes up.'),
  when(
    [touches('Cone'), condition('NumberObjectVariable', 'Cone', 'Rise', '=', '0')],
    [
      changeOf('Cone', 'Rise', '=', '300 + Abs(Speed) * 0.35'),
      action('AddForceAngle', 'Cone', 'Car.AngleToObject(Cone)', 'Abs(Speed) * 0.9', '1'),
      set('Speed', '*', '0.97'),
      play('clonk', 50),
    ],
  ),
  when(
    [condition('NumberObjectVariable', 'Cone', 'Rise', '!=', '0')],
    [
      changeOf('Cone', 'Rise', '-', '1800 * TimeDelta()'),
      set3D('Cone', 'Z', '+', 'Cone.Rise * TimeDelta()'),
      set3D('Cone', 'RotationX', '+', '500 * TimeDelta()'),
    ],
    comment('Back on the ground, it lies on its side.'),
    when(
      [condition('Scene3D::Base3DBehavior::Z', 'Cone', 'Object3D', '<', '0')],
      [
        changeOf('Cone', 'Rise', '=', '0'),
        set3D('Cone', 'Z', '=', '45'),
        set3D('Cone', 'RotationX', '=', '90'),
        action('Stop', 'Cone'),
      ],
    ),
  ),
  comment('What stands firmly stops the car.'),
  when(
    [touches('Obstacles')],
    [action('Separate', 'Car', 'Obstacles')],
    when([once()], [set('Speed', '*', '-0.35'), play('clonk', 80)]),
  ),
);

/**
 * Winning is checked before the time, and both need "Drive", so a last nut in the last frame still
 * wins. With 73.4 seconds left, it adds 7300 points. "Part" stays "End" for a second, hence
 * once(). The best score is stored under the names that the start reads.
 */
const timeAndEnd = group(
  'Time and end',
  when([isPart('Drive')], [set('TimeLeft', '-', 'TimeDelta()')]),
  comment('With all nuts found, what is left of the time is worth points too.'),
  when(
    [isPart('Drive'), isNumber('NutsLeft', '=', '0')],
    [
      startPart('End'),
      set('Score', '+', 'Round(TimeLeft) * 100'),
      write('ResultText', '"All nuts found!"'),
      play('win', 70),
    ],
  ),
  when(
    [isPart('Drive'), isNumber('TimeLeft', '<=', '0')],
    [startPart('End'), set('TimeLeft', '=', '0'), write('ResultText', '"Time is up!"'), play('lose', 70)],
  ),
  when(
    [isPart('End'), once()],
    [
      set('Score', '+', 'Round(DriftPoints)'),
      set('Best', '=', 'Max(Best, Score)'),
      action('EcrireFichierExp', '"Airfield"', '"Best"', 'Best'),
      write('PointsText', '"Points: " + ToString(Score) + "     Best: " + ToString(Best)'),
      action('ShowLayer', '"End"'),
      action('Hide', 'Arrow'),
      awaited(action('Wait', '1')),
      startPart('Again'),
    ],
  ),
  when([isPart('Again'), wantsAgain()], [goTo('"Airfield"')]),
);

/**
 * Ceil shows 1 until the time is really up. A speed of 2600 reads as 156 km/h.
 */
const display = group(
  'Display',
  always(
    write('ScoreText', 'ToString(Score)'),
    write('NutText', 'ToString(NutsLeft) + " nuts left"'),
    write('TimeText', 'ToString(Ceil(TimeLeft))'),
    write('SpeedText', 'ToString(Round(Abs(Speed) * 0.06)) + " km/h"'),
  ),
  when([isNumber('TimeLeft', '<', '10')], [action('TextObject::Text::SetColor', 'TimeText', '"255;90;70"')]),
);

/**
 * It turns toward "Course" and not toward the nose of the car, so a drift shows the car from the
 * side. At a speed of 2600, the distance grows from 820 to 976 and the field of view by 12
 * degrees.
 */
const camera = group(
  'Camera',
  comment(
    'It goes around the car while one reads, and follows it while one drives. The faster it is, the more one sees.',
  ),
  when([not(isPart('Drive'))], [set('View', '+', '14 * TimeDelta()')]),
  otherwise([], [set('View', '+', 'AngleDifference(View, Course) * Min(1, 4 * TimeDelta())')]),
  always(
    set('Distance', '=', '820 + Abs(Speed) * 0.06'),
    ...placeCamera(
      'Car.X() - XFromAngleAndDistance(View, Distance)',
      'Car.Y() - YFromAngleAndDistance(View, Distance)',
      '430',
    ),
    lookAt('Car.X() + XFromAngleAndDistance(View, 300)', 'Car.Y() + YFromAngleAndDistance(View, 300)', '150'),
    action('Scene3D::SetCameraFov', '=', `52 + 12 * Abs(Speed) / 2600 + ${widerView}`, '""', '0'),
  ),
);

/**
 * Controls come before driving, and driving before drifting, so that each works with the values of
 * the same frame. The display follows all that changes the score and the time.
 */
export const rules: readonly JsonRecord[] = [
  comment(
    'Collect all golden nuts before the time is up, and drift for more points. In the variables of the project, "NutPoints" says what a nut is worth, and "DriftRate" what a second of drifting is.',
  ),
  startOfGame,
  timeOfDay,
  controls,
  driving,
  drifting,
  nuts,
  crashes,
  timeAndEnd,
  display,
  fitUprightScreens('TitleText', 'ResultText'),
  camera,
];
