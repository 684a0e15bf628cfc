/*
 * Builds the events that run in each frame of a level, as groups that talk to each other through
 * variables. The controls only note the wish to jump, and the jumping group carries it out;
 * enemies and dangers only set IsHit, and the group about getting hurt takes the heart and clears
 * it. CanMove, IsSafe and HasWon switch parts off during a hit or after the flag. The events run
 * from top to bottom, so a group that sets a variable has to come before the one that uses it in
 * the same frame.
 */
import type { JsonRecord } from '@core/serialization/json';
import {
  action,
  always,
  awaited,
  condition,
  event,
  join,
  not,
  once,
  otherwise,
  when,
} from '@core/testing/writeEvents';
import {
  animate,
  compare,
  create,
  createAt,
  fade,
  flip,
  goTo,
  is,
  isNot,
  isNumber,
  keepSquare,
  key,
  play,
  remove,
  set,
  setOf,
  setWidth,
  start,
  startMusic,
  touched,
  turn,
  write,
} from '../../instructions';
import { comment, group } from '../../records';

/* The events that all levels share. */

const touches = (object: string) => condition('Collision', 'Hero', object);
/**
 * Asks the platformer behavior of the hero, so hero('IsOnFloor') becomes
 * "PlatformBehavior::IsOnFloor" for "Running". The parameter hides the imported function "is"
 * within this line.
 */
const hero = (is: string) => condition(`PlatformBehavior::${is}`, 'Hero', 'Running');
const moveHero = (how: string, ...values: string[]) =>
  action(`PlatformBehavior::${how}`, 'Hero', 'Running', ...values);
/** How fast the hero falls: below 0, it rises. */
const throwHero = (speed: number) =>
  moveHero('PlatformerObjectBehavior::SetCurrentFallSpeed', '=', String(speed));
const makeDust = () => create('Dust', 'Hero.CenterX()', 'Hero.Y() + 76');
/**
 * Moves the picture inside the object, not the object itself, so the landscape can scroll
 * endlessly while its object stays where it is.
 */
const scroll = (object: string, offset: string) =>
  action('TiledSpriteObject::TiledSprite::SetXOffset', object, '=', offset);
/**
 * The sparkles are created first because they take their place from the object, which is gone
 * after the next action.
 */
const collect = (object: string, ...actions: JsonRecord[]) =>
  when([touches(object)], [createAt('Sparkles', object), remove(object), ...actions]);

/**
 * The values are stored before anything can be collected in this scene, which is why this group
 * comes first. CoinsBefore and StarsBefore are what a lost level goes back to, and StartX and
 * StartY are where the hero returns to after a fall until it reaches a lamp.
 */
const startOfLevel = group(
  'Start of a level',
  when(
    [start()],
    [
      action('SetStringVariable', 'Level', '=', 'CurrentSceneName()'),
      set('CoinsBefore', '=', 'Coins'),
      set('StarsBefore', '=', 'Stars'),
      action('Hide', 'TurnBack'),
      action('HideLayer', '"Touch"'),
      action('CentreCamera', 'Hero', '""'),
    ],
  ),
  comment('Things remember where they were, to move around that place or to come back to it.'),
  when(
    [start()],
    [
      set('StartX', '=', 'Hero.X()'),
      set('StartY', '=', 'Hero.Y()'),
      setOf('Bee', 'StartX', 'Bee.X()'),
      setOf('Bee', 'StartY', 'Bee.Y()'),
      setOf('Saw', 'StartX', 'Saw.X()'),
      setOf('Fish', 'StartY', 'Fish.Y()'),
      setOf('Cloud', 'StartX', 'Cloud.X()'),
    ],
  ),
  startMusic('hills_theme', 35),
  comment('On a phone held upright, the texts and buttons need a wider picture than the screen.'),
  keepSquare(),
);

/**
 * A press does not start the jump but notes until when it counts: at 5.00 seconds the wish lasts
 * until 5.12. "once" limits this to the moment of the press, or holding the key would renew the
 * wish and make the hero jump at each landing. Simulating the key during a jump only makes that
 * jump longer.
 */
