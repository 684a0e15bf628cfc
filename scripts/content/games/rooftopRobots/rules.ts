/*
 * Builds the event sheet of the Rooftop scene as JSON, one group for each concern. The groups talk
 * through scene variables: Part leads from Title to Fight, End and Again, and most events ask for
 * it first. Energy, Hearts, Score, Wave and RobotsToCome carry the state of a fight, while Health,
 * Swelling and Rise belong to single objects. Strings such as 'Hero.X()' are expressions that the
 * game works out while it runs, not TypeScript. A restart loads the scene again instead of
 * resetting variables one by one.
 */
import type { JsonRecord } from '@core/serialization/json';
import { action, always, awaited, condition, event, join, otherwise, when } from '@core/testing/writeEvents';
import {
  animate,
  compare,
  create,
  fade,
  goTo,
  is,
  isNot,
  isNumber,
  key,
  play,
  remove,
  set,
  setWidth,
  start,
  touched,
  turn,
  write,
} from '../../instructions';
import { applyLook, changeOf, lookAt, placeCamera, resize, set3D } from '../../instructions3D';
import { comment, group, musicFile } from '../../records';
import { fitUprightScreens, widerView } from '../uprightScreens';

/**
 * The part is wrapped in quotes because the event expects an expression: Fight alone would be read
 * as a variable.
 */
const isPart = (part: string) => condition('StringVariable', 'Part', '=', `"${part}"`);
const startPart = (part: string) => action('SetStringVariable', 'Part', '=', `"${part}"`);
const points = () => condition('MouseButtonPressed', '"Left"');
/**
 * A fresh press is needed here, unlike in points(), so a key still held from the fight doesn't
 * restart the game.
 */
const wantsAgain = () =>
  join('Or', condition('KeyFromTextJustPressed', '"Space"'), condition('MouseButtonJustPressed', '"Left"'));
const hits = (object: string, other: string) => condition('Collision', object, other);
const isSince = (timer: string, seconds: string) => condition('CompareTimer', `"${timer}"`, '>', seconds);
const startTimer = (timer: string) => action('ResetTimer', `"${timer}"`);
/**
 * Each object has its own "Age" timer. It has to be started when the object is created, or isOlder
 * has nothing to go by.
 */
const startAge = (object: string) => action('ResetObjectTimer', object, '"Age"');
const isOlder = (object: string, seconds: number) =>
  condition('ObjectTimer', object, '"Age"', '>', String(seconds));
/**
 * The last '1' makes the force permanent: one push keeps a laser or a piece of debris flying.
 * Forces that end in '0' last one frame and are given again in each.
 */
const push = (object: string, angle: string, speed: string) =>
  action('AddForceAngle', object, angle, speed, '1');
const walk = (direction: 'Left' | 'Right' | 'Up' | 'Down') =>
  action(`TopDownMovementBehavior::Simulate${direction}Key`, 'Hero', 'Walking');

/**
 * After a restart, HasPlayed leads straight from Title to Fight, so the title is passed over. The
 * timers Shot and Robot start with the fight, not with the scene, so that time spent on the title
 * doesn't count. Best is read from storage at each start of the scene, because the end of a fight
 * compares the score with it.
 */
const startOfGame = group(
  'Start',
  when(
    [start()],
    [
      applyLook('Neon city'),
      action('ReadNumberFromStorage', '"Rooftop"', '"Best"', 'Best'),
      action('HideLayer', '"Score"'),
      action('HideLayer', '"End"'),
      action('PlayMusicOnChannel', musicFile('neon_theme'), '1', 'yes', '35', '1'),
    ],
  ),
  comment('Whoever presses a key or touches the screen starts to play. The title is only shown once.'),
  when(
    [isPart('Title'), join('Or', condition('AnyKeyPressed'), points(), is('HasPlayed'))],
    [
      startPart('Fight'),
      turn('HasPlayed', 'True'),
      action('HideLayer', '"Title"'),
      action('ShowLayer', '"Score"'),
      startTimer('Shot'),
      startTimer('Robot'),
    ],
  ),
);

