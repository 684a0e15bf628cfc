/** The lessons of the local services: short, but real ones. */

const text = (en: string) => ({ messageByLocale: { en } });

/**
 * Wraps a flow in what all lessons have in common: English as the one language, the scene editor
 * as the place for "play", and a closing dialog. The flow runs in the order of the array. Initial
 * project data is empty unless a lesson has to name something of its template.
 */
const makeDocument = (
  id: string,
  flow: object[],
  end: string,
  initialProjectData: Record<string, string> = {},
) => ({
  id,
  availableLocales: ['en'],
  initialProjectData,
  editorSwitches: { play: { editor: 'Scene' } },
  flow,
  endDialog: { content: [text(end)] },
});

/**
 * A step that ends when the user launches a preview. It has no id of its own, so callers that need
 * one add it beside the spread. What is in "more" comes last and replaces whole properties:
 * another tooltip would take the place of the description, not be merged with it.
 */
const playStep = (description: string, more: object = {}) => ({
  elementToHighlightId: '#toolbar-preview-button',
  nextStepTrigger: { previewLaunched: true },
  tooltip: { description: text(description) },
  ...more,
});

/** A lesson about one object of a starter template: the user plays the game, and then reads how the object works. */
interface ObjectLesson {
  /**
   * Becomes the id of the document. It must be unique, as template and object are not:
   * "knightPlatformer" and "coopPlatformer" are both about Hero in "cloud-hopper".
   */
  id: string;
  title: string;
  /** What the user will know. */
  point: string;
  /**
   * The slug of a starter template, spelled as in the list of packs.
   */
  template: string;
  /**
   * The exact name of an object in that template. It is used twice: as project data, for finding
   * the object in the editor, and as the title of the tooltip that explains it.
   */
  object: string;
  /**
   * Text of the second tooltip. The asterisks for bold are passed on as they are.
   */
  explanation: string;
}

/**
 * For another lesson of this kind, an entry here is enough: the steps are the same for all of
 * them, and only the texts, the template and the object differ.
 */
const objectLessons: ObjectLesson[] = [
  {
    id: 'knightPlatformer',
    title: 'Platformer',
    point: 'What makes a hero run and jump',
    template: 'cloud-hopper',
    object: 'Hero',
    explanation: 'Hero runs and jumps because it has the behavior **Platformer character**.',
  },
  {
    id: 'cameraParallax',
    title: 'Background and cameras',
    point: 'What makes a landscape look far away',
    template: 'cloud-hopper',
    object: 'FarLand',
    explanation: 'When the camera moves, FarLand moves less than NearLand. So it looks farther away.',
  },
  {
    id: 'topDownRPGMovement',
    title: 'Top-Down RPG Pixel Perfect',
    point: 'What makes a hero walk in all directions',
    template: 'rooftop-robots',
    object: 'Hero',
    explanation: 'Hero walks in all directions because it has the behavior **Top-down movement**.',
  },
  {
    id: 'joystick',
    title: 'Joystick controls',
    point: 'How a hero is steered without keys',
    template: 'rooftop-robots',
    object: 'Hero',
    explanation: 'Hero goes where you point: an event steers it as a joystick would.',
  },
  {
    id: 'object3d',
    title: '3D platforms',
    point: 'What a 3D object is',
    template: 'rooftop-robots',
    object: 'Roof',
    explanation: 'Roof is a 3D model. Besides its place on the scene, it has a height.',
  },
  {
    id: 'healthBar',
    title: 'Health bar',
    point: 'How a game shows the health that is left',
    template: 'cloud-hopper',
    object: 'HeartBar',
    explanation:
      'HeartBar repeats the picture of one heart. An event makes it as wide as the hearts that are left.',
  },
  {
    id: 'tilemapPlatformer',
    title: 'Paint a Level with Tiles',
    point: 'How one tile fills a long way',
    template: 'cloud-hopper',
    object: 'Bridge',
    explanation: 'Bridge is a tiled sprite: when you make it wider, its picture is repeated.',
  },
  {
    id: 'fireABullet',
    title: 'Fire a Bullet',
    point: 'What a hero shoots with',
    template: 'rooftop-robots',
    object: 'Laser',
    explanation: 'Each shot is a new Laser, which an event creates and sends to the nearest robot.',
  },
  {
    id: 'coopPlatformer',
    title: 'Co-op Multiplayer',
    point: 'What a second player needs',
    template: 'cloud-hopper',
    object: 'Hero',
    explanation:
      'Hero listens to the keys of one player. A second player needs another hero, with other keys.',
  },
  {
    id: 'plinkoMultiplier',
    title: 'Score multiplier',
    point: 'Where a game counts what you collect',
    template: 'cloud-hopper',
    object: 'Coin',
    explanation: 'An event adds 1 for each Coin that the hero touches. Make it 2, and coins count twice.',
  },
];

const makeObjectLesson = ({ id, title, point, template, object, explanation }: ObjectLesson) => ({
  title,
  points: [point],
  isMiniTutorial: true,
  template,
  document: makeDocument(
    id,
    [
      { id: 'play', ...playStep('Play the game first.') },
      {
        elementToHighlightId: 'objectInObjectsList:object',
        nextStepTrigger: { clickOnTooltipButton: text('I see') },
        tooltip: { title: text(object), description: text(explanation) },
      },
    ],
    'Now change the game as you like.',
    { object },
  ),
});

/**
 * Lessons about objects come first, then two that are written out since their steps differ.
 * "timer" ends at the publish button. "flingGame" is the one that is no mini tutorial: its three
 * previews are separated by two checkpoints, which are steps with a dialog instead of a tooltip.
 */
export const lessons = [
  ...objectLessons.map(makeObjectLesson),
  {
    title: 'Time score',
    points: ['Start a preview', 'Find the events'],
    isMiniTutorial: true,
    template: 'cloud-hopper',
    document: makeDocument(
      'timer',
      [
        { id: 'play', ...playStep('Play the game, and watch the time.') },
        {
          elementToHighlightId: '#toolbar-publish-button',
          nextStepTrigger: { clickOnTooltipButton: text('I will') },
          tooltip: { title: text('Well done'), description: text('Here you can share it with friends.') },
        },
      ],
      'You know how to **play** and share a game.',
    ),
  },
  {
    title: 'Fling game',
    points: ['Scenes', 'Objects', 'Publishing'],
    isMiniTutorial: false,
    template: 'cloud-hopper',
    document: makeDocument(
      'flingGame',
      [
        { id: 'play', ...playStep('Play the game first.') },
        { isCheckpoint: true, dialog: { content: [text('The first chapter is done. Save your project.')] } },
        playStep('Play it again.'),
        { isCheckpoint: true, dialog: { content: [text('The second chapter is done.')] } },
        playStep('And a last time.'),
      ],
      'Your game is finished.',
    ),
  },
];