const controls = group(
  'Controls',
  comment('A touch shows the buttons on the screen, a key hides them again.'),
  when([condition('HasAnyTouchOrMouseStarted')], [action('ShowLayer', '"Touch"')]),
  when([condition('AnyKeyPressed')], [action('HideLayer', '"Touch"')]),
  when(
    [is('CanMove')],
    [],
    when(
      [join('Or', key('Left'), key('A'), touched('LeftButton'))],
      [moveHero('SimulateLeftKey'), flip('Hero', 'yes')],
    ),
    when(
      [join('Or', key('Right'), key('D'), touched('RightButton'))],
      [moveHero('SimulateRightKey'), flip('Hero', 'no')],
    ),
    when(
      [join('Or', key('Space'), key('Up'), key('W'), touched('JumpButton'))],
      [],
      when([once()], [set('WantsToJumpUntil', '=', 'TimeFromStart() + 0.12')]),
      comment('The longer the key is held, the higher the hero jumps.'),
      when([hero('IsJumping')], [moveHero('SimulateJumpKey')]),
    ),
  ),
);

/**
 * Both times must lie ahead for a jump. A press at 5.00 counts until 5.12, so a hero that lands at
 * 5.08 jumps and one that lands at 5.13 does not. SetCanJump allows the jump even when the hero
 * has just left the floor. Both times are then set to 0, so that one press can't give two jumps.
 * The mushroom needs a falling hero, so walking past it does nothing.
 */
const jumping = group(
  'Jumping',
  comment(
    'Nobody presses a key at exactly the right moment. So a jump also counts when the key was pressed just before the hero lands, or just after it has run over an edge.',
  ),
  when([hero('IsOnFloor')], [set('MayJumpUntil', '=', 'TimeFromStart() + 0.1')]),
  when(
    [isNumber('WantsToJumpUntil', '>', 'TimeFromStart()'), isNumber('MayJumpUntil', '>', 'TimeFromStart()')],
    [
      moveHero('SetCanJump'),
      moveHero('SimulateJumpKey'),
      set('WantsToJumpUntil', '=', '0'),
      set('MayJumpUntil', '=', '0'),
      makeDust(),
      play('jump', 35),
    ],
  ),
  when([hero('IsOnFloor'), once()], [makeDust()]),
  comment('Mushrooms throw the hero high up.'),
  when(
    [touches('Mushroom'), hero('IsFalling')],
    [throwHero(-1120), animate('Mushroom', 'Pressed'), play('bounce')],
  ),
  when([not(touches('Mushroom'))], [animate('Mushroom', 'Ready')]),
);

/**
 * The first case that fits wins. Jumping is asked before the floor, since a jumping hero isn't on
 * the floor either and would otherwise show "Fall". While CanMove is off nothing is chosen here,
 * so that "Hurt" and "Cheer" stay visible.
 */
const appearance = group(
  'How the hero looks',
  when(
    [is('CanMove')],
    [],
    when([hero('IsJumping')], [animate('Hero', 'Jump')]),
    otherwise([not(hero('IsOnFloor'))], [animate('Hero', 'Fall')]),
    otherwise([hero('IsMoving')], [animate('Hero', 'Run')]),
    otherwise([], [animate('Hero', 'Idle')]),
  ),
);

/**
 * A sixth heart is not counted: with 5, Min(5 + 1, 5) stays 5. The door is solid, so it opens by
 * distance, 170 pixels away, before the hero has to push against it.
 */
const thingsToCollect = group(
  'Things to collect',
  collect('Coin', set('Coins', '+', '1'), play('coin', 45)),
  collect('Gem', set('Coins', '+', '10'), play('coin', 60)),
  collect('Star', set('Stars', '+', '1'), play('powerup')),
  collect('Heart', set('Hearts', '=', 'Min(Hearts + 1, 5)'), play('powerup')),
  collect('Key', set('Keys', '+', '1'), play('powerup')),
  comment('A key opens one door.'),
  when(
    [condition('Distance', 'Hero', 'Door', '170'), isNumber('Keys', '>', '0')],
    [createAt('Sparkles', 'Door'), remove('Door'), set('Keys', '-', '1'), play('checkpoint')],
  ),
);