/**
 * Within 40 pixels of the pointer the hero stops, or it would tremble around that point. The roof
 * is a circle with a radius of 1040: a hero 1100 pixels to the right of its middle is put back to
 * Roof.X() + 1040, at the same angle. This comes after the pillars, since being pushed out of one
 * may move the hero past the edge. Turning by movement comes before the shooting group, which may
 * turn the hero again towards its target.
 */
const heroEvents = group(
  'Hero',
  when(
    [isPart('Fight')],
    [],
    when([join('Or', key('Left'), key('A'))], [walk('Left')]),
    when([join('Or', key('Right'), key('D'))], [walk('Right')]),
    when([join('Or', key('Up'), key('W'))], [walk('Up')]),
    when([join('Or', key('Down'), key('S'))], [walk('Down')]),
    comment('With the mouse or a finger, the hero goes where one points.'),
    when(
      [points(), compare('Hero.DistanceToPosition(CursorX(), CursorY())', '>', '40')],
      [
        action(
          'TopDownMovementBehavior::SimulateStick',
          'Hero',
          'Walking',
          'Hero.AngleToPosition(CursorX(), CursorY())',
          '1',
        ),
      ],
    ),
  ),
  when(
    [condition('TopDownMovementBehavior::IsMoving', 'Hero', 'Walking')],
    [animate('Hero', 'Run'), action('RotateTowardAngle', 'Hero', 'Hero.Walking::MovementAngle()', '720')],
  ),
  otherwise([], [animate('Hero', 'Idle')]),
  comment('Nobody walks through pillars or off the roof.'),
  always(action('Separate', 'Hero', 'Pillar')),
  when(
    [compare('Hero.Distance(Roof)', '>', '1040')],
    [
      action(
        'SetPosition',
        'Hero',
        'Roof.X() + XFromAngleAndDistance(Roof.AngleToObject(Hero), 1040)',
        'Roof.Y() + YFromAngleAndDistance(Roof.AngleToObject(Hero), 1040)',
      ),
    ],
  ),
);

/**
 * PickNearest leaves one robot picked, and the nested event aims at that same one. A speed of 0
 * turns the hero at once. The laser starts 60 pixels from the hero, 40° off its angle, so it takes
 * its own angle to the robot: with the hero's angle it would fly past beside it. It lives 0.7
 * seconds at 1500 pixels a second, about 1050 pixels, which is more than the 750 at which the hero
 * opens fire. Pillars are tested before robots, so they stop a laser that touches both.
 */
const shooting = group(
  'Shooting',
  comment('The hero shoots at the nearest robot by itself.'),
  when(
    [
      isPart('Fight'),
      condition('PickNearest', 'Robots', 'Hero.X()', 'Hero.Y()'),
      compare('Hero.Distance(Robots)', '<', '750'),
    ],
    [action('RotateTowardPosition', 'Hero', 'Robots.X()', 'Robots.Y()', '0')],
    when(
      [isSince('Shot', '0.26')],
      [
        startTimer('Shot'),
        create(
          'Laser',
          'Hero.X() + XFromAngleAndDistance(Hero.Angle() + 40, 60)',
          'Hero.Y() + YFromAngleAndDistance(Hero.Angle() + 40, 60)',
        ),
        set3D('Laser', 'Z', '=', '62'),
        action('SetAngle', 'Laser', '=', 'Laser.AngleToObject(Robots)'),
        push('Laser', 'Laser.Angle()', '1500'),
        startAge('Laser'),
        play('laser', 22),
      ],
    ),
  ),
  when([hits('Laser', 'Pillar')], [remove('Laser')]),
  when([isOlder('Laser', 0.7)], [remove('Laser')]),
  when(
    [hits('Laser', 'Robots')],
    [
      changeOf('Robots', 'Health', '-', '1'),
      changeOf('Robots', 'Swelling', '=', '0.3'),
      create('Debris', 'Laser.X()', 'Laser.Y()'),
      remove('Laser'),
      play('hit', 30),
    ],
  ),
);

