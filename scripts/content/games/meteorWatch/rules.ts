/*
 * Writes the events of the game, which GDevelop runs from top to bottom in every frame. The angle
 * of the planet is the aim: the keys or the mouse change it, the ship copies it, and the lasers
 * take it from the ship. Meteors are created without movement and pushed in a later step; lasers
 * break them, and the planet loses a heart to those that get through. IsSafe and IsLost keep the
 * consequences of a hit from starting again while they last.
 */
import type { JsonRecord } from '@core/serialization/json';
import { action, always, awaited, condition, event, join, otherwise, when } from '@core/testing/writeEvents';
import {
  animate,
  create,
  fade,
  goTo,
  is,
  isNot,
  isNumber,
  keepSquare,
  key,
  play,
  remove,
  set,
  setWidth,
  start,
  startMusic,
  turn,
  write,
} from '../../instructions';
import { comment, group } from '../../records';

/**
 * Besides testing, the condition picks the objects that touch. The actions and inner events after
 * it apply to these alone, which is how remove('Laser') spares the other lasers.
 */
const collide = (object: string, other: string) => condition('Collision', object, other);
/** Has reached the planet. */
const near = (object: string, distance: string) => condition('Distance', 'Planet', object, distance);
/**
 * Parameters are GDevelop expressions, so the name needs quotation marks of its own inside the
 * string.
 */
const timer = (name: string, operator: string, seconds: string) =>
  condition('CompareTimer', `"${name}"`, operator, seconds);
/**
 * This also starts a timer that doesn't exist yet, as the beginning does with all three.
 */
const resetTimer = (name: string) => action('ResetTimer', `"${name}"`);
/** Creates an object at the center of another. */
const createIn = (object: string, place: string): JsonRecord[] => [
  create(object, '0', '0'),
  action('SetCenterPosition', object, `${place}.CenterX()`, `${place}.CenterY()`),
];
/** One more laser, beside the direction in which the ship looks. */
const shoot = (beside = '') =>
  when(
    [],
    [
      create('Laser', '0', '0'),
      action('PutAround', 'Laser', 'Ship.CenterX()', 'Ship.CenterY()', '50', 'Ship.Angle()'),
      action('SetAngle', 'Laser', '=', `Ship.Angle()${beside}`),
      action('AddForceAngle', 'Laser', `Ship.Angle()${beside}`, '950', '1'),
    ],
  );
/** What is left of a meteor after a hit: it goes on beside the way of the first one. */
const leave = (smaller: string, meteor: string, away = '') =>
  when([], [create(smaller, `${meteor}.X()${away}`, `${meteor}.Y()${away}`)]);
/**
 * The meteor is removed in a last event of its own, because the explosion and the pieces take
 * their places from it. An offset such as " + 40" is added to both X and Y, which keeps two pieces
 * from lying on each other.
 */
const hit = (meteor: string, points: string, ...pieces: (readonly [smaller: string, away?: string])[]) =>
  when(
    [collide('Laser', meteor)],
    [set('Score', '+', points), ...createIn('Explosion', meteor), play('explosion', 35)],
    ...pieces.map(([smaller, away]) => leave(smaller, meteor, away)),
    when([], [remove('Laser'), remove(meteor)]),
  );

/**
 * Score is cleared here and not when the game ends, since the game-over scene still shows it.
 * Hearts are not set here: the message scenes do that before they lead in.
 */
const beginning = group(
  'The beginning',
  when(
    [start()],
    [set('Score', '=', '0'), action('Hide', 'Shield'), ...['Shot', 'Meteor', 'Ufo'].map(resetTimer)],
  ),
  startMusic('space_theme', 40),
  comment('On a phone held upright, the texts need a wider picture than the screen.'),
  keepSquare(),
);

/**
 * The order matters: the planet turns, the ship follows, and only then do lasers start from its
 * new place. Each call of shoot is an event of its own, so that its actions move only the laser it
 * has just created. With TripleShots left, one shot sends three lasers at -12, 0 and +12 degrees
 * and uses up one of them, so a gift of 40 lasts at least 40 * 0.18 = 7.2 seconds.
 */
const turning = group(
  'Turn and shoot',
  comment('With the keys, or toward the mouse or a finger as long as it is held.'),
  when([join('Or', key('Left'), key('A'))], [action('Rotate', 'Planet', '-210')]),
  when([join('Or', key('Right'), key('D'))], [action('Rotate', 'Planet', '210')]),
  when(
    [condition('MouseButtonPressed', '"Left"')],
    [action('RotateTowardPosition', 'Planet', 'CursorX()', 'CursorY()', '420')],
  ),
  comment('The ship stands on the planet and turns with it.'),
  always(
    action('PutAround', 'Ship', 'Planet.CenterX()', 'Planet.CenterY()', '118', 'Planet.Angle()'),
    action('SetAngle', 'Ship', '=', 'Planet.Angle()'),
  ),
  when(
    [
      join('Or', key('Space'), condition('MouseButtonPressed', '"Left"')),
      timer('Shot', '>', '0.18'),
      isNot('IsLost'),
    ],
    [resetTimer('Shot'), play('laser', 20)],
    shoot(),
    when([isNumber('TripleShots', '>', '0')], [set('TripleShots', '-', '1')], shoot(' - 12'), shoot(' + 12')),
  ),
);

/**
 * Pause shrinks by 1.5 percent with each meteor, from 1.9 to 1.87 and 1.84, and reaches its floor
 * of 0.8 after 58. A distance of 860 lies beyond the corners of the screen, which are about 734
 * from its center. The loop gives each meteor random numbers of its own. The push is permanent, so
 * a meteor no longer counts as stopped and gets it only once. Pieces of broken meteors are pushed
 * here too, in the next frame.
 */
