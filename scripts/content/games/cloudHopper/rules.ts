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
import { comment, group, musicFile, sound } from '../../records';

/* The events that all levels share. */

const key = (name: string) => condition('KeyFromTextPressed', `"${name}"`);
const touched = (button: string) =>
  join('And', condition('MouseButtonPressed', '"Left"'), condition('IsCursorOnObject', button, 'yes'));
const touches = (object: string) => condition('Collision', 'Hero', object);
const hero = (is: string) => condition(`PlatformBehavior::${is}`, 'Hero', 'Running');
const moveHero = (how: string, ...values: string[]) =>
  action(`PlatformBehavior::${how}`, 'Hero', 'Running', ...values);
/** How fast the hero rises. */
const bounce = (speed: number) =>
  moveHero('PlatformerObjectBehavior::SetCurrentFallSpeed', '=', String(-speed));
const animate = (object: string, name: string) =>
  action('AnimatableCapability::AnimatableBehavior::SetName', object, 'Animation', '=', `"${name}"`);
const flip = (object: string, isFlipped: 'yes' | 'no') =>
  action('FlippableCapability::FlippableBehavior::FlipX', object, 'Flippable', isFlipped);
const write = (object: string, content: string) =>
  action('TextContainerCapability::TextContainerBehavior::SetValue', object, 'Text', '=', content);
const fade = (object: string, opacity: string) =>
  action('OpacityCapability::OpacityBehavior::SetValue', object, 'Opacity', '=', opacity);
const set = (name: string, operator: string, value: string) =>
  action('SetNumberVariable', name, operator, value);
const setOf = (object: string, name: string, value: string) =>
  action('SetNumberObjectVariable', object, name, '=', value);
const is = (name: string, value: 'True' | 'False') => condition('BooleanVariable', name, value);
const turn = (name: string, value: 'True' | 'False') => action('SetBooleanVariable', name, value);
const play = (name: string, volume = 60) => action('PlaySound', sound(name), 'no', String(volume), '1');
const effect = (object: string, at: string) =>
  action('Create', object, `${at}.CenterX()`, `${at}.CenterY()`, '""');
const collect = (object: string, ...actions: JsonRecord[]) =>
  when([touches(object)], [effect('Sparkles', object), action('Delete', object), ...actions]);