/**
 * Ten sparks fill the gauge. Min keeps Energy at exactly 100, which the test for '= 100' relies
 * on. Energy drops to 0 in the same event that fires, so holding the key gives one shock wave. The
 * damage falls at once on robots within 700 pixels; the growing Shockwave object is just the
 * picture of it, from a scale of 0.2 to 7.2 in half a second. Robots at 0 Health are cleared away
 * by the robots group. Spark.X() shifts the sine, so that sparks don't bob in step.
 */
const energy = group(
  'Energy and shock wave',
  comment('Sparks fly to the hero when it comes near. They load the shock wave.'),
  always(
    action('Rotate', 'Spark', '180'),
    set3D('Spark', 'Z', '=', '20 + 8 * Sin(TimeFromStart() * 5 + Spark.X())'),
  ),
  when(
    [condition('Distance', 'Spark', 'Hero', '300')],
    [action('AddForceTowardPosition', 'Spark', 'Hero.X()', 'Hero.Y()', '650', '0')],
  ),
  when(
    [condition('Distance', 'Spark', 'Hero', '60')],
    [remove('Spark'), set('Energy', '=', 'Min(Energy + 10, 100)'), set('Score', '+', '5'), play('coin', 25)],
  ),
  when(
    [isPart('Fight'), isNumber('Energy', '=', '100'), join('Or', key('Space'), touched('EnergyText'))],
    [
      set('Energy', '=', '0'),
      set('Shaking', '=', '35'),
      create('Shockwave', 'Hero.X()', 'Hero.Y()'),
      startAge('Shockwave'),
      play('shockwave', 70),
    ],
    when([condition('Distance', 'Robots', 'Hero', '700')], [changeOf('Robots', 'Health', '-', '6')]),
  ),
  always(set3D('Shockwave', 'Z', '=', '40'), resize('Shockwave', '0.2 + 14 * Shockwave.ObjectTimer("Age")')),
  when([isOlder('Shockwave', 0.5)], [remove('Shockwave')]),
);

/**
 * A wave begins when nobody is left to come and the roof is empty: wave 1 has 6 robots, wave 2 has
 * 9. The first one waits 1.5 seconds. The gap between two is 0.92 seconds in wave 1 and reaches
 * its floor of 0.3 in wave 9, where 1 - 0.08 * 9 would give 0.28. Kind is drawn once and then
 * tested from the top: from wave 3 on, 9 and 10 give a Brute, 6 to 8 a Drone and the rest a
 * Crawler. In wave 2, 9 and 10 fall through to the Drone.
 */
const waves = group(
  'Waves',
  when(
    [isPart('Fight'), isNumber('RobotsToCome', '=', '0'), compare('SceneInstancesCount(Robots)', '=', '0')],
    [
      set('Wave', '+', '1'),
      set('RobotsToCome', '=', '3 + 3 * Wave'),
      set('Hearts', '=', 'Min(Hearts + 1, 5)'),
      write('WaveText', '"Wave " + ToString(Wave)'),
      startTimer('Wave'),
      play('checkpoint', 50),
    ],
  ),
  comment('Robots come out of one of the gates, in each wave a little faster.'),
  when(
    [
      isPart('Fight'),
      isNumber('RobotsToCome', '>', '0'),
      isSince('Wave', '1.5'),
      isSince('Robot', 'Max(0.3, 1 - 0.08 * Wave)'),
      condition('AjoutHasard', 'Gate'),
    ],
    [startTimer('Robot'), set('RobotsToCome', '-', '1'), set('Kind', '=', 'RandomInRange(1, 10)')],
    when([isNumber('Kind', '>', '8'), isNumber('Wave', '>', '2')], [create('Brute', 'Gate.X()', 'Gate.Y()')]),
    otherwise(
      [isNumber('Kind', '>', '5'), isNumber('Wave', '>', '1')],
      [create('Drone', 'Gate.X()', 'Gate.Y()')],
    ),
    otherwise([], [create('Crawler', 'Gate.X()', 'Gate.Y()')]),
  ),
);