const flying = group(
  'Meteors',
  comment('A new one comes from somewhere around the screen, and each a little sooner than the one before.'),
  when(
    [timer('Meteor', '>', 'Pause')],
    [
      resetTimer('Meteor'),
      set('Pause', '=', 'Max(0.8, Pause * 0.985)'),
      create('BigMeteor', '0', '0'),
      action('PutAround', 'BigMeteor', 'Planet.CenterX()', 'Planet.CenterY()', '860', 'Random(359)'),
    ],
  ),
  comment("Whatever doesn't move yet is new: it gets a push toward the planet, but not quite exactly."),
  event(
    'forEach',
    [condition('IsStopped', 'Meteors')],
    [
      action(
        'AddForceTowardPosition',
        'Meteors',
        'Planet.CenterX() + RandomInRange(-90, 90)',
        'Planet.CenterY() + RandomInRange(-90, 90)',
        'Meteors.Speed',
        '1',
      ),
    ],
    { object: 'Meteors' },
  ),
  always(action('Rotate', 'Meteors', '40')),
);

/**
 * One big meteor is worth 110 points in all: 10 for itself, 2 * 20 for its medium pieces and 2 *
 * 30 for the small one that each of these leaves. The laser is gone after its first hit, so it
 * can't strike the new pieces as well.
 */
const hits = group(
  'Hits',
  comment('Big meteors break into smaller ones.'),
  hit('BigMeteor', '10', ['MediumMeteor'], ['MediumMeteor', ' + 40']),
  hit('MediumMeteor', '20', ['SmallMeteor', ' + 10']),
  hit('SmallMeteor', '30'),
  when(
    [condition('AnimatableCapability::AnimatableBehavior::HasAnimationEnded', 'Explosion', 'Animation')],
    [remove('Explosion')],
  ),
);

/**
 * The gift is chosen when the visitor is hit, not when it arrives: with 2 hearts it is a heart,
 * with 3 lightning. It is created in the outer event, so the inner ones animate and push this gift
 * and no older one. The visitor is not in the group "Meteors" and therefore does no damage.
 */
const ufos = group(
  'Visitors and gifts',
  when(
    [timer('Ufo', '>', '14')],
    [
      resetTimer('Ufo'),
      create('Ufo', '-340', 'RandomInRange(40, 110)'),
      action('AddForce', 'Ufo', '190', '0', '1'),
    ],
  ),
  when(
    [collide('Laser', 'Ufo')],
    [
      set('Score', '+', '50'),
      ...createIn('Explosion', 'Ufo'),
      ...createIn('Gift', 'Ufo'),
      play('explosion', 35),
    ],
    comment('It leaves a heart for those who need one, else lightning.'),
    when([isNumber('Hearts', '<', '3')], [animate('Gift', 'Heart')]),
    otherwise([], [animate('Gift', 'Lightning')]),
    when(
      [],
      [
        action('AddForceTowardPosition', 'Gift', 'Planet.CenterX()', 'Planet.CenterY()', '130', '1'),
        remove('Laser'),
        remove('Ufo'),
      ],
    ),
  ),
  when(
    [near('Gift', '110')],
    [play('powerup')],
    when(
      [condition('AnimatableCapability::AnimatableBehavior::Name', 'Gift', 'Animation', '=', '"Heart"')],
      [set('Hearts', '+', '1')],
    ),
    otherwise([], [set('TripleShots', '+', '40')]),
    when([], [remove('Gift')]),
  ),
);

/**
 * Meteors that arrive are removed even under the shield, but they cost no heart: three within 2
 * seconds take only one. The waiting holds up just the actions after it, while the other events go
 * on. That is why both switches are turned before it; otherwise Hearts <= 0 would start the ending
 * anew in every frame. The opacity of the shield swings between 130 and 250.
 */
const damage = group(
  'Damage',
  when(
    [join('Or', near('Meteors', '115'), collide('Ship', 'Meteors'))],
    [...createIn('Explosion', 'Meteors'), remove('Meteors')],
    comment('After a hit, a shield protects the planet for a while.'),
    when(
      [isNot('IsSafe')],
      [
        set('Hearts', '-', '1'),
        turn('IsSafe', 'True'),
        action('Show', 'Shield'),
        play('hit'),
        awaited(action('Wait', '2')),
        turn('IsSafe', 'False'),
        action('Hide', 'Shield'),
      ],
    ),
  ),
  when([is('IsSafe')], [fade('Shield', '=', '190 + 60 * Sin(12 * TimeFromStart())')]),
  when(
    [isNumber('Hearts', '<=', '0'), isNot('IsLost')],
    [
      turn('IsLost', 'True'),
      action('Hide', 'Ship'),
      ...createIn('Sparks', 'Ship'),
      play('lose'),
      awaited(action('Wait', '1.6')),
      goTo('"Game over"'),
    ],
  ),
);

/**
 * The bar repeats a heart every 52 pixels, so 3 hearts are 156 wide and none leave it empty.
 * Coming last, the display shows what the groups above changed in this frame.
 */
const display = group(
  'Display',
  always(
    setWidth('HeartBar', '52 * Hearts'),
    write('ScoreText', 'ToString(Score)'),
    action('TiledSpriteObject::TiledSprite::SetXOffset', 'Stars', '=', '8 * TimeFromStart()'),
  ),
);

export const rules: readonly JsonRecord[] = [
  comment('Turn the planet with its ship, shoot the meteors and last as long as you can.'),
  beginning,
  turning,
  flying,
  hits,
  ufos,
  damage,
  display,
];