export const rules: readonly JsonRecord[] = [
  comment(
    'The rules of the game. Every level has a link to these events, so a change here counts in all of them.',
  ),
  group(
    'Start of a level',
    when(
      [condition('DepartScene')],
      [
        action('SetStringVariable', 'Level', '=', 'CurrentSceneName()'),
        action('Hide', 'TurnBack'),
        action('HideLayer', '"Touch"'),
        set('StartX', '=', 'Hero.X()'),
        set('StartY', '=', 'Hero.Y()'),
        setOf('Bee', 'StartX', 'Bee.X()'),
        setOf('Bee', 'StartY', 'Bee.Y()'),
        setOf('Saw', 'StartX', 'Saw.X()'),
        setOf('Fish', 'StartY', 'Fish.Y()'),
        setOf('Cloud', 'StartX', 'Cloud.X()'),
        action('CentreCamera', 'Hero', '""'),
      ],
    ),
    when(
      [condition('DepartScene'), not(condition('MusicPlaying', '1'))],
      [action('PlayMusicOnChannel', musicFile('hills_theme'), '1', 'yes', '35', '1')],
    ),
  ),

  group(
    'Controls',
    comment('A touch on the screen shows the buttons, a key hides them again.'),
    when([condition('HasAnyTouchOrMouseStarted')], [action('ShowLayer', '"Touch"')]),
    when([condition('AnyKeyPressed')], [action('HideLayer', '"Touch"')]),
    when(
      [is('CanMove', 'True')],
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
        when([once()], [action('ResetTimer', '"Wants to jump"')]),
        comment('The longer the key is held, the higher the hero jumps.'),
        when([hero('IsJumping')], [moveHero('SimulateJumpKey')]),
      ),
    ),
  ),

  group(
    'Jumping',
    comment(
      'Nobody presses the key at exactly the right moment. So a jump also counts when the key was pressed a little before the hero lands, or just after it has run over an edge.',
    ),
    when([hero('IsOnFloor')], [action('ResetTimer', '"On the floor"')]),
    when(
      [
        condition('CompareTimer', '"Wants to jump"', '<', '0.12'),
        condition('CompareTimer', '"On the floor"', '<', '0.1'),
      ],
      [
        moveHero('SetCanJump'),
        moveHero('SimulateJumpKey'),
        action('RemoveTimer', '"Wants to jump"'),
        action('RemoveTimer', '"On the floor"'),
        action('Create', 'Dust', 'Hero.CenterX()', 'Hero.Y() + 76', '""'),
        play('jump', 35),
      ],
    ),
    when([hero('IsOnFloor'), once()], [action('Create', 'Dust', 'Hero.CenterX()', 'Hero.Y() + 76', '""')]),
    when(
      [touches('Mushroom'), hero('IsFalling')],
      [bounce(1120), animate('Mushroom', 'Pressed'), play('bounce')],
    ),
    when([not(touches('Mushroom'))], [animate('Mushroom', 'Ready')]),
  ),

  group(
    'How the hero looks',
    when([is('CanMove', 'False')], []),
    otherwise([hero('IsJumping')], [animate('Hero', 'Jump')]),
    otherwise([not(hero('IsOnFloor'))], [animate('Hero', 'Fall')]),
    otherwise([hero('IsMoving')], [animate('Hero', 'Run')]),
    otherwise([], [animate('Hero', 'Idle')]),
  ),

  group(
    'Things to collect',
    collect('Coin', set('Coins', '+', '1'), play('coin', 45)),
    collect('Gem', set('Coins', '+', '10'), play('coin', 60)),
    collect('Star', set('Stars', '+', '1'), play('powerup')),
    collect('Heart', set('Hearts', '=', 'Min(Hearts + 1, 5)'), play('powerup')),
    collect('Key', set('Keys', '+', '1'), play('powerup')),
    when(
      [condition('Distance', 'Hero', 'Door', '110'), condition('NumberVariable', 'Keys', '>', '0')],
      [effect('Sparkles', 'Door'), action('Delete', 'Door'), set('Keys', '-', '1'), play('checkpoint')],
    ),
  ),

  group(
    'Things that move',
    event('forEach', [], [], {
      object: 'Walkers',
      events: [
        comment('Walkers go back and forth between two "TurnBack" marks, which nobody sees in the game.'),
        when(
          [condition('Collision', 'Walkers', 'TurnBack')],
          [setOf('Walkers', 'Speed', 'Abs(Walkers.Speed) * Sign(Walkers.CenterX() - TurnBack.CenterX())')],
        ),
        when([], [action('SetX', 'Walkers', '+', 'Walkers.Speed * TimeDelta()')]),
        when([condition('NumberObjectVariable', 'Walkers', 'Speed', '<', '0')], [flip('Walkers', 'yes')]),
        when([condition('NumberObjectVariable', 'Walkers', 'Speed', '>', '0')], [flip('Walkers', 'no')]),
      ],
    }),
    always(
      action('SetX', 'Bee', '=', 'Bee.StartX + 90 * Sin(TimeFromStart() * 1.2 + Bee.StartX)'),
      action('SetY', 'Bee', '=', 'Bee.StartY + 30 * Sin(TimeFromStart() * 3 + Bee.StartX)'),
      action('SetX', 'Saw', '=', 'Saw.StartX + 96 * Sin(TimeFromStart() * 1.6)'),
      action('SetY', 'Fish', '=', 'Fish.StartY - 260 * Max(0, Sin(TimeFromStart() * 1.8 + Fish.X()))'),
      action('SetX', 'Cloud', '=', 'Cloud.StartX + Cloud.Range * Sin(TimeFromStart() * 0.9)'),
    ),
  ),

  group(
    'Enemies',
    when(
      [
        is('CanMove', 'True'),
        touches('Walkers'),
        condition('BooleanObjectVariable', 'Walkers', 'IsFlat', 'False'),
      ],
      [],
      comment('Who falls on an enemy from above wins; else it hurts.'),
      when(
        [
          hero('IsFalling'),
          condition('BuiltinCommonInstructions::CompareNumbers', 'Hero.Y() + 50', '<', 'Walkers.CenterY()'),
        ],
        [
          action('SetBooleanObjectVariable', 'Walkers', 'IsFlat', 'True'),
          setOf('Walkers', 'Speed', '0'),
          animate('Walkers', 'Flat'),
          effect('Dust', 'Walkers'),
          set('Coins', '+', '2'),
          bounce(620),
          play('stomp'),
          awaited(action('Wait', '0.5')),
          action('Delete', 'Walkers'),
        ],
      ),
      otherwise([], [turn('IsHit', 'True')]),
    ),
    when(
      [is('CanMove', 'True'), touches('Bee')],
      [],
      when(
        [
          hero('IsFalling'),
          condition('BuiltinCommonInstructions::CompareNumbers', 'Hero.Y() + 50', '<', 'Bee.CenterY()'),
        ],
        [effect('Dust', 'Bee'), action('Delete', 'Bee'), set('Coins', '+', '2'), bounce(620), play('stomp')],
      ),
      otherwise([], [turn('IsHit', 'True')]),
    ),
    when([touches('Dangers')], [turn('IsHit', 'True')]),
  ),

  group(
    'Getting hurt',
    comment('For a moment after a hit, the hero blinks and nothing can hurt it.'),
    when(
      [is('IsHit', 'True'), is('IsSafe', 'False'), is('CanMove', 'True')],
      [
        set('Hearts', '-', '1'),
        turn('IsSafe', 'True'),
        turn('CanMove', 'False'),
        animate('Hero', 'Hurt'),
        bounce(480),
        play('hurt'),
        awaited(action('Wait', '0.45')),
        turn('CanMove', 'True'),
        awaited(action('Wait', '1.2')),
        turn('IsSafe', 'False'),
      ],
    ),
    always(turn('IsHit', 'False')),
    when([is('IsSafe', 'True')], [fade('Hero', '160 + 95 * Sin(TimeFromStart() * 30)')]),
    otherwise([], [fade('Hero', '255')]),
    comment('Who falls off the world goes on at the last lamp.'),
    when(
      [condition('Y', 'Hero', '>', 'Height + 100'), is('HasWon', 'False')],
      [
        set('Hearts', '-', '1'),
        action('SetPosition', 'Hero', 'StartX', 'StartY'),
        moveHero('PlatformerObjectBehavior::SetCurrentFallSpeed', '=', '0'),
        play('hurt'),
      ],
    ),
    when([condition('NumberVariable', 'Hearts', '<=', '0')], [action('Scene', '"Game over"', 'yes')]),
    when(
      [touches('Lamp'), condition('BuiltinCommonInstructions::CompareNumbers', 'Lamp.X()', '>', 'StartX')],
      [
        set('StartX', '=', 'Lamp.X()'),
        set('StartY', '=', 'Lamp.Y()'),
        animate('Lamp', 'On'),
        effect('Sparkles', 'Lamp'),
        play('checkpoint'),
      ],
    ),
  ),

  group(
    'Reaching the flag',
    when(
      [touches('Flag'), is('HasWon', 'False')],
      [
        turn('HasWon', 'True'),
        turn('CanMove', 'False'),
        turn('IsSafe', 'True'),
        animate('Hero', 'Cheer'),
        effect('Sparkles', 'Flag'),
        play('win', 70),
        awaited(action('Wait', '1.8')),
        action('Scene', 'NextLevel', 'yes'),
      ],
    ),
  ),

  group(
    'Camera and landscape',
    comment('The camera follows the hero softly, and looks a little ahead.'),
    always(
      action(
        'CameraX',
        '=',
        'Lerp(CameraX(), Hero.CenterX() + 0.35 * Hero.Running::CurrentSpeed(), Min(1, 6 * TimeDelta()))',
        '""',
      ),
      action('CameraY', '=', 'Lerp(CameraY(), Hero.CenterY() - 60, Min(1, 5 * TimeDelta()))', '""'),
      action('FixCamera', '0', '0', 'Width', 'Height', '""'),
    ),
    comment('What is farther away moves more slowly.'),
    always(
      action(
        'TiledSpriteObject::TiledSprite::SetXOffset',
        'Clouds',
        '=',
        'CameraX() * 0.1 + TimeFromStart() * 12',
      ),
      action('TiledSpriteObject::TiledSprite::SetXOffset', 'FarLand', '=', 'CameraX() * 0.2'),
      action('TiledSpriteObject::TiledSprite::SetXOffset', 'NearLand', '=', 'CameraX() * 0.45'),
    ),
  ),

  group(
    'Display',
    always(
      action('ResizableCapability::ResizableBehavior::SetWidth', 'HeartBar', 'Resizable', '=', '52 * Hearts'),
      write('CoinText', 'ToString(Coins)'),
      write('StarText', 'ToString(Stars)'),
    ),
  ),
];