/**
 * Min(1, ...) keeps Lerp from shooting past its target when a frame takes long. The dead are
 * handled one by one with forEach, since a plain event would add Points once for several robots. A
 * robot is removed last, because its spark and debris need its position. Debris with a Rise of 0
 * counts as new and gets its push, height and age; this also serves the piece that a laser hit
 * leaves. Its scale ends at 1.1 - 1.5 * 0.7 = 0.05, so it is removed before it could turn
 * negative.
 */
const robots = group(
  'Robots',
  when(
    [isPart('Fight')],
    [
      action(
        'AddForceTowardPosition',
        'Robots',
        'Hero.X()',
        'Hero.Y()',
        'Robots.Speed * (1 + 0.04 * Wave)',
        '0',
      ),
      action('RotateTowardPosition', 'Robots', 'Hero.X()', 'Hero.Y()', '360'),
      action('Separate', 'Robots', 'Robots'),
      action('Separate', 'Robots', 'Pillar'),
    ],
  ),
  comment('Who is hit swells up for a moment.'),
  always(
    changeOf('Robots', 'Swelling', '=', 'Lerp(Robots.Swelling, 0, Min(1, 10 * TimeDelta()))'),
    resize('Robots', '1 + Robots.Swelling'),
  ),
  event('forEach', [condition('NumberObjectVariable', 'Robots', 'Health', '<=', '0')], [], {
    object: 'Robots',
    events: [
      always(
        set('Score', '+', 'Robots.Points'),
        set('Shaking', '=', 'Max(Shaking, 10)'),
        create('Spark', 'Robots.X()', 'Robots.Y()'),
        play('explosion', 35),
      ),
      event('repeat', [], [create('Debris', 'Robots.X()', 'Robots.Y()')], { repeatExpression: '7' }),
      always(remove('Robots')),
    ],
  }),
  comment('What is left of them flies in all directions.'),
  when(
    [condition('NumberObjectVariable', 'Debris', 'Rise', '=', '0')],
    [
      changeOf('Debris', 'Rise', '=', 'RandomInRange(150, 550)'),
      push('Debris', 'RandomInRange(0, 360)', 'RandomInRange(80, 420)'),
      set3D('Debris', 'Z', '=', '60'),
      startAge('Debris'),
    ],
  ),
  always(
    changeOf('Debris', 'Rise', '-', '1500 * TimeDelta()'),
    set3D('Debris', 'Z', '+', 'Debris.Rise * TimeDelta()'),
    set3D('Debris', 'RotationX', '+', '600 * TimeDelta()'),
    resize('Debris', '1.1 - 1.5 * Debris.ObjectTimer("Age")'),
  ),
  when([isOlder('Debris', 0.7)], [remove('Debris')]),
);

/**
 * IsSafe is set in the same event that takes the heart, so a robot that keeps touching the hero
 * costs one heart per 1.4 seconds. The wait is awaited, or IsSafe would be False again at once.
 * Part turns to End first, which keeps the losing event from running again in the next frame. Best
 * is raised before it is stored and shown. The second before Again lets the player see the result
 * before a press restarts the scene.
 */