/**
 * The walkers are handled one by one, so that each compares its own centre with the mark it
 * touches. A walker at 300 and a mark at 280 give a Direction of 1, away from the mark; if they
 * still overlap in the next frame, the result is the same and the walker doesn't tremble. Adding
 * StartX inside the sine keeps bees at different places out of step. A cloud with a Range of 0
 * stands still.
 */
const movements = group(
  'Things that move',
  comment('Walkers go back and forth between two "TurnBack" marks, which are hidden in the game.'),
  event('forEach', [], [], {
    object: 'Walkers',
    events: [
      when(
        [condition('Collision', 'Walkers', 'TurnBack')],
        [setOf('Walkers', 'Direction', 'Sign(Walkers.CenterX() - TurnBack.CenterX())')],
      ),
      when([condition('NumberObjectVariable', 'Walkers', 'Direction', '<', '0')], [flip('Walkers', 'yes')]),
      otherwise([], [flip('Walkers', 'no')]),
      when(
        [condition('BooleanObjectVariable', 'Walkers', 'IsFlat', 'False')],
        [action('SetX', 'Walkers', '+', 'Walkers.Direction * Walkers.Speed * TimeDelta()')],
      ),
    ],
  }),
  comment('The others swing around the place where they were at the start.'),
  always(
    action('SetX', 'Bee', '=', 'Bee.StartX + 90 * Sin(1.2 * TimeFromStart() + Bee.StartX)'),
    action('SetY', 'Bee', '=', 'Bee.StartY + 30 * Sin(3 * TimeFromStart())'),
    action('SetX', 'Saw', '=', 'Saw.StartX + 90 * Sin(1.6 * TimeFromStart())'),
    action('SetX', 'Cloud', '=', 'Cloud.StartX + Cloud.Range * Sin(0.9 * TimeFromStart())'),
    action('SetY', 'Fish', '=', 'Fish.StartY - 400 * Sin(1.8 * TimeFromStart() + Fish.X())'),
    action('SetAngle', 'Fish', '=', '-80 * Cos(1.8 * TimeFromStart() + Fish.X())'),
  ),
);

/**
 * IsFlat is set before the wait, so during that half second the beaten enemy can neither hurt the
 * hero, nor walk, nor be beaten again for more coins. Being hurt is only noted here, which lets
 * enemies and dangers share one reaction.
 */
const enemies = group(
  'Enemies',
  when(
    [is('CanMove'), touches('Enemies'), condition('BooleanObjectVariable', 'Enemies', 'IsFlat', 'False')],
    [],
    comment('Who lands on an enemy wins. Who runs into it gets hurt.'),
    when(
      [hero('IsFalling'), compare('Hero.Y() + 50', '<', 'Enemies.CenterY()')],
      [
        action('SetBooleanObjectVariable', 'Enemies', 'IsFlat', 'True'),
        animate('Enemies', 'Flat'),
        createAt('Dust', 'Enemies'),
        set('Coins', '+', '2'),
        throwHero(-620),
        play('stomp'),
        awaited(action('Wait', '0.5')),
        remove('Enemies'),
      ],
    ),
    otherwise([], [turn('IsHit', 'True')]),
  ),
  when([touches('Dangers')], [turn('IsHit', 'True')]),
);

/**
 * A hit takes control away for 0.45 seconds and protects for 0.45 + 1.2 = 1.65 seconds in all.
 * IsHit is cleared in each frame, or a touch during the protection would still cost a heart once
 * it ends. The opacity swings between 160 - 95 = 65 and 255. A fall costs a heart even while
 * protected. The hearts are checked last, after both ways to lose one.
 */
