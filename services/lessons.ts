/** The lessons of the local services: short, but real ones. */

const text = (en: string) => ({ messageByLocale: { en } });

/**
 * `end` becomes a list with one text, and `flow` is kept as given, so its order is the order in
 * the document.
 */
const makeDocument = (id: string, flow: object[], end: string) => ({
  id,
  availableLocales: ['en'],
  editorSwitches: { play: { editor: 'Scene' } },
  flow,
  endDialog: { content: [text(end)] },
});

/**
 * Each such step moves on when a preview is launched. `more` is spread last, so a key in it
 * replaces the default as a whole: a `tooltip` given there would drop the description.
 */
const playStep = (description: string, more: object = {}) => ({
  elementToHighlightId: '#toolbar-preview-button',
  nextStepTrigger: { previewLaunched: true },
  tooltip: { description: text(description) },
  ...more,
});

/**
 * Both lessons start from the same template. In the longer one, two checkpoints stand between
 * three steps that launch a preview, so its flow has five entries.
 */
export const lessons = [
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