const hurt = group(
  'Getting hurt',
  comment('For a moment after a hit, the hero blinks and nothing can hurt it.'),
  when(
    [isPart('Fight'), isNot('IsSafe'), hits('Hero', 'Robots')],
    [
      set('Hearts', '-', '1'),
      set('Shaking', '=', '30'),
      turn('IsSafe', 'True'),
      play('hurt'),
      awaited(action('Wait', '1.4')),
      turn('IsSafe', 'False'),
    ],
  ),
  when([is('IsSafe'), compare('Sin(TimeFromStart() * 30)', '>', '0.2')], [action('Hide', 'Hero')]),
  otherwise([], [action('Show', 'Hero')]),
  when(
    [isPart('Fight'), isNumber('Hearts', '<=', '0')],
    [
      startPart('End'),
      set('Best', '=', 'Max(Best, Score)'),
      action('EcrireFichierExp', '"Rooftop"', '"Best"', 'Best'),
      write('PointsText', '"Points: " + ToString(Score) + "     Best: " + ToString(Best)'),
      action('ShowLayer', '"End"'),
      set3D('Hero', 'RotationY', '=', '-90'),
      set3D('Hero', 'Z', '=', '35'),
      play('lose', 70),
      awaited(action('Wait', '1')),
      startPart('Again'),
    ],
  ),
  when([isPart('Again'), wantsAgain()], [goTo('"Rooftop"')]),
);

/**
 * Five hearts are 260 pixels wide and a full gauge 308. The wave text stays opaque for 1.5
 * seconds, until the first robot may come, and is gone after 2.5.
 */
const display = group(
  'Display',
  always(
    setWidth('HeartBar', '52 * Hearts'),
    setWidth('GaugeBar', '3.08 * Energy'),
    write('ScoreText', 'ToString(Score)'),
    fade('WaveText', '=', '255 * (2.5 - TimerElapsedTime("Wave"))'),
  ),
  when([isPart('Fight'), isNumber('Energy', '=', '100')], [action('Show', 'EnergyText')]),
  otherwise([], [action('Hide', 'EnergyText')]),
);

/**
 * On the title, the camera circles at 12° a second, one round in 30 seconds. Later it glides
 * towards a point three quarters of the way from the roof's middle to the hero, so the edge stays
 * in view. Starting from the current camera position also makes the change from the title smooth.
 * Shaking is the largest shift in pixels and fades by itself. lookAt follows placeCamera because
 * it reads the new position.
 */
const camera = group(
  'Camera',
  comment('It goes around the hero while the title is shown, and looks down on the roof from then on.'),
  when(
    [isPart('Title')],
    [
      ...placeCamera(
        'Hero.X() + XFromAngleAndDistance(60 + 12 * TimeFromStart(), 520)',
        'Hero.Y() + YFromAngleAndDistance(60 + 12 * TimeFromStart(), 520)',
        '230',
      ),
      lookAt('Hero.X()', 'Hero.Y()', '90'),
    ],
  ),
  otherwise(
    [],
    [
      set('Shaking', '=', 'Lerp(Shaking, 0, Min(1, 6 * TimeDelta()))'),
      ...placeCamera(
        'Lerp(CameraX(), Lerp(Roof.X(), Hero.X(), 0.75), Min(1, 4 * TimeDelta())) + RandomFloatInRange(-1, 1) * Shaking',
        'Lerp(CameraY(), Lerp(Roof.Y(), Hero.Y(), 0.75) + 680, Min(1, 4 * TimeDelta())) + RandomFloatInRange(-1, 1) * Shaking',
        'Lerp(Scene3D::CameraZ("", 0), 900, Min(1, 4 * TimeDelta()))',
      ),
      lookAt('CameraX()', 'CameraY() - 640', '0'),
    ],
  ),
  always(action('Scene3D::SetCameraFov', '=', `50 + ${widerView}`, '""', '0')),
);

/**
 * The groups run from top to bottom in each frame, so their order counts. Damage from shooting and
 * energy comes before robots, which clears the dead in the same frame. Display follows hurt to
 * show the hearts that are left, and the camera comes last to follow the hero's final place.
 */
export const rules: readonly JsonRecord[] = [
  comment(
    'Robots climb on the roof, wave after wave. The hero shoots by itself: the player keeps it away from them, and collects the sparks that they leave. How strong and how fast a robot is stands in its object variables.',
  ),
  startOfGame,
  heroEvents,
  shooting,
  energy,
  waves,
  robots,
  hurt,
  display,
  fitUprightScreens('TitleText', 'ResultText'),
  camera,
];