const gettingHurt = group(
  'Getting hurt',
  comment('For a moment after a hit, the hero blinks and nothing can hurt it.'),
  when(
    [is('IsHit'), isNot('IsSafe')],
    [
      set('Hearts', '-', '1'),
      turn('IsSafe', 'True'),
      turn('CanMove', 'False'),
      animate('Hero', 'Hurt'),
      throwHero(-480),
      play('hurt'),
      awaited(action('Wait', '0.45')),
      turn('CanMove', 'True'),
      awaited(action('Wait', '1.2')),
      turn('IsSafe', 'False'),
    ],
  ),
  always(turn('IsHit', 'False')),
  when([is('IsSafe')], [fade('Hero', '=', '160 + 95 * Sin(30 * TimeFromStart())')]),
  otherwise([], [fade('Hero', '=', '255')]),
  comment('Who falls out of the world goes on at the last lamp.'),
  when(
    [condition('Y', 'Hero', '>', 'Height + 100'), isNot('HasWon')],
    [set('Hearts', '-', '1'), action('SetPosition', 'Hero', 'StartX', 'StartY'), throwHero(0), play('hurt')],
  ),
  when([isNumber('Hearts', '<=', '0')], [goTo('"Game over"')]),
);

/**
 * A lamp counts only when it is farther right than the current point of return, so walking back to
 * an earlier one changes nothing. HasWon keeps the flag from starting the ending again during the
 * 1.8 seconds of waiting, and IsSafe keeps enemies from hurting the hero meanwhile. NextLevel is
 * only read in these rules, so each level has to provide it.
 */
const lampsAndFlag = group(
  'Lamps and the flag',
  when(
    [touches('Lamp'), compare('Lamp.X()', '>', 'StartX')],
    [
      set('StartX', '=', 'Lamp.X()'),
      set('StartY', '=', 'Lamp.Y()'),
      animate('Lamp', 'On'),
      createAt('Sparkles', 'Lamp'),
      play('checkpoint'),
    ],
  ),
  when(
    [touches('Flag'), isNot('HasWon')],
    [
      turn('HasWon', 'True'),
      turn('CanMove', 'False'),
      turn('IsSafe', 'True'),
      animate('Hero', 'Cheer'),
      createAt('Sparkles', 'Flag'),
      play('win', 70),
      awaited(action('Wait', '1.8')),
      goTo('NextLevel'),
    ],
  ),
);

/**
 * The camera covers a share of the remaining distance in each frame: with 60 frames a second that
 * is 6 / 60 = 0.1 sideways. Min keeps the share at 1 in a very long frame, so the camera can't
 * overshoot. At the full speed of 330 it aims 0.35 * 330, about 115 pixels, ahead. The limits are
 * applied after both moves, and the landscape follows last because it uses the final place of the
 * camera.
 */
const camera = group(
  'Camera and landscape',
  comment(
    'The camera follows the hero softly and looks a little ahead, but never over the edges of the level.',
  ),
  always(
    action(
      'CameraX',
      '=',
      'Lerp(CameraX(), Hero.CenterX() + 0.35 * Hero.Running::CurrentSpeed(), Min(1, 6 * TimeDelta()))',
      '""',
    ),
    action('CameraY', '=', 'Lerp(CameraY(), Hero.CenterY() - 60, Min(1, 2.5 * TimeDelta()))', '""'),
    action('FixCamera', '0', '0', 'Width', 'Height', '""'),
  ),
  comment('What is farther away moves more slowly.'),
  always(
    scroll('Clouds', '0.1 * CameraX() + 12 * TimeFromStart()'),
    scroll('FarLand', '0.2 * CameraX()'),
    scroll('NearLand', '0.45 * CameraX()'),
  ),
);

/**
 * Each heart takes 52 pixels of the tiled bar, so 3 hearts make it 156 wide and none makes it
 * vanish.
 */
const display = group(
  'Display',
  always(
    setWidth('HeartBar', '52 * Hearts'),
    write('CoinText', 'ToString(Coins)'),
    write('StarText', 'ToString(Stars)'),
  ),
);

/**
 * Controls come before jumping so that a press can act in the same frame, and the display comes
 * last to show what the groups above have changed.
 */
export const rules: readonly JsonRecord[] = [
  comment(
    'The rules of the game. Every level has a link to these events, so a change here counts in all of them.',
  ),
  startOfLevel,
  controls,
  jumping,
  appearance,
  thingsToCollect,
  movements,
  enemies,
  gettingHurt,
  lampsAndFlag,
  camera,
  display,
];
