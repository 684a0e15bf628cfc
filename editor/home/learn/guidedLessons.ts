/*
 * Holds the fixed data of the guided lessons: two lists of entries, an order for suggestions and
 * the id of the longer lesson. guidedLessons has one entry for each short lesson, whereas
 * flingGameParts splits a single lesson into chapters, which share flingGameTutorialId.
 * suggestedLessonIds repeats each id of guidedLessons once, in another order, so adding, renaming
 * or removing a short lesson means changing both lists.
 */
import { type MessageDescriptor, msg } from '@foundation/i18n';
import {
  Box,
  Coins,
  Gamepad2,
  Grid3x3,
  HeartPulse,
  Images,
  type LucideIcon,
  Rocket,
  Sword,
  Timer,
  Trophy,
  Upload,
  Users,
  Waypoints,
  Wrench,
} from 'lucide-react';

/**
 * Describes a whole short lesson as well as one part of the longer one. All fields but keyPoints
 * are required, so an entry that lacks one doesn't compile.
 */
export interface GuidedLesson {
  /**
   * In guidedLessons this has to equal the id of a lesson document, or the test that compares them
   * with the local services fails. In flingGameParts it names just the part, such as 'create'. It
   * is a plain string, so the compiler doesn't notice when suggestedLessonIds holds an id that no
   * lesson has.
   */
  id: string;
  /**
   * A descriptor and not yet a text: it has to go through i18n._ when it is rendered, which lets
   * it follow a language that is chosen after this module was loaded.
   */
  title: MessageDescriptor;
  description: MessageDescriptor;
  /** For small windows. */
  shortDescription: MessageDescriptor;
  /**
   * The parts of the longer lesson have 5, 10 and 15, so 30 minutes together. It is a bare number,
   * and the words around it are up to whoever shows it.
   */
  durationInMinutes: number;
  /**
   * The icon component itself and not an element, so whoever renders it sets its size and colour
   * through props. The capital letter lets JSX take it for a component once it is destructured.
   */
  Illustration: LucideIcon;
  /**
   * Filled in for the parts of the longer lesson only. For the short lessons it is undefined,
   * which readers have to handle.
   */
  keyPoints?: MessageDescriptor[];
}

/** Lessons of a few minutes, in the order in which they are shown. */
export const guidedLessons: readonly GuidedLesson[] = [
  {
    id: 'knightPlatformer',
    title: msg('Platformer'),
    shortDescription: msg('Make a knight jump and run.'),
    description: msg('Make a knight jump and run in this platformer game.'),
    durationInMinutes: 1,
    Illustration: Sword,
  },
  {
    id: 'cameraParallax',
    title: msg('Background and cameras'),
    shortDescription: msg('Follow a character with scrolling background.'),
    description: msg('Follow a character with the camera, while the background scrolls behind.'),
    durationInMinutes: 2,
    Illustration: Images,
  },
  {
    id: 'topDownRPGMovement',
    title: msg('Top-Down RPG Pixel Perfect'),
    shortDescription: msg('Move like in retro role-playing games.'),
    description: msg('Make a character move from tile to tile, like in retro role-playing games.'),
    durationInMinutes: 2,
    Illustration: Waypoints,
  },
  {
    id: 'joystick',
    title: msg('Joystick controls'),
    shortDescription: msg('Control a spaceship with a joystick.'),
    description: msg('Control your spaceship with a joystick, while avoiding asteroids.'),
    durationInMinutes: 1,
    Illustration: Gamepad2,
  },
  {
    id: 'object3d',
    title: msg('3D platforms'),
    shortDescription: msg('Place 3D platforms in a 2D game.'),
    description: msg('Place 3D platforms in this 2D platformer, creating a path to the end.'),
    durationInMinutes: 2,
    Illustration: Box,
  },
  {
    id: 'healthBar',
    title: msg('Health bar'),
    shortDescription: msg('Add a health bar for handle damage.'),
    description: msg('Add a health bar to this jumping character, losing health when hitting spikes.'),
    durationInMinutes: 2,
    Illustration: HeartPulse,
  },
  {
    id: 'tilemapPlatformer',
    title: msg('Paint a Level with Tiles'),
    shortDescription: msg('Build dynamic levels with tiles.'),
    description: msg('Use a Tilemap to build a level and change it dynamically during the game.'),
    durationInMinutes: 2,
    Illustration: Grid3x3,
  },
  {
    id: 'fireABullet',
    title: msg('Fire a Bullet'),
    shortDescription: msg('Fire bullets at space rocks.'),
    description: msg('Fire bullets at the space rocks. The ship is small, but its aim is true.'),
    durationInMinutes: 2,
    Illustration: Rocket,
  },
  {
    id: 'timer',
    title: msg('Time score'),
    shortDescription: msg('Add a time attack mode.'),
    description: msg('Add a time attack mode, where you have to reach the end as fast as possible.'),
    durationInMinutes: 2,
    Illustration: Timer,
  },
  {
    id: 'coopPlatformer',
    title: msg('Co-op Multiplayer'),
    shortDescription: msg('Transform a game into a multiplayer experience.'),
    description: msg('Transform this platformer into a co-op game, where two players can play together.'),
    durationInMinutes: 3,
    Illustration: Users,
  },
  {
    id: 'plinkoMultiplier',
    title: msg('Score multiplier'),
    shortDescription: msg('Multiply scores with collectibles.'),
    description: msg('Add collectibles to this ball-drop game, which multiply the score.'),
    durationInMinutes: 3,
    Illustration: Coins,
  },
];

/** The main page suggests these first. */
export const suggestedLessonIds: readonly string[] = [
  'plinkoMultiplier',
  'timer',
  'cameraParallax',
  'healthBar',
  'joystick',
  'object3d',
  'knightPlatformer',
  'topDownRPGMovement',
  'fireABullet',
  'coopPlatformer',
  'tilemapPlatformer',
];

/**
 * Stands for all entries of flingGameParts at once: the services have one document with this id,
 * and none with the ids 'create', 'publish' or 'leaderboards'.
 */
export const flingGameTutorialId = 'flingGame';

/** The chapters of one longer lesson. */
export const flingGameParts: readonly GuidedLesson[] = [
  {
    id: 'create',
    title: msg('Start your game'),
    description: msg('Add your first characters to the scene and throw your first objects.'),
    shortDescription: msg('Add characters and objects to the scene.'),
    keyPoints: [
      msg('Game scene size'),
      msg('Objects and characters'),
      msg('Game Scenes'),
      msg('Throwing physics'),
    ],
    durationInMinutes: 5,
    Illustration: Wrench,
  },
  {
    id: 'publish',
    title: msg('Improve and publish your Game'),
    description: msg('Add personality to your game and publish it online.'),
    shortDescription: msg('Add personality and publish your game.'),
    keyPoints: [
      msg('Game background'),
      msg('In-game obstacles'),
      msg('“You win” message'),
      msg('Sharing online'),
    ],
    durationInMinutes: 10,
    Illustration: Upload,
  },
  {
    id: 'leaderboards',
    title: msg('Add leaderboards to your online Game'),
    description: msg('Add player logins to your game and add a leaderboard.'),
    shortDescription: msg('Add player logins and a leaderboard.'),
    keyPoints: [msg('Game personalisation'), msg('“Start” screen'), msg('Timers'), msg('Leaderboards')],
    durationInMinutes: 15,
    Illustration: Trophy,
  },
];
